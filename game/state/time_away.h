#pragma once

#include "engine/core/date_time.h"

class OfflineEarningsSettings;

// Whether anybody earns while the player is away, and keeps a ledger of it.
bool EarnsAlone();

// For how long his people watch over his money when he leaves at this moment. The ledger pays no more than that.
TimeSpan WatchedTimeAway(const OfflineEarningsSettings& settings, DateTime since);

// What the city earns in a time. Boosts and favours count for as long as they run.
double EarnedInTime(DateTime from, TimeSpan time);

// What the ledger owes for absences that he hasn't been paid for. It stands in the save, and everybody who changes it
// does so together with what it comes from or goes to: so a game that ends at any moment costs him nothing.
class LedgerPayout
{
public:
    static double Get();
    static void Add(DateTime since, TimeSpan away,
                    const OfflineEarningsSettings& settings); // an absence that has ended
    static void Multiply(double factor);
    static int MultiplierCost(const OfflineEarningsSettings& settings); // gold, by how many hours of income it adds
    static bool BuyMultiplier(const OfflineEarningsSettings& settings); // false when he can't pay
    static void Collect();
    static void Forget(); // he leaves the city
    static void Pay(double payout);

    // Of these absences, for the ledger to show. The limit is what his people could have watched over, "Longer nights"
    // included.
    struct Time
    {
        TimeSpan away, watched, limit, longerNights;
    };
    static const Time& TimeAway() { return time; }

private:
    static void Set(double payout);

    static inline Time time;
};
