/*
 * Gives crafted items their short keys for storage. Weapons, perks, gifts and gear take L, R and Q
 * from the common base and add their own.
 */
#include "game/records/owned_items.h"

#include "engine/core/value_types.h"

DESCRIBE(InventoryItemInstance)
{
    c.Field("L", &InventoryItemInstance::levelIndex);
    c.Field("R", &InventoryItemInstance::rankIndex);
    c.Field("Q", &InventoryItemInstance::quantity);
}

DESCRIBE(WeaponInstance)
{
    c.Extends<InventoryItemInstance>();
    c.Field("N", &WeaponInstance::name, nullWhenEmpty);
}

DESCRIBE(PerkInstance)
{
    c.Extends<InventoryItemInstance>();
    c.Field("P", &PerkInstance::perk);
    // A PerkId here; gifts and gear have a string under the same key.
    c.Field("I", &PerkInstance::id);
}

DESCRIBE(GiftInstance)
{
    c.Extends<InventoryItemInstance>();
    c.Field("I", &GiftInstance::id, nullWhenEmpty);
}

DESCRIBE(GearInstance)
{
    c.Extends<InventoryItemInstance>();
    c.Field("I", &GearInstance::id, nullWhenEmpty);
}
