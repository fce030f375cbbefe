/*
 * Pins payouts and upgrade costs to worked figures and checks the city tables that supply such
 * numbers. The first two tests share one made-up building and change its fields step by step. The
 * table tests load the shipped list and then a damaged one, and reset the loaded lists, one before
 * it reads and the other when it is done.
 */
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "game/city/city_economy.h"
#include "game/state/csv_loader.h"

#include <gtest/gtest.h>

static BuildingMetadata Example()
{
    BuildingMetadata building;
    building.PayoutBase = 100;
    building.PayoutInterval = 6;
    building.LevelMilestone = 10;
    building.UpgradeCostBase = 60;
    building.UpgradeCostCoefficient = 1.25f;
    building.UpgradeCostMultiplier = 0.8f;
    return building;
}

TEST(CityEconomy, PaysMoreWithEachLevelAndDoublesAtMilestones)
{
    BuildingMetadata building = Example();
    // Each level adds a term 5.175% larger than the last: level 2 pays 100 + 105.175 = 205.175. At
    // level 10 the sum of 1268.11 is doubled to 2536.22. Level 0 pays as level 1 does.
    for (auto [level, payout] :
         {std::pair(0, 100.0), {1, 100.0}, {2, 205.175}, {9, 1110.64}, {10, 2536.22}, {11, 2867.47}})
        EXPECT_NEAR(CityEconomy::Payout(building, level), payout, 0.01) << level;
    EXPECT_NEAR(CityEconomy::PayoutPerMinute(building, 1), 1000, 0.01);

    building.LevelMilestone = 1; // every level from the second on
    // Levels 2 and 3 both double, hence the 4; level 1 doesn't count as a milestone.
    EXPECT_NEAR(CityEconomy::Payout(building, 3), 4 * 100 * (1 + 1.05175 + 1.05175 * 1.05175), 0.01);
    // Zero stands for "none" here: no doubling without a milestone, and no income without an
    // interval, instead of a division by zero.
    building.LevelMilestone = 0;
    EXPECT_NEAR(CityEconomy::Payout(building, 10), 1268.11, 0.01);
    building.PayoutInterval = 0;
    EXPECT_EQ(CityEconomy::PayoutPerMinute(building, 10), 0);
}

TEST(CityEconomy, ALevelCostsSoMuchMoreThanTheLast)
{
    BuildingMetadata building = Example();
    // The figures fit base × multiplier × coefficient to the power of the level: 60 × 0.8 × 1.25 =
    // 60, then 75.
    for (auto [level, cost] : {std::pair(1, 60.0), {2, 75.0}, {3, 93.75}})
        EXPECT_NEAR(CityEconomy::UpgradeCost(building, level), cost, 0.01) << level;
    const auto has140 = [](double cost) { return cost <= 140; };
    // Two levels cost 60 + 75 = 135, a third would make it 228.75. For a half, three cost 114.38
    // and a fourth would make it 172.97.
    CityEconomy::Upgrade upgrade = CityEconomy::Affordable(building, 1, 10, has140);
    EXPECT_EQ(upgrade.Levels, 2);
    EXPECT_NEAR(upgrade.Cost, 135, 0.01);
    EXPECT_EQ(CityEconomy::Affordable(building, 1, 10, has140, 0.5).Levels, 3) << "60, 75 and 93.75, for a half";
    EXPECT_EQ(CityEconomy::Affordable(building, 1, 2, has140, 0.5).Levels, 2) << "no more than wanted";
    EXPECT_EQ(CityEconomy::NextMilestone(building, 10), 20);
}

TEST(CityTables, TheShippedOnesAreWhole)
{
    Log::Capture log;
    CSVLoader::ResetLoadedCSVs();
    std::vector<CitySettings> cities = CityTables::Load();
    ASSERT_GE(cities.size(), 4u);
    EXPECT_EQ(log.Errors(), "");
    EXPECT_EQ(cities[0].Buildings.size(), 9u);
    EXPECT_FALSE(cities[0].HasBossData());
    const CapoCardReward& newcomer = cities[1].Reward.newBriefcases.at(0)->OverrideContent->capoCards.at(0);
    EXPECT_EQ(newcomer.capoId, "CapoData_020");
    EXPECT_EQ(newcomer.quantity, 20);
    EXPECT_EQ(cities[2].TimeOfDayAddress(), "City_Night_World");
    EXPECT_TRUE(cities[0].Buildings[3].HasShootout());
    EXPECT_FALSE(cities[0].Buildings[0].HasShootout());
}

// Players would wake up in another city.
TEST(CityTables, ABadDownloadedListIsNotTaken)
{
    Log::Capture log;
    const size_t count = CityTables::Load().size();
    std::string text = *Content::ReadText("tables/City_List.csv");
    // The number may be written either way; five characters spoil both, as "#REF!" or "#REF!0000".
    text.replace(text.find("7e+08") == text.npos ? text.find("700000000") : text.find("7e+08"), 5, "#REF!");
    CSVLoader::AssignRemoteCSVs("City_List", text);
    std::vector<CitySettings> cities = CityTables::Load();
    ASSERT_EQ(cities.size(), count);
    EXPECT_EQ(cities[1].StartingCash, 7e8);
    // Rows count from 0, so this is the row of cities[1].
    EXPECT_TRUE(log.Has(Severity::Error, "CSV: City_List is missing startingcash at row: 1"));
    CSVLoader::ResetLoadedCSVs();
}
