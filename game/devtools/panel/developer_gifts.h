#pragma once

#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/services/service.h"

// People and things for developers. Levels are the nearest that exist.
namespace DeveloperGifts
{
void SetLevel(Capo& capo, int level); // with the stars that he has
void RaiseTo(Capo& capo, int level);  // gives him the stars that it takes, as far as there are any

// Below 0 they are taken away again, as far as there are any.
void AddTokens(Rarity rarity, int count);
template <class Item>
void AddCards(const typename decltype(Item::kind)::Key& key, int count)
{
    if (InventoryService::FindCard<Item>(key))
        Service::Get<InventoryService>().AddCards<Item>(key, count);
}

template <class Item>
int NearestLevel(const Item& item, int level)
{
    return std::clamp(level, 1, std::max(item.GetMaxLevel(), 1));
}

template <class Item>
void SetLevel(const typename decltype(Item::kind)::Key& key, int level)
{
    const auto owned = FindInstance<Item>(key);
    const auto item = ItemCatalogue<Item>::TryGet(key);
    if (!owned || !item)
        return;
    owned->levelIndex = NearestLevel(*item, level) - 1;
    Item::kind.tellCarrier(key, std::string("Developer"));
}

void GiveEverything(int level); // everybody and everything, without a word about it
void TakeEverything();          // but cards, tokens and money
} // namespace DeveloperGifts
