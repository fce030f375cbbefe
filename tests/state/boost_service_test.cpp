/*
 * Checks how boosts add up, run out, multiply income and come back from a save, on a clock that
 * the tests move by hand. The fixture brings the services up anew for a test, which then adds
 * boosts or writes them straight into the save data, skips time, and asks the service or the two
 * event counters what came of it. Where an end event is expected, the loop has to run after the
 * skip.
 */
#include "game/records/game_events.h"
#include "game/state/boost_service.h"
#include "tests/state/clock_test.h"

class BoostServiceTest : public ClockTest
{
protected:
    BoostServiceTest()
    {
        // The server's answer, the template and the class must be in place before Start, which
        // hands both lists to the provider and runs the loop.
        Say(R"({"now":"2030-02-28T12:00:00Z"})");
        settings->ServiceTemplates.push_back(Template<BoostService>());
        services.push_back(&ClassOf<BoostService>());
        clock = &Start();
        boosts = &Service::Get<BoostService>();
        started = std::make_unique<Heard<BoostService::BoostActivatedEvent>>();
        ended = std::make_unique<Heard<BoostService::BoostDeactivatedEvent>>();
    }

    double MinutesLeft(BoostType type) { return boosts->TimeLeft(type).TotalMinutes(); }
    void LogIn() { EventManager::Fire(UserLoggedInEvent{}, boosts); }

    static auto& Saved() { return SaveGameService::SaveData().boosts; }

    TimeService* clock;
    BoostService* boosts;
    // Held by pointer so that counting begins after Start. As plain members they would be built
    // before the constructor's body and would hear whatever is fired while the services come up.
    std::unique_ptr<Heard<BoostService::BoostActivatedEvent>> started;
    std::unique_ptr<Heard<BoostService::BoostDeactivatedEvent>> ended;
};

TEST_F(BoostServiceTest, TimeAddsUpToALimitAndRunsOut)
{
    boosts->AddBoost(BoostType::CityIncome, 2, 60, 480);
    clock->SkipTime(TimeSpan::FromMinutes(10), false);
    boosts->AddBoost(BoostType::CityIncome, 3, 60, 480);
    // 60 minutes less the 10 skipped, plus 60 new ones. The second boost joins the running one,
    // yet is announced as a start of its own with its amount of 3.
    EXPECT_NEAR(MinutesLeft(BoostType::CityIncome), 110, 0.01);
    EXPECT_EQ(started->count, 2);
    EXPECT_EQ(started->last.Boost->minAmount, 3);
    // 110 + 600 would be 710, so the limit of 480 cuts it.
    boosts->AddBoost(BoostType::CityIncome, 2, 600, 480);
    EXPECT_NEAR(MinutesLeft(BoostType::CityIncome), 480, 0.01);
    boosts->AddBoost(BoostType::IAP_BuildingIncome, 2, BoostService::noLimit, BoostService::noLimit);
    EXPECT_TRUE(boosts->IsBoostActive(BoostType::IAP_BuildingIncome));

    // Exactly what CityIncome had left. The boost without a limit goes on, so one end is counted.
    clock->SkipTime(TimeSpan::FromMinutes(480), false);
    loop.Run(0.1);
    EXPECT_EQ(ended->count, 1);
    EXPECT_EQ(ended->last.Boost->type, "CityIncome");
    EXPECT_FALSE(boosts->IsBoostActive(BoostType::CityIncome));
    EXPECT_EQ(MinutesLeft(BoostType::CityIncome), 0);
    boosts->AddBoost(BoostType::CityIncome, 2, 5, 480);
    EXPECT_NEAR(MinutesLeft(BoostType::CityIncome), 5, 0.01);
}

TEST_F(BoostServiceTest, MoreTimeMakesATieredBoostStronger)
{
    MultiTierBoostSettings offer;
    // A tier reads: minutes added per purchase, minutes it can hold, amount. Tiers fill one after
    // the other, so 400 minutes lie in the first (x2), 500 in the second (x4), and the full 480 +
    // 480 + 60 = 1020 in the third (x8).
    offer.boostTiers = {{60, 480, 2}, {30, 480, 4}, {10, 60, 8}};
    const auto amountWith = [&](int minutes)
    {
        // Without this the minutes would be added to those of the call before.
        Saved().clear();
        return boosts->AddBoost(offer, minutes)->Amount(clock->TimeUTC());
    };
    EXPECT_EQ(amountWith(400), 2);
    // The tier reached decides what a purchase adds: 60 minutes at 400, but 30 at 500.
    boosts->AddBoost(offer);
    EXPECT_NEAR(MinutesLeft(offer.type), 460, 0.01);
    EXPECT_EQ(amountWith(500), 4);
    boosts->AddBoost(offer);
    EXPECT_NEAR(MinutesLeft(offer.type), 530, 0.01);
    EXPECT_EQ(amountWith(offer.MaxMinutes()), 8);
    const int before = started->count;
    boosts->AddBoost(offer); // full to the minute
    EXPECT_NEAR(MinutesLeft(offer.type), 1020, 0.01);
    EXPECT_EQ(started->count, before);
}

