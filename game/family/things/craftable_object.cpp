/*
 * Works out levels, card costs and table values for items that are made of cards. ReadCard fills
 * the common fields from a list row and with them csvId, the key by which all later lookups find
 * the item's own table. Costs come from its upgrade steps, while CanCraft and CanLevelUp compare
 * them with what the player holds at that moment.
 */
#include "game/family/things/craftable_object.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/settings_assets.h"
#include "game/family/things/upgrade_materials.h"
#include "game/state/csv_loader.h"

#include <algorithm>

DESCRIBE(ItemRaritySettings::RaritySetting)
{
    FIELDS(startingRank, quantityPerRankUp);
}

DESCRIBE(ItemRaritySettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(raritySettings);
}

int ItemRaritySettings::RaritySetting::GetLegacyQuantityRequiredForRankUp(int currentRankIndex) const
{
    // Without this the upper bound of the clamp would be -1, below its lower one.
    if (quantityPerRankUp.empty())
        return 0;
    // With a startingRank of 3 and quantities 2, 4 and 10, rank index 3 reads entry 1, which is 4.
    // Ranks before the start read the first entry, ranks past the end the last.
    return quantityPerRankUp[std::clamp(currentRankIndex + 1 - startingRank, 0, int(quantityPerRankUp.size()) - 1)];
}

// A copy made for a level keeps that level, whatever the player owns. Only without one does his
// own item count, and then the default of the class.
int CraftableObject::LevelIndex() const
{
    if (InstanceLevelIndex)
        return *InstanceLevelIndex;
    const InventoryItemInstance* owned = PlayersHolding().instance;
    return owned ? owned->levelIndex : LevelIndexWithoutInstance();
}

int CraftableObject::GetMaxLevel() const
{
    return int(GetUpgradeMaterials(csvId).size());
}

int CraftableObject::LevelUpCostAtLevelIndex(int levelIndex) const
{
    const std::vector<UpgradeMaterial>& steps = GetUpgradeMaterials(csvId);
    return levelIndex >= 0 && levelIndex < int(steps.size()) ? steps[levelIndex].cards : 0;
}

bool CraftableObject::CanCraft() const
{
    // An item without upgrade steps has a cost of 0, which any count of cards would meet, so
    // GetMaxLevel must rule it out.
    Holding holding = PlayersHolding();
    return !holding.instance && holding.cards && GetMaxLevel() > 0 && *holding.cards >= InitialCraftCost();
}

bool CraftableObject::CanLevelUp() const
{
    Holding holding = PlayersHolding();
    if (!holding.instance)
        return false;
    const int cost = LevelUpCostAtLevelIndex(holding.instance->levelIndex + 1); // 0 past the last level
    return cost > 0 && holding.cards.value_or(0) >= cost;
}

int CraftableObject::GetDuplicatesToCardsPatchAmount(const InventoryItemInstance& instance, int duplicates) const
{
    int quantity =
        SettingsAssets::Get<ItemRaritySettings>()->GetRaritySetting(rarity).GetLegacyQuantityRequiredForRankUp(
            instance.rankIndex);
    // Worth their part of a rank, in cards of the present level: 3 duplicates of 4 at a cost of 20
    // give 15. The division is in floats, as whole numbers would make 3 / 4 zero; the result is
    // cut to a whole number.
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
    if (auto number = data ? data->TryGetNumber(column, levelIndex) : std::nullopt)
        return *number;
    Log::Error(Format("{0}: no number in '{1}' at level {2}", csvId, column, levelIndex + 1));
    return otherwise;
}

std::string CraftableObject::LevelText(std::string_view column, int levelIndex) const
{
    // Unlike LevelNumber, a missing table or cell is not logged.
    std::optional<CSVData> data = CSVLoader::TryGetCSV(csvId);
    return std::string(data ? data->TryGetColumnValue(column, levelIndex).value_or("") : "");
}

std::vector<std::string> CraftableObject::LevelColumns() const
{
    std::optional<CSVData> data = CSVLoader::TryGetCSV(csvId);
    return data ? data->GetColumnIds() : std::vector<std::string>();
}
