#pragma once

#include "game/records/bundle_reveal_data.h"

// How a fight ended, and what a victory has brought.
struct ShootoutResult
{
    int BuildingGUID = 0; // what was fought for; -1 is a debt, 0 nothing
    bool Result = false;
    BundleRevealData Reward;

    bool IsDebtCollection() const { return BuildingGUID == -1; }
    bool IsForBlock() const { return !IsDebtCollection() && BuildingGUID != 0; }
};

struct ShootoutResultEvent
{
    ShootoutResult result;
};
