#pragma once

#include "game/framework/events/cue.h"
#include "game/records/card_events.h"
#include "game/state/user_core_data.h"

// What is different from one kind of cards to the next: the list of all things, where the player's save has his, and
// who hears of them. How cards are counted, spent and asked for is written once, for all kinds.
template <class Item, class InstanceType, class KeyType>
struct ItemKind
{
    using Instance = InstanceType; // one that the player owns
    using Key = KeyType;           // names an item in the save
    using Message = void (*)(const Key& key, const AnyValue& sender);

    CardRewardType type;
    const char* list; // the table that names them all
    Key Item::*key;
    Key Instance::*instanceKey;
    std::vector<std::shared_ptr<Instance>> UserCoreData::*instances;
    OrderedMap<Key, int> UserCoreData::*cards;
    OrderedMap<Rarity, int> UserCoreData::*total = nullptr; // crafted so far
    OrderedMap<Rarity, int> CityData::*cityTotal = nullptr; // crafted in one city

    static void TellNobody(const Key&, const AnyValue&) {}

    Cue cardsAdded;
    Cue cardsRemoved;
    Cue crafted = Silence;
    Cue upgraded = Silence;           // for money
    Message tellCarrier = TellNobody; // where capos note the level of what they carry
};

template <class Event, class Key>
void FireAbout(const Key& key, const AnyValue& sender)
{
    EventManager::FireGuarded(Event{key}, sender);
}
