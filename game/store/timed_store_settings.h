#pragma once

#include "game/backend/remote_settings_asset.h"

#include <string>
#include <vector>

// One thing that may be drawn for the shelf.
struct TimedStorePoolItem
{
    static void Describe(Class<TimedStorePoolItem>& c);

    std::string Product;     // the id of a HardCurrencyProduct
    float PercentChance = 0; // a weight among the others
};

// What is drawn from this city on.
struct TimedStorePool
{
    static void Describe(Class<TimedStorePool>& c);

    int MinCityIndex = 0;
    std::vector<TimedStorePoolItem> ItemPool_Primary;
    std::vector<TimedStorePoolItem> ItemPool_Secondary;
    std::vector<TimedStorePoolItem> ItemPool_Tertiary;
};

struct ItemDiscountData
{
    static void Describe(Class<ItemDiscountData>& c);

    float DiscountRate = 0;        // percent off
    float DiscountProbability = 0; // a weight
};

class TimedStoreItemSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<TimedStoreItemSettings>& c);

    const TimedStorePool* GetPoolDataAtCityIndex(int cityIndex) const; // null: no city so far has a shelf
    float RollItemDiscount_Normalized(bool isCheaper) const;           // what is left of the price: 0.75

    int totalConcurentItems_PrimaryPool = 2;
    int totalConcurentItems_SecondaryPool = 1;
    int totalConcurentItems_TertiaryPool = 3;
    int totalRefreshesPerDay = 5;
    double baseRefreshCost = 10; // for the second one of a day; each is dearer by this
    std::vector<TimedStorePool> timedStoreItems;
    std::vector<ItemDiscountData> itemDiscounts;
};
