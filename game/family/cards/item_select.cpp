/*
 * Fills a grid with cards from a sorted list of entries. ShowCapos and ShowThings turn people or
 * things into entries, each with a sort key, a function that fills its card and one for a tap.
 * Show sorts them, takes cards from the pool and keeps the fill functions beside the cards.
 * RefreshCards runs these functions again on the same cards, so values change but the order
 * doesn't. OnCreate makes the pool and has to run before the first listing.
 */
#include "game/family/cards/item_select.h"

#include "engine/core/value_types.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/services/service.h"

#include <algorithm>

DESCRIBE(ItemSelect)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(cardTemplate, cardParent);
}

// What he has begins with the best, what he lacks with what he will get first.
double ItemSelect::ByRarityAndLevel(Rarity rarity, int level)
{
    static constexpr double anyLevel = 1000;
    // A rarity weighs as much as 1000 levels, so levels below that decide just within a rarity.
    // Rarity 2 at level 30 gives -2030 and comes before rarity 1 at level 50 with -1050.
    return -(int(rarity) * anyLevel + level);
}

void ItemSelect::Show(std::vector<Entry> entries)
{
    // Pairs compare their first part first, and false comes before true, so owned entries lead
    // whatever their order is. Equal entries keep the order in which they were added.
    std::ranges::stable_sort(entries, {}, [](const Entry& entry) { return std::pair(!entry.isOwned, entry.order); });
    pool.ReleaseAll();
    // The two lists run in parallel, fills[i] belonging to cards[i], so they are emptied and
    // filled together.
    cards.clear();
    fills.clear();
    for (const Entry& entry : entries)
    {
        auto& card = *pool.GetNew()->FindInChildren<UI_InventoryItem>();
        card.SetCallbacks(entry.onSelect, {});
        // A used card may still be marked. The mark goes before the fill, since the face of a
        // thing leaves it alone while that of a capo may set it.
        card.ToggleSelectedOverlay(false);
        entry.fill(card);
        cards.push_back(&card);
        fills.push_back(entry.fill);
    }
}

void ItemSelect::RefreshCards()
{
    for (size_t i = 0; i < cards.size(); ++i)
        fills[i](*cards[i]);
}

UI_InventoryItem* ItemSelect::FindCard(const ICardDetails& details) const
{
    for (const Ref<UI_InventoryItem>& card : cards)
        if (details.Equals(card->GetCardDetails().get()))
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
    // With ascending rarity, power below 1e9 can't outweigh a rarity: rarity 0 with power 20 gives
    // -20 and comes before rarity 1 with power 500, which gives 999999500. By power alone, the
    // strongest has the lowest value.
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

    // Whoever has a capo already is skipped. For the rest the rarity itself is the key, so the
    // most common come first.
    if (listing.onUnhiredCapoSelected)
        for (const CharacterRef& character :
             Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player))
            if (!Service::Get<CapoService>().GetCapoOfCharacter(character->id))
                entries.push_back({.isOwned = false,
                                   .order = double(character->rarity),
                                   .fill = [character](UI_InventoryItem& card)
                                   { card.Refresh(*character, [](auto&) { return false; }).Forget(); },
                                   .onSelect = [character, listing] { listing.onUnhiredCapoSelected(*character); }});
    Show(std::move(entries));
}

// Things

static UI_InventoryItem::InventoryItemRefreshDetails CardOf(const ThingRef& thing)
{
    const int cards = thing->PlayersHolding().cards.value_or(0);
    // Cards count towards getting the thing while he lacks it, and towards its next level once he
    // has it.
    if (!Belongings::IsOwned(*thing))
        return {.cardDetails = thing,
                .quantity = cards,
                .requiredCardsToUpgrade = thing->InitialCraftCost(),
                .isOwned = false};
    return {.cardDetails = thing,
            .level = Belongings::LevelOf(*thing),
            .quantity = cards,
            .requiredCardsToUpgrade = Belongings::CardsForNextLevel(*thing),
            .ownerCapo = Belongings::CarrierOf(*thing),
            .canLevelUp = thing->CanLevelUp()};
}

void ItemSelect::ShowThings(CardRewardType kind, bool withUnowned, Callback<void(const ThingRef&)> onSelected)
{
    std::vector<Entry> entries;
    for (const ThingRef& thing : Belongings::All(kind))
    {
        // The fill holds the thing and not its card, so CardOf runs again at each refresh and
        // shows the level and the cards of that moment.
        const bool isOwned = Belongings::IsOwned(*thing);
        if (isOwned || withUnowned)
            entries.push_back({.isOwned = isOwned,
                               .order = isOwned ? ByRarityAndLevel(thing->rarity, Belongings::LevelOf(*thing))
                                                : double(thing->rarity),
                               .fill = [thing](UI_InventoryItem& card) { card.Refresh(CardOf(thing)).Forget(); },
                               .onSelect = [thing, onSelected] { onSelected(thing); }});
    }
    Show(std::move(entries));
}
