#pragma once

#include "game/records/card_details.h"
#include "game/store/hard_currency_product.h"

// Something that lies on the shelf, at its price of today.
struct TimedStoreOffer
{
    RewardObject Promise() const; // what the till pays for it
    LocStruct Title() const;
    void Buy() const; // asks first

    const HardCurrencyProduct* product = nullptr;
    RewardBundle bundle; // with the very person or gun that luck has chosen
    float discount = 1;  // what is left of the price
    double price = 0;
    bool isSold = false;
};

// The shelf "Today only". What lies there stands in the save, with its discounts and with whoever is meant by "ten
// cards of somebody epic". It is drawn anew each day, in each new city, and when the player asks for other goods.
class TimedStore
{
public:
    static bool IsOpen(); // in the player's city
    static std::vector<TimedStoreOffer> Offers();

    static int RefreshesPerDay();
    static int RefreshesLeft(); // today
    static double RefreshCost();
    static bool Refresh(); // false when he lacks gold, which he is told then, or has asked too often

    static void StartNewDay();
};
