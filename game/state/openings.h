#pragma once

// What a player has only from some city on.
enum class Feature
{
    Tabs,           // of the HUD: store and inventory
    Ledger,         // income of the time away
    Arrests,        // after lost fights
    DoubleWinnings, // of a fight, for a commercial
    IncomeForPlayMoney,
    DailyPresents,
    CityPacks,
    Mansion,
    IncomeBoost, // for commercials
    Interstitials
};

// Which city opens what. Cities are counted as the player counts them: the first is 1.
namespace Openings
{
int CityOf(Feature feature); // settings say it of some
bool IsOpen(Feature feature);
bool HasReached(int city); // for what has its city in a list of its own: goods, rooms, cases
} // namespace Openings
