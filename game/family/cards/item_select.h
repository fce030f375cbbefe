#pragma once

#include "game/family/cards/ui_inventory_item.h"
#include "game/family/things/belongings.h"
#include "game/framework/helpers/scene_object_recycler.h"

// A scrolling grid of cards, of one kind at a time: what the player has comes first, then what he may still get. Each
// listing takes the place of the one before it, and cards are used again.
class ItemSelect : public Component
{
public:
    static void Describe(Class<ItemSelect>& c);

    enum class SortMode
    {
        Power,          // the strongest first
        Level,          // rarity, then level
        AscendingRarity // the most common first, in each rarity the strongest
    };

    // People. A callback that is missing makes cards that can't be tapped; without one for strangers they are left out.
    struct CapoListing
    {
        Callback<void(const std::shared_ptr<Capo>&)> onHiredCapoSelected;
        Callback<void(const CharacterData&)> onUnhiredCapoSelected;
        Callback<bool(const Capo&)> isSelected = [](const Capo&) { return false; };
        Callback<bool(const Capo&)> isDisabled;
        SortMode sortMode = SortMode::Power;
    };
    void ShowCapos(const CapoListing& listing);

    // Weapons, perks, gear or gifts: what he has, and on request what he may still get.
    void ShowThings(CardRewardType kind, bool withUnowned, Callback<void(const ThingRef&)> onSelected);

    void RefreshCards(); // they stay where they are

    const std::vector<Ref<UI_InventoryItem>>& Cards() const { return cards; } // as they are shown
    UI_InventoryItem* FindCard(const ICardDetails& details) const;            // null: it isn't listed

protected:
    void OnCreate() override { pool = SceneObjectRecycler(cardTemplate, *cardParent); }

private:
    struct Entry
    {
        bool isOwned = true;
        double order = 0; // the lowest first
        std::function<void(UI_InventoryItem&)> fill;
        Callback<void()> onSelect;
    };
    void Show(std::vector<Entry> entries);
    static double ByRarityAndLevel(Rarity rarity, int level);

    Ref<SceneObject> cardTemplate;
    Ref<SceneObject> cardParent;
    SceneObjectRecycler pool;
    std::vector<Ref<UI_InventoryItem>> cards;
    std::vector<std::function<void(UI_InventoryItem&)>> fills; // of the cards
};
