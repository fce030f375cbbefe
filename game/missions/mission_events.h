#pragma once

#include "game/missions/mission.h"

// What happens to a mission, for whoever shows it.
namespace Missions::Events
{
// A card shows it: it begins, or goes on.
struct Add
{
    MissionRef mission;
};
// The player has come further, or has fallen back.
struct Update
{
    MissionRef mission;
    double progressAmount = 0; // less than nothing when he has fewer than before
};
// All is done that it asks for.
struct Complete
{
    MissionRef mission;
};
// Its reward is paid, and another one may have taken its place.
struct Claimed
{
    MissionRef mission;
};
} // namespace Missions::Events

// Enough missions of a city are done for the way to the next one, for the reports. Once a city.
struct CityCompletedEvent
{
    int CityIndex = 0;
};

// A mission has begun, is done, or was paid, for the reports.
struct MissionEvent
{
    std::string MissionID;
    int MissionNumber = 0;
    std::string MissionType;
    std::string MissionStatus; // "STARTED", "COMPLETED" or "CLAIMED"
    std::string MissionRewards;
    int MissionPoolIndex = 0;
    int MissionsCompletedForPool = 0;
    int TotalMissionsForPool = 0;
};