// Also those that were over long before anybody asks.
TEST_F(BoostServiceTest, IncomeIsMultipliedForAsLongAsABoostRan)
{
    MultiTierBoostSettings offer;
    offer.boostTiers = {{60, 120, 2}, {60, 360, 4}};
    const DateTime start = clock->TimeUTC();
    boosts->AddBoost(offer, 180);                               // x4 for an hour, then x2 for two
    boosts->AddBoost(BoostType::IAP_BuildingIncome, 3, 30, 30); // x3 for half an hour
    clock->SkipTime(TimeSpan::FromHours(10), false);
    loop.Run(0.1);
    const auto average = [&](double fromHour, double toHour)
    { return boosts->IncomeMultiplier(start + TimeSpan::FromHours(fromHour), start + TimeSpan::FromHours(toHour)); };
    // Boosts of different types multiply: 4 * 3 while both run.
    EXPECT_NEAR(average(0, 0.5), 12, 0.001);
    EXPECT_NEAR(average(0.5, 1), 4, 0.001);
    EXPECT_NEAR(average(1, 3), 2, 0.001);
    // Amount times hours: 12 * 0.5, 4 * 0.5, 2 * 2, and 1 for the 7 hours without a boost, which
    // makes 19 / 10 = 1.9.
    EXPECT_NEAR(average(0, 10), (6 + 2 + 4 + 7) / 10.0, 0.001);
    EXPECT_NEAR(average(-1, 0), 1, 0.001);
    // A span of no length has no average; the multiplier of that moment is given instead of a
    // division by zero.
    EXPECT_EQ(average(2, 2), 2);
    EXPECT_EQ(average(9, 9), 1);
}

TEST_F(BoostServiceTest, AFavourAndABoostCountTogetherWhereBothRan)
{
    const DateTime start = clock->TimeUTC();
    const auto hour = [&](double hours) { return start + TimeSpan::FromHours(hours); };
    boosts->AddBoost(BoostType::CityIncome, 2, 60, 60);
    SaveGameService::SaveData().PoliticianBribeEndTime_Ticks = hour(2).ticks;
    clock->SkipTime(TimeSpan::FromHours(10), false);
    const struct
    {
        // Income is 3 until the bribe ends after two hours and 1 from then on; the boost doubles
        // the first hour. Over four hours that is (6 + 3 + 1 + 1) / 4 = 2.75. Multiplying the two
        // averages, 2 and 1.25, would give 2.5, so the overlap has to be worked out piece by
        // piece.
        double from, to, income;
    } spans[] = {{0, 1, 3 * 2}, {0, 4, (3 * 2 + 3 + 1 + 1) / 4.0}, {1, 3, (3 + 1) / 2.0}, {2, 4, 1}, {0.5, 0.5, 3 * 2},
                 {3, 3, 1}};
    for (const auto& [from, to, income] : spans)
        EXPECT_NEAR(boosts->AverageIncome(1, 3, hour(from), hour(to)), income, 0.001) << from << " to " << to;
}

TEST_F(BoostServiceTest, SavedBoostsGoOnAfterTheLogin)
{
    const std::int64_t now = clock->TimeUTC().ticks;
    const auto save = [](const char* type, std::int64_t start, double minutes)
    {
        Boost boost{.type = type, .minAmount = 2};
        boost.time = {start, TimeSpan::FromMinutes(minutes).ticks};
        Saved().push_back(std::make_shared<Boost>(boost));
    };
    save("IAP_BuildingIncome", now - TimeSpan::ticksPerHour, 90);
    // A start that lies in the future counts as now: the full 45 minutes are left, not a day more.
    save("CityIncome", now + TimeSpan::ticksPerDay, 45); // the clock has been put right
    save("HealthRegen", now - TimeSpan::ticksPerDay, 60);
    save("DoubleTrouble", now, 60);
    Saved().push_back(nullptr);
    LogIn();
    // The two running boosts are announced. The one that ran out a day ago gets no end event, and
    // the type DoubleTrouble gets no start.
    EXPECT_EQ(started->count, 2);
    EXPECT_EQ(ended->count, 0);
    EXPECT_NEAR(MinutesLeft(BoostType::IAP_BuildingIncome), 30, 0.01);
    EXPECT_NEAR(MinutesLeft(BoostType::CityIncome), 45, 0.01);
    EXPECT_FALSE(boosts->IsBoostActive(BoostType::HealthRegen));
    // Five entries went in, so the login takes one out.
    EXPECT_EQ(Saved().size(), 4u);
    LogIn();
    // A second login announces both running boosts again.
    EXPECT_EQ(started->count, 4);
}
