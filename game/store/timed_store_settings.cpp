/*
 * Describes the fields of the timed shelf's settings and answers two questions from them: which
 * pools apply in a city, and how much of its price an item keeps.
 */
#include "game/store/timed_store_settings.h"

#include "engine/core/value_types.h"
#include "game/framework/helpers/random_picks.h"

DESCRIBE(TimedStorePoolItem)
{
    FIELDS(Product, PercentChance);
}

DESCRIBE(TimedStorePool)
{
    FIELDS(MinCityIndex, ItemPool_Primary, ItemPool_Secondary, ItemPool_Tertiary);
}

DESCRIBE(ItemDiscountData)
{
    FIELDS(DiscountRate, DiscountProbability);
}

DESCRIBE(TimedStoreItemSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(totalConcurentItems_PrimaryPool, totalConcurentItems_SecondaryPool, totalConcurentItems_TertiaryPool,
           totalRefreshesPerDay, baseRefreshCost, timedStoreItems, itemDiscounts);
}

const TimedStorePool* TimedStoreItemSettings::GetPoolDataAtCityIndex(int cityIndex) const
{
    // The pools may stand in any order. With pools from cities 0, 3 and 6, city 4 gets the one
    // from 3. Of two with the same index the earlier one wins.
    const TimedStorePool* latest = nullptr;
    for (const TimedStorePool& pool : timedStoreItems)
        if (pool.MinCityIndex <= cityIndex && (!latest || pool.MinCityIndex > latest->MinCityIndex))
            latest = &pool;
    return latest;
}

float TimedStoreItemSettings::RollItemDiscount_Normalized(bool isCheaper) const
{
    // A copy, since entries without a discount may be dropped for this roll.
    std::vector<ItemDiscountData> discounts = itemDiscounts;
    if (isCheaper)
        std::erase_if(discounts, [](const ItemDiscountData& discount) { return discount.DiscountRate <= 0; });
    const int drawn = UvUtils::GetWeightedRandomIndex(discounts, &ItemDiscountData::DiscountProbability);
    // A rate of 40 leaves 0.6 of the price. A negative index means that nothing was drawn, and the
    // full price stays.
    return drawn < 0 ? 1 : (100 - discounts[size_t(drawn)].DiscountRate) / 100;
}
