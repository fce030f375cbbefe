#pragma once

// Rounds of debts that nobody sees: the player's best four go from door to door, and power alone decides. The price,
// the winnings and the settled debts come into the save together; then everybody hears of it (OnInstantFightComplete).
class InstantFights
{
public:
    // For gold: each round of a day is dearer than the one before, up to the third.
    static constexpr int HARD_CURRENCY_FIGHTS_TOTAL = 10;
    static constexpr int HARD_CURRENCY_ROSE_REWARD_MINUTES = 120;
    static int HardCurrencyCost();
    static bool RunHardCurrencyFights(); // false when he lacks gold, which he is told then

    // For an advertisement
    static constexpr int REWARDED_AD_FIGHTS_TOTAL = 3;
    static constexpr int REWARDED_AD_ROSE_REWARD_MINUTES = 30;
    static void RunRewardedAdFights(); // he has watched it

    static void StartNewDay();
};
