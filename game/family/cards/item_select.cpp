#include "game/family/cards/item_select.h"

#include "engine/core/value_types.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"

#include <algorithm>
#include <limits>

DESCRIBE(ItemSelect)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Inventory");
    c.Field("cardTemplate", &ItemSelect::cardTemplate);
    c.Field("cardParent", &ItemSelect::cardParent);
}

// What he has begins with the best, what he lacks with what he will get first.
double ItemSelect::ByRarityAndLevel(Rarity rarity, int level)
{
    static constexpr double anyLevel = 1000;
    return -(int(rarity) * anyLevel + level);
}

void ItemSelect::Show(std::vector<Entry> entries)
{
    std::ranges::stable_sort(entries, {}, [](const Entry& entry) { return std::pair(!entry.isOwned, entry.order); });
    pool.ReleaseAll();
    cards.clear();
    for (const Entry& entry : entries)
    {
        Ref<SceneObject> object = pool.GetNew();
        object->SetSiblingIndex(std::numeric_limits<int>::max());
        auto& card = *object->FindInChildren<UI_InventoryItem>();
        card.SetCallbacks(entry.onSelect, {});
        entry.fill(card);
        cards.push_back(&card);
    }
}

UI_InventoryItem* ItemSelect::FindCard(const Capo& capo) const
{
    for (const Ref<UI_InventoryItem>& card : cards)
        if (card->GetCapo().get() == &capo)
            return card.Get();
    return nullptr;
}

// People

static double OrderOf(Capo& capo, ItemSelect::SortMode mode, double byLevel)
{
    static constexpr double anyPower = 1e9;
    if (mode == ItemSelect::SortMode::Level)
        return byLevel;
    const double power = PowerLevelService::GetCapoPowerLevel(capo);
    return (mode == ItemSelect::SortMode::AscendingRarity ? int(capo.CardRarity()) * anyPower : 0) - power;
}

void ItemSelect::ShowCapos(const CapoListing& listing)
{
    std::vector<Entry> entries;
    for (const std::shared_ptr<Capo>& capo : CapoService::HiredCapos())
        entries.push_back({.order = OrderOf(*capo, listing.sortMode, ByRarityAndLevel(capo->CardRarity(), capo->Level)),
                           .fill = [capo, listing](UI_InventoryItem& card)
                           { card.Refresh(capo, listing.isSelected, listing.isDisabled).Forget(); },
                           .onSelect = [capo, listing] { listing.onHiredCapoSelected(capo); }});

    if (listing.onUnhiredCapoSelected)
        for (const CharacterData* character :
             Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player))
            if (!Service::Get<CapoService>().GetCapoOfCharacter(character->id))
                entries.push_back({.isOwned = false,
                                   .order = double(character->rarity),
                                   .fill = [character](UI_InventoryItem& card) { card.Refresh(*character).Forget(); },
                                   .onSelect = [character, listing] { listing.onUnhiredCapoSelected(*character); }});
    Show(std::move(entries));
}

// Things

static std::shared_ptr<Capo> OwnerOf(const WeaponData& weapon)
{
    return Service::Get<CapoService>().GetCapoThatOwnsWeapon(weapon.Name);
}
static std::shared_ptr<Capo> OwnerOf(const PerkData& perk)
{
    return Service::Get<CapoService>().GetCapoThatOwnsPerk(perk.PerkId);
}
static std::shared_ptr<Capo> OwnerOf(const GearData& gear)
{
    return Service::Get<CapoService>().GetCapoThatOwnsGear(gear.Id);
}
static std::shared_ptr<Capo> OwnerOf(const GiftData& gift)
{
    return Service::Get<CapoService>().GetCapoThatOwnsGift(gift.Id);
}

template <class Item>
void ItemSelect::ShowItems(OnSelected<Item> onOwnedSelected, OnSelected<Item> onUnownedSelected)
{
    std::vector<Entry> entries;
    for (const std::shared_ptr<const Item>& item : ItemCatalogue<Item>::All())
    {
        const CraftableObject::Holding holding = item->PlayersHolding();
        UI_InventoryItem::InventoryItemRefreshDetails details{.cardDetails = item};
        details.isOwned = holding.instance != nullptr;
        if (details.isOwned)
        {
            details.level = item->Level();
            details.quantity = holding.cards.value_or(0);
            details.requiredCardsToUpgrade = item->LevelUpCostAtLevelIndex(item->LevelIndex() + 1);
            details.ownerCapo = OwnerOf(*item);
            details.canLevelUp = item->CanLevelUp();
        }
        else if (onUnownedSelected)
        {
            details.collectableOwned = holding.cards.value_or(0);
            details.collectableCost = item->InitialCraftCost();
        }
        else
            continue;
        const OnSelected<Item>& callback = details.isOwned ? onOwnedSelected : onUnownedSelected;
        entries.push_back(
            {.isOwned = details.isOwned,
             .order = details.isOwned ? ByRarityAndLevel(item->rarity, details.level) : double(item->rarity),
             .fill = [details](UI_InventoryItem& card) { card.Refresh(details).Forget(); },
             .onSelect = [key = item->Key(), callback] { callback(key); }});
    }
    Show(std::move(entries));
}

template void ItemSelect::ShowItems<WeaponData>(OnSelected<WeaponData>, OnSelected<WeaponData>);
template void ItemSelect::ShowItems<PerkData>(OnSelected<PerkData>, OnSelected<PerkData>);
template void ItemSelect::ShowItems<GearData>(OnSelected<GearData>, OnSelected<GearData>);
template void ItemSelect::ShowItems<GiftData>(OnSelected<GiftData>, OnSelected<GiftData>);
