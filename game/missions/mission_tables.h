#pragma once

#include "game/city/city_tables.h"
#include "game/missions/mission.h"

// The missions of a city, as "Mission_Master" and the city's own table have them.
struct CityMissions
{
    std::vector<MissionRef> missions; // in their order
    int maxConcurrent = 0;            // how many run at a time, each on its own card
    int required = 1;                 // for the way to the next city
    bool isComplete = false;          // nothing was wrong; otherwise rows are missing, and the log says which
};

namespace MissionTables
{
CityMissions Read(int cityIndex, const CitySettings& city);
int FindCity(std::string_view missionId); // -1 when no city has it
} // namespace MissionTables
