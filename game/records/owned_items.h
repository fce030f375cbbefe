#pragma once

#include "game/records/item_kinds.h"

#include <string>

template <class T>
class Class;

// An item that the player has crafted. Its cards are counted apart, by name or id.
struct InventoryItemInstance
{
    int levelIndex = 0; // from 0
    int rankIndex = 0;  // of old saves
    int quantity = 0;   // of old saves: duplicates, which are cards now

    static void Describe(Class<InventoryItemInstance>& c);
};

struct WeaponInstance : InventoryItemInstance
{
    std::string name; // in lower case, without blanks

    static void Describe(Class<WeaponInstance>& c);
};

struct PerkInstance : InventoryItemInstance
{
    PerkType perk = PerkType::Regenerate; // of old saves
    PerkId id = PerkId::None;

    static void Describe(Class<PerkInstance>& c);
};

struct GiftInstance : InventoryItemInstance
{
    std::string id;

    static void Describe(Class<GiftInstance>& c);
};

struct GearInstance : InventoryItemInstance
{
    std::string id;

    static void Describe(Class<GearInstance>& c);
};
