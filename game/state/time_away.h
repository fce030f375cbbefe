#pragma once

#include "engine/core/date_time.h"

class OfflineEarningsSettings;

// Whether anybody earns while the player is away, and keeps a ledger of it.
bool EarnsAlone();

// How much of his time away the player's people can watch over. The ledger pays no more than that.
TimeSpan WatchedTimeAway(const OfflineEarningsSettings& settings);

// What the city earns in a time. Boosts and favours count for as long as they run.
double EarnedInTime(DateTime from, TimeSpan time);

// What the ledger still owes for the last absence. It stands in the save: so a game that ends at once doesn't cost him
// anything.
class LedgerPayout
{
public:
    static double Get();
    static void Set(double payout);
    static bool BuyMultiplier(const OfflineEarningsSettings& settings); // false when he can't pay
    static void Collect();
};
