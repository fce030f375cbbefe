#pragma once

#include "game/records/card_details.h"

#include <array>
#include <vector>

using RarityShares = std::array<double, 4>; // in percent

// What came out of cases: of all cards, or of everything else.
inline RarityShares SharesOf(const std::vector<RewardObject>& rewards, bool cards)
{
    RarityShares shares{};
    double all = 0;
    for (const RewardObject& reward : rewards)
        if (reward.IsCard == cards)
            ++shares[int(reward.CardDetails->CardRarity())], ++all;
    for (double& share : shares)
        share *= 100 / all;
    return shares;
}
