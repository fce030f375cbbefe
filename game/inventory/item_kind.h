#pragma once

#include "game/state/user_core_data.h"

// What is different from one kind of items to the next: its list, and where the player's save has it. How cards are
// counted, spent and asked for is written once, for all kinds.
template <class Item, class InstanceType, class KeyType>
struct ItemKind
{
    using Instance = InstanceType; // one that the player owns
    using Key = KeyType;           // names an item in the save

    const char* list; // the table that names them all
    Key Item::*key;
    Key Instance::*instanceKey;
    std::vector<std::shared_ptr<Instance>> UserCoreData::*instances;
    OrderedMap<Key, int> UserCoreData::*cards;
    OrderedMap<Rarity, int> UserCoreData::*total; // crafted so far
};
