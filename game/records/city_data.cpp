/*
 * Describes the city records under mostly short names and gives access to them by city.
 * UserCityData holds one CityData per city index, and each of those holds its buildings, missions
 * and counters. CityIndex selects the entry that CurrentCity and PreviousCity work from, so
 * changing it changes what both return.
 */
#include "game/records/city_data.h"

#include "engine/core/value_types.h"

#include <algorithm>

DESCRIBE(BuildingData)
{
    // The string identifies the member here, not the C++ name: a member can be renamed alone, but
    // data written under a string needs that string kept.
    c.Field("ID", &BuildingData::InstanceID);
    c.Field("L", &BuildingData::Level);
    c.Field("S", &BuildingData::State);
    c.Field("C", &BuildingData::Capos);
    c.Field("PS", &BuildingData::PayoutStacks);
    c.Field("SP", &BuildingData::StoredPayout);
    c.Field("IP", &BuildingData::IntervalProgress);
    c.Field("RTB", &BuildingData::RivalContestingBlockID);
    c.Field("HBA", &BuildingData::HasBeenAutomated);
    c.Field("RC_S", &BuildingData::TimeUntilRivalContention_Seconds);
}

DESCRIBE(CityData::ActiveMission)
{
    c.Field("N", &ActiveMission::missionId);
    c.Field("D", &ActiveMission::conditionInstanceData, TaggedMissionProgress());
}

DESCRIBE(CityData)
{
    c.Field("HSC", &CityData::HasSeenCity);
    c.Field("Buildings", &CityData::BuildingData);
    c.Field("MA", &CityData::activeMissions);
    c.Field("CMU", &CityData::completedMissionUnclaimed);
    c.Field("MC", &CityData::completeMissions);
    c.Field("CS", &CityData::CurrencySpent);
    c.Field("BUSC", &CityData::buildingUpgradeSingleCount);
    c.Field("BUMC", &CityData::buildingUpgradeMaxCount);
    c.Field("BOb", &CityData::briefcasesObtained);
    c.Field("BOp", &CityData::briefcasesOpened);
    c.Field("AVG_DPS", &CityData::InitialCapoData_DPS);
    c.Field("AVG_HLT", &CityData::InitialCapoData_Health);
    c.Field("AVG_LVL", &CityData::InitialCapoData_Levels);
    c.Field("CH", &CityData::hiredCapos);
    c.Field("WO", &CityData::weaponsObtained);
    c.Field("PO", &CityData::perksObtained);
    c.Field("GO", &CityData::gearObtained);
    c.Field("TO", &CityData::giftsObtained);
    c.Field("SC", &CityData::shootoutCount);
    c.Field("SWC", &CityData::shootoutWinsCount);
    c.Field("DCC", &CityData::debtCollectorCount);
    c.Field("DCWC", &CityData::debtCollectorWinsCount);
}

DESCRIBE(UserCityData)
{
    FIELDS(CityIndex);
    c.Field("LT", &UserCityData::CityLeaveTime_Ticks);
    c.Field("City", &UserCityData::Data);
    c.Field("PCPM", &UserCityData::CurrencyPerMinute_Highest);
}

// A level below 1 is raised, so 0 becomes 1 and 5 stays 5. Capos starts as an empty list, whereas
// the default constructor leaves it without a value.
BuildingData::BuildingData(int instanceGUID, int level, BuildingStates startingState)
    : InstanceID(instanceGUID), Level(std::max(level, 1)), State(startingState), Capos(std::vector<int>())
{
}

CityData& UserCityData::CurrentCity()
{
    return Data[CityIndex];
}

// Looks the entry up with find, so asking never adds a city. At index 3 it seeks 2; at index 0 it
// seeks -1, which gives null unless such an entry exists.
CityData* UserCityData::PreviousCity()
{
    auto previous = Data.find(CityIndex - 1);
    return previous == Data.end() ? nullptr : &previous->second;
}

DESCRIBE(CarData)
{
    FIELDS(Level, AssignedBuildingGUID);
}
