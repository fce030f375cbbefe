#pragma once

#include <cstdint>
#include <string>

template <class T>
class Class;

// A product of the store that an ad gives away from time to time.
struct TimedAdProduct
{
    std::int64_t time = 0; // ticks
    std::string name;

    static void Describe(Class<TimedAdProduct>& c);
};

// A product in the store's changing offer.
struct TimedStoreItem
{
    std::string name;
    bool active = false;
    bool skipped = false;
    bool purchased = false;
    float normalizedDiscount = 1; // what is left of the price

    static void Describe(Class<TimedStoreItem>& c);
};
