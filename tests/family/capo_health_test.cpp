/*
 * Follows a capo's health from wound to recovery: healing by the clock, healing for hard currency,
 * and release from hospital. The tests set health, end times and jobs directly on hired capos, let
 * Run pass game time where it matters, and read back what the capo and the service report. Prices
 * depend on the wait that is left, so some tests move regenEndTime by hand.
 */
#include "game/state/currency_service.h"
#include "tests/family/capo_test.h"

TEST_F(CapoTest, HealthRisesEvenlyUntilHeIsWell)
{
    auto capo = Hire("CapoData_001", 10); // 841 health, 150 seconds
    auto after = [&](double health, double seconds)
    {
        capo->SetHealth(health);
        Run(seconds);
        return capo->GetCurrentHealth();
    };
    // Half of the 150 seconds gives back half of 841. He gains about 5.6 points a second, so a
    // tolerance of 10 forgives not quite two seconds.
    EXPECT_NEAR(after(0, 75), 841 / 2.0, 10);
    EXPECT_EQ(after(0, 151), 841);
    EXPECT_EQ(after(841, 0), 841);
    EXPECT_EQ(after(5000, 0), 841);
    EXPECT_EQ(capo->GetTicksUntilHealed(), 0);

    capo->SetHealth(841 * 0.914); // 12.9 seconds, of which whole ones count
    EXPECT_EQ(capo->regenEndTime - capo->lastHealthSetTime, 12 * TimeSpan::ticksPerSecond);

    capo->SetDebugHealth(7);
    EXPECT_EQ(capo->GetCurrentHealth(), 7);
    capo->SetHealth(841);
    EXPECT_EQ(capo->GetCurrentHealth(), 841);
}

TEST_F(CapoTest, WhoeverShowsHisHealthHearsOfEachChangeOnce)
{
    auto capo = Hire("CapoData_001");
    // Time passes before the listener is added, so that nothing from the hiring itself is counted.
    Run(0.1);
    std::vector<float> heard;
    capo->OnHealthUpdated.Add([&](float health) { heard.push_back(health); });
    Run(1);
    EXPECT_TRUE(heard.empty());
    capo->SetHealth(capo->MaxHP());
    Run(1);
    // Listeners get the share of full health, here 1, and not the points.
    EXPECT_EQ(heard, std::vector{1.f});
}

TEST_F(CapoTest, ATeamIsHealedForOnePrice)
{
    auto& money = Service::Get<CurrencyService>();
    const std::vector team = {Hire("CapoData_001"), Hire("CapoData_002"), Hire("CapoData_003")};
    EXPECT_EQ(Capos().GetHealCost(team), 0);
    auto wound = [&](double share)
    {
        for (size_t hurt : {0, 1})
        {
            team[hurt]->SetHealth(share * team[hurt]->MaxHP());
            // An hour more to wait gives the wound a price; the third capo stays unhurt.
            team[hurt]->regenEndTime += TimeSpan::ticksPerHour;
        }
    };
    money.SetCurrency(CurrencyTypes::Hard, 0);
    wound(0.6);
    EXPECT_FALSE(Capos().Heal(team, "test"));
    wound(0.4);
    EXPECT_TRUE(Capos().Heal(team, "test")) << "the first bad wounds cost nothing";
    wound(0.4);
    const double cost = Capos().GetHealCost(team);
    // Two equal waits cost twice one, and the healthy third adds nothing.
    EXPECT_EQ(cost, 2 * Capos().GetHealCost({team[0]}));
    money.SetCurrency(CurrencyTypes::Hard, cost - 1);
    EXPECT_FALSE(Capos().Heal(team, "test"));
    EXPECT_LT(team[0]->GetCurrentHealthNormalised(), 1);
    // There is money for two healings, so the second call fails because nobody is hurt, and
    // exactly one price remains.
    money.SetCurrency(CurrencyTypes::Hard, 2 * cost);
    for (bool isFirst : {true, false})
        EXPECT_EQ(Capos().Heal(team, "test"), isFirst);
    EXPECT_EQ(CurrencyService::HardCurrency(), cost);
    for (const auto& capo : team)
        EXPECT_EQ(capo->GetCurrentHealthNormalised(), 1);
}

TEST_F(CapoTest, WhoHasNoHealthToLoseIsHealthy)
{
    // With a maximum of 0 the share would be 0 ÷ 0, which has to read as 1.
    SetTable("CapoData_001", "level,hp\n1,0\n");
    auto capo = Hire("CapoData_001");
    EXPECT_EQ(capo->GetCurrentHealthNormalised(), 1);
    EXPECT_EQ(capo->GetTicksUntilHealed(), 0);
}

TEST_F(CapoTest, TheHospitalLetsPeopleGoWhenTheirTimeIsUp)
{
    const std::int64_t now = Service::Get<TimeService>().TimeUTC().ticks;
    auto patient = [&](const char* id, double seconds)
    {
        auto capo = Hire(id);
        capo->SetHealth(1);
        capo->Job = Capo::JobType::Hospitalised;
        capo->HospitalisedEndTime = now + std::int64_t(seconds * TimeSpan::ticksPerSecond);
        return capo;
    };
    auto free = patient("CapoData_001", 1);
    // Fired while he is the sole patient, so the two who follow are not touched by it.
    EventManager::Fire("SetFreeHospitalCapos"); // the tutorial heals him
    auto soon = patient("CapoData_002", 1);
    auto later = patient("CapoData_003", 60);
    std::vector<std::shared_ptr<Capo>> released;
    Capos().onCapoReleased_Hospital.Add([&](const std::shared_ptr<Capo>& capo) { released.push_back(capo); });
    // Two seconds outlast the first two stays but not the one of 60. The freed man's time is up as
    // well, yet he is not released with the other.
    Run(2);
    EXPECT_EQ(released, std::vector{soon});
    EXPECT_EQ(soon->Job, Capo::JobType::None);
    EXPECT_EQ(soon->GetCurrentHealth(), soon->MaxHP());
    EXPECT_EQ(free->Job, Capo::JobType::Hospitalised);
    EXPECT_THROW(Capos().ReleaseCapoFromHospital(-5), InvalidOperationError);
}
