/*
 * Works out payouts, upgrade prices and milestones from a building's table row and a level, and
 * keeps nothing between calls. Affordable buys level by level at UpgradeCost until the wanted
 * number is reached or the next is too dear.
 */
#include "game/city/city_economy.h"

#include <cmath>

namespace CityEconomy
{
static constexpr double growthALevel = 1.05175;

double Payout(const BuildingMetadata& building, int level)
{
    if (level < 2)
        return building.PayoutBase;
    // Nobody gains anything by arriving at level 1.
    const int rate = building.LevelMilestone;
    // The whole-number quotient 1 / rate is 1 only for a rate of 1, where it takes away the
    // milestone at level 1: level 3 then has two, as level 50 has at a rate of 25.
    const int milestones = rate > 0 ? level / rate - 1 / rate : 0;
    // The sum of a geometric series: level 2 gives 1 + 1.05175 = 2.05175 times the base.
    const double sum = (std::pow(growthALevel, level) - 1) / (growthALevel - 1);
    return std::ldexp(building.PayoutBase * sum, milestones);
}

double PayoutPerMinute(const BuildingMetadata& building, int level)
{
    return building.PayoutInterval > 0 ? Payout(building, level) * (60 / building.PayoutInterval) : 0;
}

double UpgradeCost(const BuildingMetadata& building, int level)
{
    if (level <= 1)
        return building.UpgradeCostBase;
    const double growth =
        std::pow(double(building.UpgradeCostCoefficient), level) + double(building.UpgradeCostOffset * float(level));
    return building.UpgradeCostBase * growth * building.UpgradeCostMultiplier;
}

Upgrade Affordable(const BuildingMetadata& building, int level, int wanted,
                   const std::function<bool(double cost)>& canAfford, double share)
{
    Upgrade upgrade;
    while (upgrade.Levels < wanted)
    {
        // The total so far goes to canAfford, not the single level's price.
        const double cost = upgrade.Cost + UpgradeCost(building, level + upgrade.Levels) * share;
        if (!canAfford(cost))
            break;
        upgrade.Cost = cost;
        ++upgrade.Levels;
    }
    return upgrade;
}

int NextMilestone(const BuildingMetadata& building, int level)
{
    const int rate = building.LevelMilestone;
    // A level that is itself a milestone looks to the next: 25 gives 50 at a rate of 25.
    return rate > 0 ? (level / rate + 1) * rate : level;
}
} // namespace CityEconomy
