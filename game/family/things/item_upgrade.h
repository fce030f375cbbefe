#pragma once

#include "game/family/things/item_catalogue.h"

// Raises an item of the player's by as many levels as its cards pay for, and tells the reports once. False when it
// stays as it was. The sender is the screen.
template <class Item>
bool UpgradeItem(const typename decltype(Item::kind)::Key& key, const AnyValue& sender)
{
    auto item = ItemCatalogue<Item>::TryGet(key);
    if (!item || !item->CanLevelUp())
        return false;
    auto owned = FindInstance<Item>(item->Key());
    int& cards = (SaveGameService::SaveData().*Item::kind.cards)[item->Key()];
    const int cardsBefore = cards;
    const int previousLevel = owned->levelIndex + 1;
    while (item->CanLevelUp())
        cards -= item->LevelUpCostAtLevelIndex(++owned->levelIndex);
    EventManager::FireGuarded(ItemUpgradeEvent{ToText(Item::kind.type), cardsBefore - cards, ToText(item->Key()),
                                               previousLevel, owned->levelIndex + 1},
                              sender);
    return true;
}

// What a button calls: whoever carries the item fights with it as it is now.
template <class Item>
bool UpgradeItemAndCarrier(const typename decltype(Item::kind)::Key& key, const AnyValue& sender)
{
    if (!UpgradeItem<Item>(key, sender))
        return false;
    Item::kind.tellCarrier(key, sender);
    return true;
}
