/*
 * Finds a case's level, draws items by weighted chance and grants them. RollItems goes through the
 * rows of odds and, for each draw, has RollItem pick a rarity and then an item, with ChanceOfNew
 * deciding whether something not yet owned is tried first. Grant puts the item into the inventory
 * before the next draw, so later draws see what earlier ones changed. The level comes from a
 * counter in the save that is only read here; whoever calls RollItems has to move it on
 * afterwards.
 */
#include "game/family/cases/briefcase.h"

#include "game/family/rewards/reward_cards.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"

#include <climits>

// Spends the saved count level by level. With rows that need 10 and 20 and a last one, a count of
// 15 uses up 10 and stops at the second row with 5. PoolData must not be empty, and the pointer
// returned leads into it.
Briefcase::Progress Briefcase::CurrentLevel() const
{
    int opened = UvUtils::GetOrDefault(SaveGameService::SaveData().EquipmentCaseOpenedItems, BriefcaseType);
    const BriefcasePool* level = &PoolData.front();
    // The last row is tested by address before its UnlockAmount is looked at, so that amount has
    // no effect and the count may grow there without end.
    for (; level != &PoolData.back() && opened >= level->UnlockAmount; ++level)
        opened -= level->UnlockAmount;
    return {level, opened};
}

// Drawing

static Rarity RollRarity(const std::array<float, 4>& chances)
{
    // The weights need not add up to 1. With 6, 3, 1 and 0 the total is 10, and a draw of 7 passes
    // 6 but not 9, which gives index 1.
    float total = 0;
    for (float chance : chances)
        total += chance;
    const float drawn = SharedRandom().Float(0, total);
    float sum = 0;
    for (int rarity = 0; rarity < int(chances.size()); ++rarity)
        if (drawn < (sum += chances[rarity]))
            return Rarity(rarity);
    return Rarity::Common;
}

float Briefcase::ChanceOfNew(const BriefcasePool& odds, Rarity rarity, const std::vector<BriefcaseItem>& items) const
{
    const int all = int(items.size());
    const int owned = int(std::ranges::count_if(
        items, [&](const BriefcaseItem& item)
        { return item.ItemType == odds.Pool && InventoryService::IsItemCrafted(*item.RewardItem); }));
    if (owned == 0)
        return 1;
    // This has to come before the share: with everything owned, the formula for people would go
    // below zero.
    if (all <= owned)
        return 0;
    // With somebody's first capo of a rarity the chance is at its highest, with his last but one thing at its lowest.
    const float share =
        HoldsEquipment() ? float(all - owned) / float(all) : float(all - owned - 1) / float(std::max(1, all - 2));
    // For equipment with 4 of 10 owned the share is 0.6, so a range of 0.2 to 0.8 gives 0.56.
    const auto [least, most] = odds.RarityChances_Unlock[int(rarity)];
    return least + (most - least) * share;
}

// Whoever still lacks cards comes first. When nobody is left who is wanted, it is one of the others, and at last one of
// a later city: no draw is lost.
const BriefcaseItem* Briefcase::RollItem(const BriefcasePool& odds) const
{
    std::array<float, 4> chances{}; // of what there is
    for (const auto& [rarity, items] : ItemPool)
        if (std::ranges::count(items, odds.Pool, &BriefcaseItem::ItemType) > 0)
            chances[int(rarity)] = odds.RarityChances_Obtained[int(rarity)];
    const Rarity rarity = RollRarity(chances);
    auto items = ItemPool.find(rarity);
    // RollRarity falls back on Common even when every weight is zero, so the weight is tested
    // again here.
    if (items == ItemPool.end() || chances[int(rarity)] <= 0)
        return nullptr;
    const bool wantsNew = odds.Pool != EBriefcaseItemTypes::Tokens &&
                          SharedRandom().Float(0, 1) < ChanceOfNew(odds, rarity, items->second);
    // The outermost wish is given up last: both kinds, new and owned, are tried among those
    // lacking cards, then among the rest, and only then do later cities count.
    for (int lastCity : {SaveGameService::SaveData().CityData.CityIndex, INT_MAX})
        for (bool lacksCards : {true, false})
            for (bool isNew : {wantsNew, !wantsNew})
            {
                const auto weight = isNew ? &BriefcaseItem::UnlockItemWeight : &BriefcaseItem::UpgradeItemWeight;
                std::vector<const BriefcaseItem*> candidates;
                for (const BriefcaseItem& item : items->second)
                    if (item.ItemType == odds.Pool && item.CityLevelUnlock <= lastCity && item.*weight > 0 &&
                        InventoryService::IsItemCrafted(*item.RewardItem) != isNew &&
                        (InventoryService::MissingCards(*item.RewardItem) > 0) == lacksCards)
                        candidates.push_back(&item);
                if (!candidates.empty())
                    return UvUtils::GetWeightedRandomItem(candidates, weight);
            }
    return nullptr;
}

// Granting

static InventoryService::Reward Grant(const BriefcaseItem& item)
{
    auto& inventory = Service::Get<InventoryService>();
    // The null pointers passed below carry nothing but a type. The cast to a reference throws if
    // RewardItem is of another kind than ItemType says.
    auto addCards = [&]<class Item>(Item*) {
        return inventory.AddCards<Item>(dynamic_cast<const Item&>(*item.RewardItem).*Item::kind.key, item.UnlockAmount);
    };
    using enum EBriefcaseItemTypes;
    switch (item.ItemType)
    {
    case Capos:
        return addCards((CharacterData*)nullptr);
    case Weapons:
        return addCards((WeaponData*)nullptr);
    case Perks:
        return addCards((PerkData*)nullptr);
    case Gears:
        return addCards((GearData*)nullptr);
    case Gifts:
        return addCards((GiftData*)nullptr);
    case Tokens:
        return inventory.AddCharacterShard(item.RewardItem->CardRarity(), item.UnlockAmount);
    default:
        return std::nullopt;
    }
}

std::vector<RewardObject> Briefcase::RollItems(int totalRolls, std::optional<EBriefcaseItemTypes> only) const
{
    std::vector<RewardObject> rewards;
    const BriefcasePool* level = CurrentLevel().level;
    for (const BriefcasePool& odds : PoolData)
    {
        // Equipment draws from the row of its level alone, while a case of people draws totalRolls
        // times from each row: 10 rolls over two rows can give 20 rewards. The level was taken
        // before the loop, so one batch keeps to one level.
        const bool isWanted = (!HoldsEquipment() || &odds == level) && odds.Pool == only.value_or(odds.Pool);
        for (int i = 0; i < totalRolls && isWanted; ++i)
            if (const BriefcaseItem* item = RollItem(odds))
                if (InventoryService::Reward reward = Grant(*item))
                    rewards.push_back(std::move(*reward));
    }
    return rewards;
}
