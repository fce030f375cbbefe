#pragma once

#include "game/city/city_tables.h"

#include <functional>

// What a business earns and costs. Plain numbers in, plain numbers out: who has capos, gifts or boosts puts their
// multipliers on top.
namespace CityEconomy
{
// Of one interval: each level adds 1.05175 times what the last one added, and each milestone doubles it all.
double Payout(const BuildingMetadata& building, int level);
double PayoutPerMinute(const BuildingMetadata& building, int level); // 0 without an interval

// From this level to the next.
double UpgradeCost(const BuildingMetadata& building, int level);

// How many levels, up to the wanted number, can be paid for at this share of their price, and what they cost together.
struct Upgrade
{
    int Levels = 0;
    double Cost = 0;
};
Upgrade Affordable(const BuildingMetadata& building, int level, int wanted,
                   const std::function<bool(double cost)>& canAfford, double share = 1);

int NextMilestone(const BuildingMetadata& building, int level); // the level itself where there are none
} // namespace CityEconomy
