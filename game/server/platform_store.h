#pragma once

#include "engine/loop/task.h"

#include <map>
#include <string>
#include <vector>

// The store that comes with a device, as a real one would treat a game: it sells to whoever is signed in at the back
// end, takes its time, and may refuse. It knows prices and no names. All that it takes is play money, of which each
// account has a purse that fills by itself.
namespace PlatformStore
{
inline constexpr const char* currencyCode = "XTS"; // which ISO keeps for tests
std::string PriceText(int price);                  // "¤5.00"

struct Purchase
{
    std::string productId;
    std::string order;        // its number
    std::int64_t date = 0;    // ticks
    std::int64_t expires = 0; // ticks; 0: never
    int price = 0;
    bool isConfirmed = false; // the buyer has got it
};

// What the store answers, whatever it is asked.
struct Answer
{
    int DaysUntil(int price) const; // until the purse is enough for it

    std::string accountId;
    int purse = 0;
    int daysToNext = 1;                // until there is more in it
    std::map<std::string, int> prices; // by product
    std::vector<Purchase> purchases;   // all of the account, the oldest first
};

// Each throws a BackEndError when no answer comes. Whether the money is gone then, the next answer tells.
Task<Answer> Open(std::string ticket);
Task<Answer> Buy(std::string productId, std::string order, std::string ticket);
Task<Answer> Confirm(std::string order, std::string ticket);

Task<> AskForReview(); // of the game. This store answers, and asks nobody.

// The number for an order, which the device keeps from before it sets off until the store has told of it. So whoever
// buys a product again, because he has heard nothing, sends the same one and pays once.
std::string OrderFor(const std::string& accountId, const std::string& productId);
} // namespace PlatformStore
