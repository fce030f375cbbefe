#pragma once

#include "game/records/card_rewards.h"

#include <vector>

// What a product of the store brings, as its buyer reads it before.
struct RewardBundle
{
    struct BriefcaseReward
    {
        EBriefcaseType type = EBriefcaseType::Gold;
        int quantity = 1;
    };

    std::vector<CurrencyQuantity> currencies;
    std::vector<BriefcaseReward> briefcases;
    std::vector<RarityReward> CapoTokens;
    std::vector<CapoCardReward> CapoCards;
    std::vector<WeaponCardReward> WeaponCards;
    std::vector<PerkCardReward> PerkCards;
};
