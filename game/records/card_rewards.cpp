/*
 * Describes the card rewards as named fields, layer by layer: each type first takes over its base
 * with Extends and then adds its own members.
 */
#include "game/records/card_rewards.h"

#include "engine/core/value_types.h"

DESCRIBE(CurrencyQuantity)
{
    FIELDS(key, value);
}

DESCRIBE(QuantityReward)
{
    FIELDS(quantity);
}

DESCRIBE(RarityReward)
{
    c.Extends<QuantityReward>();
    FIELDS(rarity);
}

DESCRIBE(ItemCardReward)
{
    c.Extends<QuantityReward>();
    FIELDS(isRandom, rarity);
}

DESCRIBE(CapoCardReward)
{
    c.Extends<ItemCardReward>();
    c.Field("capoId", &CapoCardReward::capoId, nullWhenEmpty);
}

DESCRIBE(WeaponCardReward)
{
    c.Extends<ItemCardReward>();
    c.Field("weaponId", &WeaponCardReward::weaponId, nullWhenEmpty);
}

DESCRIBE(PerkCardReward)
{
    c.Extends<ItemCardReward>();
    // An enum that starts at Perk_Common_Regenerate has no empty state, so nullWhenEmpty, which
    // the string ids take, is absent here.
    FIELDS(id);
}

DESCRIBE(GearCardReward)
{
    c.Extends<ItemCardReward>();
    c.Field("id", &GearCardReward::id, nullWhenEmpty);
}

DESCRIBE(GiftCardReward)
{
    c.Extends<ItemCardReward>();
    c.Field("id", &GiftCardReward::id, nullWhenEmpty);
}
