/*
 * Turns the "upgradematerial" column of a table into a list of steps and keeps each list in memory
 * under the table's name. GetUpgradeMaterials looks there first and calls Read on a miss; Read
 * splits the cells and has ReadNumber parse their parts. A new version of the tables empties the
 * store.
 */
#include "game/family/things/upgrade_materials.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "game/state/csv_loader.h"

#include <algorithm>
#include <unordered_map>

static int ReadNumber(std::string_view text, const std::string& table)
{
    std::int64_t number = 0;
    if (!TryParseWholeNumber(text, number))
        Log::Error(Format("{0}: '{1}' is no number of cards or tokens", table, text));
    return int(number);
}

static std::vector<UpgradeMaterial> Read(const std::string& table)
{
    std::vector<UpgradeMaterial> steps;
    std::optional<CSVData> data = CSVLoader::TryGetCSV(table);
    const ColumnData* column = data ? data->TryGetColumnValues("upgradematerial") : nullptr;
    if (!column)
    {
        Log::Error(Format("{0}: no table with a column 'upgradematerial'", table));
        return steps;
    }
    for (const std::string& cell : column->ColumnValues)
    {
        // Such a cell adds no step, so a place in the list counts usable cells, not rows.
        if (cell == CSVLoader::EMPTY_CELL || std::ranges::count(CSVLoader::INVALID_CELLS, cell) > 0)
            continue;
        // [25|3] gives 25 cards and 3 tokens; a plain 25 has one part, so its tokens are 0.
        std::vector<std::string> amounts = CSVLoader::SplitCSVByGroups(cell)[0];
        int tokens = amounts.size() > 1 ? ReadNumber(amounts[1], table) : 0;
        steps.push_back({ReadNumber(amounts[0], table), tokens});
    }
    return steps;
}

const std::vector<UpgradeMaterial>& GetUpgradeMaterials(const std::string& table)
{
    static std::unordered_map<std::string, std::vector<UpgradeMaterial>> lists;
    static int version = 0;
    // The exchange stores the new version and yields the old one, so the lists are dropped once a
    // change. References handed out earlier end with them.
    if (std::exchange(version, CSVLoader::Version()) != CSVLoader::Version())
        lists.clear();
    auto found = lists.find(table);
    // The empty list of a failed read is kept too, so its error isn't logged at each call.
    return found != lists.end() ? found->second : lists[table] = Read(table);
}
