#include "game/inventory/craftable_object.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "game/state/csv_loader.h"

#include <algorithm>
#include <unordered_map>

// "[25|3]" and "25" are both 25 cards.
static int ReadCards(std::string_view cell, const std::string& table)
{
    while (cell.starts_with('['))
        cell.remove_prefix(1);
    cell = cell.substr(0, cell.find_first_of("|]"));
    std::int64_t cards = 0;
    if (!TryParseWholeNumber(cell, cards))
        Log::Error(Format("{0}: '{1}' is no number of cards", table, cell));
    return int(cards);
}

static std::vector<int> ReadCardList(const std::string& table)
{
    std::vector<int> cards;
    std::optional<CSVData> data = CSVLoader::TryGetCSV(table);
    const ColumnData* column = data ? data->TryGetColumnValues("upgradematerial") : nullptr;
    if (!column)
    {
        Log::Error(Format("{0}: no table with a column 'upgradematerial'", table));
        return cards;
    }
    for (const std::string& cell : column->ColumnValues)
        if (cell != CSVLoader::EMPTY_CELL &&
            std::ranges::find(CSVLoader::INVALID_CELLS, cell) == CSVLoader::INVALID_CELLS.end())
            cards.push_back(ReadCards(cell, table));
    return cards;
}

const std::vector<int>& CraftableObject::CardList() const
{
    static std::unordered_map<std::string, std::vector<int>> lists;
    static int version = 0;
    if (std::exchange(version, CSVLoader::Version()) != CSVLoader::Version())
        lists.clear();
    const std::string& table = CSVId();
    auto found = lists.find(table);
    return found != lists.end() ? found->second : lists[table] = ReadCardList(table);
}

int CraftableObject::GetMaxLevel() const
{
    return int(CardList().size());
}

int CraftableObject::LevelUpCostAtLevelIndex(int levelIndex) const
{
    const std::vector<int>& cards = CardList();
    return levelIndex >= 0 && levelIndex < int(cards.size()) ? cards[levelIndex] : 0;
}
