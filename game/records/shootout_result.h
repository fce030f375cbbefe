#pragma once

#include "game/records/card_rewards.h"

#include <memory>
#include <vector>

struct BriefcaseData;

// How a fight ended. What it lists is granted by the screen that shows it, and only after a victory.
struct ShootoutResult
{
    int BuildingGUID = 0; // what was fought for; -1 is a debt, 0 nothing
    bool Result = false;
    std::vector<std::shared_ptr<BriefcaseData>> Briefcases;
    std::vector<CurrencyQuantity> Currencies;

    bool IsDebtCollection() const { return BuildingGUID == -1; }
    bool IsForBlock() const { return !IsDebtCollection() && BuildingGUID != 0; }
};

struct ShootoutResultEvent
{
    ShootoutResult result;
};
