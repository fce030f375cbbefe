/*
 * Gives the store's timed products their one-letter keys for storage.
 */
#include "game/records/store_records.h"

#include "engine/core/value_types.h"

DESCRIBE(TimedAdProduct)
{
    c.Field("T", &TimedAdProduct::time);
    c.Field("N", &TimedAdProduct::name);
}

DESCRIBE(TimedStoreItem)
{
    c.Field("N", &TimedStoreItem::name);
    c.Field("A", &TimedStoreItem::active);
    c.Field("S", &TimedStoreItem::skipped);
    c.Field("P", &TimedStoreItem::purchased);
    // 0.75 stands for three quarters of the price, 1 for the full price.
    c.Field("D", &TimedStoreItem::normalizedDiscount);
}
