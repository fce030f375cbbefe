/*
 * Works out what an item costs in cards at each level and whether the player can craft or raise
 * it. ReadCard fills an item from a list row; its csvId then names the item's own table, which
 * gives CardList the costs and LevelNumber other figures. Indices count from 0: the entry at an
 * index is the price of reaching that level, and index 0 is the price of crafting.
 */
#include "game/inventory/craftable_object.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/scene/settings_assets.h"
#include "game/framework/helpers/collections.h"
#include "game/inventory/item_rarity_settings.h"
#include "game/state/csv_loader.h"

#include <unordered_map>

// "25" of "[25|3]" and of "25" alike.
static std::string_view FirstValue(std::string_view cell)
{
    if (cell.starts_with('['))
        cell.remove_prefix(1);
    // Without a separator the search finds nothing and the whole cell stays; "25|3]" is cut to
    // "25".
    return cell.substr(0, cell.find_first_of("|]"));
}

static int ReadCards(std::string_view cell, const std::string& table)
{
    int cards = 0;
    if (!TryParseInvariantCulture::Int(FirstValue(cell), cards))
        Log::Error(Format("{0}: '{1}' is no number of cards", table, cell));
    return cards;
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
    // Skipped cells leave no entry, so the size of the list is the highest level. They belong at
    // the end of the column, as a gap would move later costs one index down.
    for (const std::string& cell : column->ColumnValues)
        if (cell != CSVLoader::EMPTY_CELL && !UvUtils::Contains(CSVLoader::INVALID_CELLS, cell))
            cards.push_back(ReadCards(cell, table));
    return cards;
}

const std::vector<int>& CraftableObject::CardList() const
{
    static std::unordered_map<std::string, std::vector<int>> lists;
    static int version = 0;
    // The lists are shared by all items and dropped when the loader's version changes, so a
    // returned reference must not be kept across a reload. A failed read is kept too, as an empty
    // list.
    if (std::exchange(version, CSVLoader::Version()) != CSVLoader::Version())
        lists.clear();
    auto found = lists.find(csvId);
    return found != lists.end() ? found->second : lists[csvId] = ReadCardList(csvId);
}

int CraftableObject::LevelIndex() const
{
    if (InstanceLevelIndex)
        return *InstanceLevelIndex;
    const InventoryItemInstance* owned = PlayersHolding().instance;
    return owned ? owned->levelIndex : LevelIndexWithoutInstance();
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

bool CraftableObject::CanCraft() const
{
    Holding holding = PlayersHolding();
    // Without the test of GetMaxLevel an empty list would give a cost of 0, and the item could be
    // crafted for nothing.
    return !holding.instance && holding.cards && GetMaxLevel() > 0 && *holding.cards >= InitialCraftCost();
}

bool CraftableObject::CanLevelUp() const
{
    Holding holding = PlayersHolding();
    if (!holding.instance)
        return false;
    int next = holding.instance->levelIndex + 1;
    // With three levels an item at index 2 gets next 3 and stops here. The cost past the end is 0,
    // so the cards alone would not stop it.
    return next < GetMaxLevel() && holding.cards.value_or(0) >= LevelUpCostAtLevelIndex(next);
}

int CraftableObject::GetDuplicatesToCardsPatchAmount(const InventoryItemInstance& instance, int duplicates) const
{
    int quantity =
        SettingsAssets::Get<ItemRaritySettings>()->GetRaritySetting(rarity).GetLegacyQuantityRequiredForRankUp(
            instance.rankIndex);
    // With 3 duplicates, 4 required and a cost of 50 this gives 37, as the fraction is cut off.
    // The test avoids a division by 0.
    return quantity < 1
               ? 0
               : int(float(duplicates) / float(quantity) * float(LevelUpCostAtLevelIndex(instance.levelIndex)));
}

bool CraftableObject::ReadCard(ItemListReader& row)
{
    csvId = row.Cell("csvid");
    if (ItemListReader::IsInvalid(row.Cell("id")) || ItemListReader::IsInvalid(csvId))
        return false;
    rarity = row.Member<Rarity>("rarity", "rarity");
    iconAddress = row.Text("iconaddress", "icon");
    locTitle = row.TextKey("namelocid", "name");
    locDescription = row.TextKey("descriptionlocid", "desc");
    return true;
}

double CraftableObject::LevelNumber(std::string_view column, int levelIndex, double otherwise) const
{
    std::optional<CSVData> data = CSVLoader::TryGetCSV(csvId);
    std::optional<std::string_view> cell = data ? data->TryGetColumnValue(column, levelIndex) : std::nullopt;
    double number;
    if (cell && TryParseInvariantCulture::Double(FirstValue(*cell), number))
        return number;
    Log::Error(Format("{0}: no number in '{1}' at level {2}", csvId, column, levelIndex + 1));
    return otherwise;
}
