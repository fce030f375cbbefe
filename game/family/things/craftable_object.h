#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/family/things/item_kind.h"
#include "game/family/things/item_list_reader.h"
#include "game/framework/helpers/generic_mapping.h"
#include "game/records/card_details.h"
#include "game/records/item_kinds.h"
#include "game/state/save_game_service.h"

#include <optional>

// How many duplicates of an item its next rank once took. Old saves are paid for those that they still hold.
class ItemRaritySettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<ItemRaritySettings>& c);

    struct RaritySetting
    {
        int startingRank = 1; // counted from 1
        std::vector<int> quantityPerRankUp;

        int GetLegacyQuantityRequiredForRankUp(int currentRankIndex) const; // 0 when there are none

        static void Describe(Class<RaritySetting>& c);
    };

    RaritySetting GetRaritySetting(Rarity rarity) const { return GenericMappingUtility::Get(raritySettings, rarity); }

private:
    std::vector<GenericMapping<Rarity, RaritySetting>> raritySettings;
};

// An item that is made of cards and takes more of them for each level: a weapon, a perk, gear or a gift. Its own table
// has a row a level; the column "upgradematerial" holds the cards, N/A where nobody gets any further.
// Levels are counted from 1, level indices from 0.
class CraftableObject : public ICardDetails
{
public:
    std::string csvId; // the name of its table
    Rarity rarity = Rarity::Common;
    std::string iconAddress;
    LocID locTitle;
    LocID locDescription;
    bool isDefault = false;                // everybody has it without owning it
    std::optional<int> InstanceLevelIndex; // of a copy that was made for a level

    // What the player has of it now.
    struct Holding
    {
        const InventoryItemInstance* instance = nullptr; // null until he has made one
        std::optional<int> cards;                        // none until he has found the first
    };
    virtual Holding PlayersHolding() const = 0;

    int LevelIndex() const; // of a copy, else of the one that the player owns
    int Level() const { return LevelIndex() + 1; }
    int GetMaxLevel() const;

    // The cards that lead to a level; 0 past the last one.
    int LevelUpCostAtLevelIndex(int levelIndex) const;
    int InitialCraftCost() const { return LevelUpCostAtLevelIndex(0); }

    bool CanCraft() const;   // he has none yet, and cards enough to make one
    bool CanLevelUp() const; // he has one, and cards enough for its next level

    // What duplicates of an old save are worth in cards.
    int GetDuplicatesToCardsPatchAmount(const InventoryItemInstance& instance, int duplicates) const;

    std::string IconAddress() const override { return iconAddress; }
    LocID NameLocId() const override { return locTitle; }
    LocID DescriptionLocId() const override { return locDescription; }
    Rarity CardRarity() const override { return rarity; }
    int SortingPriority() const override { return 4; }
    CurrencyTypes UpgradeCurrency() const override { return CurrencyTypes::Perk; }
    FlyoutTargets FlyoutTarget() const override { return FlyoutTargets::Perk; }

protected:
    virtual int LevelIndexWithoutInstance() const { return 0; } // while the player owns none

    // The columns that lists have in common. False when the row names no item.
    bool ReadCard(ItemListReader& row);

    // The cell's first number, from its table: a level past the last one reads that. The log hears when there is none.
    double LevelNumber(std::string_view column, int levelIndex, double otherwise) const;
    std::string LevelText(std::string_view column, int levelIndex) const; // empty where there is none
    std::vector<std::string> LevelColumns() const;
};

// The player's own item of this key, or null. Ask again after a login.
template <class Item>
auto FindInstance(const typename decltype(Item::kind)::Key& key)
{
    for (const auto& instance : SaveGameService::SaveData().*Item::kind.instances)
        if ((*instance).*Item::kind.instanceKey == key)
            return instance;
    return std::shared_ptr<typename decltype(Item::kind)::Instance>();
}

// What all kinds have in common, but for their row of differences: Item::kind.
template <class Item>
class CraftableItem : public CraftableObject
{
public:
    const auto& Key() const { return static_cast<const Item&>(*this).*Item::kind.key; }

    // As keys are stored and compared.
    template <class KeyType>
    static const KeyType& NormalKey(const KeyType& key)
    {
        return key;
    }

    Holding PlayersHolding() const override
    {
        const auto& cards = SaveGameService::SaveData().*Item::kind.cards;
        auto found = cards.find(Key());
        return {FindInstance<Item>(Key()).get(), found == cards.end() ? std::nullopt : std::optional(found->second)};
    }

    bool Equals(const ICardDetails* other) const override
    {
        auto item = dynamic_cast<const Item*>(other);
        return item && item->Key() == Key();
    }
};
