#pragma once

#include "game/records/card_rewards.h"

#include <memory>
#include <vector>

struct BriefcaseData;

// How a fight ended. What it lists is granted by the screen that shows it, and only after a victory.
struct ShootoutResult
{
    int BuildingGUID = 0;
    bool Result = false;
    std::vector<std::shared_ptr<BriefcaseData>> Briefcases;
    std::vector<CurrencyQuantity> Currencies;
};

struct ShootoutResultEvent
{
    ShootoutResult result;
};
