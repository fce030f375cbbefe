#pragma once

// What the player's current city earns. The city writes it.
struct CityIncome
{
    static inline double CurrencyPerMinute_NonZero = 1; // never 0: amounts are divided by it
};
