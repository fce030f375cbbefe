/*
 * Checks the rules that CapoSettings works out from its own fields: arrival chances, healing times
 * and prices, and the errors that Verify reports. The settings are built in the test, not taken
 * from the game.
 */
#include "tests/family/capo_test.h"

TEST(CapoSettingsTest, RulesReadTheirFields)
{
    Log::Capture log;
    CapoSettings settings;
    EXPECT_FLOAT_EQ(settings.GetCapoArrivalChance(3), 0.2f);
    // Three quarters of his health are missing at 15 seconds a level: 0.75 × 4 × 15 = 45.
    EXPECT_EQ(settings.GetHealthRegenTime(0.25f, 4), 45);
    EXPECT_EQ(settings.GetHealthRegenTime(1, 4), 0);
    EXPECT_EQ(settings.GetPowerLevelIncreaseForRoomCount(1), 0);
    // Counts beyond the end of the list get its last entry.
    settings.powerLevelIncreaseByRoom = {1, 2, 3};
    EXPECT_EQ(settings.GetPowerLevelIncreaseForRoomCount(0), 1);
    EXPECT_EQ(settings.GetPowerLevelIncreaseForRoomCount(9), 3);
    EXPECT_THROW(settings.GetStatSettings(Capo::Stats::Hustler), GameException);
    EXPECT_EQ(settings.GetStatIcon(Capo::Stats::None), "");

    // Rare is there twice and Legendary not at all.
    settings.capoRarities = {
        {.rarity = Rarity::Common}, {.rarity = Rarity::Rare}, {.rarity = Rarity::Rare}, {.rarity = Rarity::Epic}};
    settings.Verify();
    EXPECT_TRUE(log.Has(Severity::Error, "Multiple rarity specific settings for Rare capos found in Capo Settings!"));
    EXPECT_TRUE(log.Has(Severity::Error, "No rarity specific settings for Legendary capos found in Capo Settings!"));
    EXPECT_EQ(log.Count(Severity::Error), 3);
}

TEST_F(CapoTest, HealingCostsMoreTheLongerItWouldTake)
{
    CapoSettings settings;
    settings.minHealCostTimeMins = 10;
    settings.maxHealCostTimeMins = 60;
    settings.minHealCostAmount = 5;
    settings.maxHealCostAmount = 50;
    Capo capo;
    // 35 minutes lie halfway between 10 and 60, so the price is halfway between 5 and 50. Outside
    // that span the nearer limit holds.
    for (auto [minutes, price] : {std::pair(35.0, 27.5), {90, 50}, {5, 5}, {0, 5}})
    {
        capo.regenEndTime = Service::Get<TimeService>().TimeUTC().ticks + TimeSpan::FromMinutes(minutes).ticks;
        EXPECT_NEAR(settings.GetCapoHealCost(capo), price, 0.01);
    }
}
