#include "game/records/card_rewards.h"

#include "engine/core/value_types.h"

DESCRIBE(CurrencyQuantity)
{
    c.Field("key", &CurrencyQuantity::key);
    c.Field("value", &CurrencyQuantity::value);
}

DESCRIBE(QuantityReward)
{
    c.Field("quantity", &QuantityReward::quantity);
}

DESCRIBE(RarityReward)
{
    c.Extends<QuantityReward>();
    c.Field("rarity", &RarityReward::rarity);
}

DESCRIBE(ItemCardReward)
{
    c.Extends<QuantityReward>();
    c.Field("isRandom", &ItemCardReward::isRandom);
    c.Field("rarity", &ItemCardReward::rarity);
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
    c.Field("id", &PerkCardReward::id);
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
