/*
 * Turns the CSV tables into the missions of one city. A row of "Mission_Master", picked by the
 * city's index, names that city's own table and holds its limits; the rows of that table are then
 * parsed one by one and each is assigned to a card. A bad row throws, is caught and logged, and
 * costs only itself, but it marks the result as incomplete. Nothing is kept here between calls, so
 * the tables are asked for again each time.
 */
#include "game/missions/mission_tables.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "game/state/csv_loader.h"
#include "game/state/table_check.h"

#include <algorithm>
#include <array>

static const TableEnum enums[] = {{"MissionCondition", EnumTableOf(MissionCondition())},
                                  {"MissionReward", EnumTableOf(MissionReward())}};

using Pools = std::array<std::vector<std::string>, 3>; // the conditions that each card shows

// Columns count from 1 and the array from 0: "pool1_mission_conditions" fills pools[0]. A missing
// table or column leaves its lists empty instead of failing.
static Pools ReadPools()
{
    Pools pools;
    std::optional<CSVData> table = CSVLoader::TryGetCSV("Mission_Pools");
    for (size_t i = 0; table && i < pools.size(); ++i)
        if (const ColumnData* column = table->TryGetColumnValues(Format("pool{0}_mission_conditions", i + 1)))
            std::ranges::copy_if(column->ColumnValues, std::back_inserter(pools[i]),
                                 [](const std::string& cell) { return cell != CSVLoader::EMPTY_CELL; });
    return pools;
}

// What is earned and paid belongs where its currency is at home.
static std::optional<int> PoolOfMoney(const Mission& mission)
{
    // No value means that the condition isn't about currency, so the caller goes by the lists.
    const bool isEarned = mission.ConditionType == MissionCondition::Collect_X_Currency_Y;
    if (!isEarned && mission.ConditionType != MissionCondition::Spend_X_Currency_Y)
        return {};
    switch (mission.currency)
    {
    // Hard goes to card 2 whether earned or spent, while Capo and Mansion go to 1 when earned and
    // 2 when spent.
    case CurrencyTypes::Hard:
        return 2;
    case CurrencyTypes::Capo:
    case CurrencyTypes::Mansion:
        return isEarned ? 1 : 2;
    default:
        return 0;
    }
}

// Currency decides first, then the first list that has the condition, then card 0. A condition in
// no list is logged even if its currency settles the card.
static int FindPool(const Mission& mission, const Pools& pools, int maxConcurrent)
{
    auto shows = [&](const auto& pool) { return std::ranges::count(pool, ToText(mission.ConditionType)) > 0; };
    const auto listed = std::ranges::find_if(pools, shows);
    if (listed == pools.end())
        Log::Error(Format("Mission_Pools lacks {0}", mission.ConditionType));
    const int pool = PoolOfMoney(mission).value_or(listed == pools.end() ? 0 : int(listed - pools.begin()));
    if (pool < maxConcurrent)
        return pool;
    // A city with fewer cards shows it on the one that has least to show.
    const auto end = pools.begin() + std::clamp(maxConcurrent, 1, int(pools.size()));
    // Size is the number of conditions listed, not of missions, and the first of equals wins. With
    // lists of 4, 2 and 3 and two cards, a mission for card 2 moves to card 1. The clamp keeps at
    // least one list in the range, as min_element needs one to point at.
    return int(std::ranges::min_element(pools.begin(), end, {}, [](const auto& p) { return p.size(); }) -
               pools.begin());
}

// Reads the cells of a row. What is wrong with one throws.
struct MissionRow
{
    // Only a reference, so the row must not outlive its table.
    const CSVData& table;
    int row;

    std::string Text(std::string_view column) const
    {
        std::string_view cell = table.TryGetColumnValue(column, row).value_or("");
        if (std::ranges::count(CSVLoader::INVALID_CELLS, cell))
            throw ArgumentError(Format("{0} is missing", column));
        return std::string(Trim(cell));
    }

    template <NamedEnum T>
    T Member(std::string_view column) const
    {
        // Matching is by the enum's text; the message with the cell and its column ends up in the
        // log line of the row.
        if (auto member = EnumFromText<T>(Text(column)))
            return *member;
        throw ArgumentError(Format("'{0}' is no {1}", Text(column), column));
    }
};

static Mission ReadMission(const MissionRow& row, const CitySettings& city)
{
    Mission mission;
    mission.Id = row.Text("id");
    mission.ConditionType = row.Member<MissionCondition>("conditiontype");
    mission.ConditionParams = row.Text("conditionparams");
    mission.Description.locId = row.Text("descriptionlocid");
    mission.IconAddress = row.Text("descriptionicon");
    // It is handed only the buildings, so the condition's type and parameters must be in the
    // mission before. The reward's type is likewise set before its parameters are read.
    mission.ReadCondition(city.Buildings);
    mission.Reward.type = row.Member<MissionReward>("rewardtype");
    mission.Reward.text = row.Text("rewardlocid");
    mission.Reward.Read(row.Text("rewardparams"));
    // Read past Text(), as a mission may go without an event and an empty cell must not cost the
    // row.
    mission.EventID_OnComplete = row.table.TryGetColumnValue("ftueevent", row.row).value_or("");
    return mission;
}

CityMissions MissionTables::Read(int cityIndex, const CitySettings& city)
{
    CityMissions read;
    std::optional<CSVData> master = CSVLoader::TryGetCSV("Mission_Master");
    // An index past the last row gives the defaults: no missions, 1 required, not complete.
    if (!master || cityIndex >= master->RowCount())
        return read;
    std::optional<CSVData> table =
        CSVLoader::TryGetCSV(std::string(master->TryGetColumnValue("id", cityIndex).value_or("")));
    // Taken before the city's table is tested, so a city without one still has its limits.
    read.maxConcurrent = int(master->TryGetNumber("maxconcurrentmissions", cityIndex).value_or(0));
    read.required = int(master->TryGetNumber("missions_required", cityIndex).value_or(1));
    if (!table)
        return read;

    const Pools pools = ReadPools();
    std::string problems;
    for (int i = 0; i < table->RowCount(); ++i)
        try
        {
            Mission mission = ReadMission({*table, i}, city);
            mission.CityIndex = cityIndex;
            mission.Pool = FindPool(mission, pools, read.maxConcurrent);
            // Shared as const from here on, so the city and the card must be set before.
            read.missions.push_back(std::make_shared<const Mission>(std::move(mission)));
        }
        catch (const std::exception& error)
        {
            problems += Format("CSV: {0}, row {1} is left out: {2}\n", table->Name(), i, error.what());
        }
    if (!problems.empty())
        Log::Error("[MissionService] " + problems);
    // A table without rows counts as incomplete too, though it logs no problem.
    read.isComplete = problems.empty() && !read.missions.empty();
    return read;
}

// Goes through the cities in order and stops at the first whose table has the id; a city without a
// table is passed over.
int MissionTables::FindCity(std::string_view missionId)
{
    std::optional<CSVData> master = CSVLoader::TryGetCSV("Mission_Master");
    for (int city = 0; master && city < master->RowCount(); ++city)
    {
        auto table = CSVLoader::TryGetCSV(std::string(master->TryGetColumnValue("id", city).value_or("")));
        if (table && table->TryGetRowIndex(missionId))
            return city;
    }
    return -1;
}
