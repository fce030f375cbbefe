#pragma once

#include "game/records/card_details.h"
#include "game/shootout/shootout_data.h"

// What has come of a fight: the player's for good, and still to be shown to him.
struct SettledFight
{
    ShootoutResult result;
    std::vector<RewardObject> winnings;
    int places = ShootoutData::MAX_CAPOS_PER_ROOM; // how many could have gone

    // Enters it in the save, all at once: wounds are there already, now come the block, or the next rung of the debts,
    // and what the victory pays. The counters wait until he claims it.
    static SettledFight Settle(const ShootoutInfo& fight, bool won);
    void PayAgain(); // the same winnings
};

// A round of debts that was decided by power alone, up to the first defeat. All that it has won is the player's
// already.
struct OnInstantFightComplete
{
    int firstDebt = 0;   // on the ladder
    int TotalFights = 0; // that there could have been
    int Wins = 0;
    BundleRevealData BaseReward; // whatever has come of it
    BundleRevealData WinReward;  // of the settled debts
};
