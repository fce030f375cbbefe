#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/ordered_map.h"
#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"
#include "game/records/mission_progress.h"

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

ENUM(BuildingStates, Invalid = -1, Unowned, Owned, Challenged, Rival);

// A building that is the player's, or that he has dealt with.
struct BuildingData
{
    std::optional<int> InstanceID;
    std::optional<int> Level;
    std::optional<BuildingStates> State;
    std::optional<std::vector<int>> Capos; // ids of those who work there
    std::optional<int> PayoutStacks;       // of old saves
    double StoredPayout = 0;               // not yet collected
    float IntervalProgress = 0;
    std::optional<int> RivalContestingBlockID;
    bool HasBeenAutomated = false;
    std::optional<int> TimeUntilRivalContention_Seconds;

    BuildingData() = default;
    BuildingData(int instanceGUID, int level, BuildingStates startingState);

    static void Describe(Class<BuildingData>& c);
};

// What the player has done in one city.
struct CityData
{
    struct ActiveMission
    {
        std::string missionId;
        std::shared_ptr<MissionProgress> conditionInstanceData;

        static void Describe(Class<ActiveMission>& c);
    };

    std::optional<bool> HasSeenCity;
    OrderedMap<int, ::BuildingData> BuildingData; // by the building's id
    std::vector<ActiveMission> activeMissions;
    std::set<std::string> completedMissionUnclaimed;
    std::set<std::string> completeMissions;
    OrderedMap<CurrencyTypes, double> CurrencySpent;
    int buildingUpgradeSingleCount = 0;
    int buildingUpgradeMaxCount = 0;
    OrderedMap<EBriefcaseType, int> briefcasesObtained;
    OrderedMap<EBriefcaseType, int> briefcasesOpened;
    OrderedMap<Rarity, int> hiredCapos;
    OrderedMap<Rarity, int> weaponsObtained;
    OrderedMap<Rarity, int> perksObtained;
    OrderedMap<Rarity, int> gearObtained;
    OrderedMap<Rarity, int> giftsObtained;
    int shootoutCount = 0;
    int shootoutWinsCount = 0;
    int debtCollectorCount = 0;
    int debtCollectorWinsCount = 0;

    // The player's capos on average, when the city's fights were made.
    float InitialCapoData_DPS = 0;
    float InitialCapoData_Health = 0;
    int InitialCapoData_Levels = 0;

    bool HasSeenCity_Value() const { return HasSeenCity.value_or(false); }
    int PurchasedBuildingsCount() const { return int(BuildingData.size()); }

    static void Describe(Class<CityData>& c);
};

struct UserCityData
{
    int CityIndex = 0;                               // the city the player is in
    std::optional<std::int64_t> CityLeaveTime_Ticks; // up to then its businesses have earned
    OrderedMap<int, CityData> Data;                  // by the city's index
    std::optional<double> CurrencyPerMinute_Highest; // without boosts, in any city

    CityData& CurrentCity();  // made when the city has no record yet
    CityData* PreviousCity(); // null when it has none

    static void Describe(Class<UserCityData>& c);
};

template <class T>
class Class;

// A car in the player's garage.
struct CarData
{
    int Level = 1;
    std::optional<int> AssignedBuildingGUID; // the block whose income it raises

    static void Describe(Class<CarData>& c);
};
