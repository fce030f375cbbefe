/*
 * Sends sums from 7 to 9.9e92 along the way that cash takes: from a business's till into the
 * purse, the saved total, the income event, a mission's progress and the counter on the HUD. Purse
 * and totals are set back to zero for each sum, so the stations can be compared with the sum
 * itself. At the end a boost has to double the payout, and the purse has to come back unchanged
 * from a save and a new start.
 */
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/missions/mission.h"
#include "game/records/game_events.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/ui/motion/ui_lerp_text.h"
#include "tests/program/game_test.h"

// From Magnolia Bay on, cash is more than a float can hold, and at the end of the game it comes near to 1e93.
class LargeSumsTest : public GameTest
{
protected:
    static double Cash() { return CurrencyService::SoftCurrency(); }
    static CityBuilding_Block& FirstBusiness() { return *CityOverviewService::CityScene()->PurchasableBuildings()[0]; }
    static const UI_LerpText& Counter()
    {
        const UIPanel& hud = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::HUD);
        return hud.GetObject().FindChild("Currencies/Soft/Amount")->Need<UI_LerpText>();
    }
};

TEST_F(LargeSumsTest, StayRightOnAllTheirWays)
{
    RunUntil([&] { return IsInCity(); });
    auto& city = Service::Get<CityOverviewService>();
    SaveGameService::SaveData().hudEnabled = true;
    city.SetCity(int(city.AllCitySettings().size()) - 1);
    RunUntil([&] { return IsInCity(); });
    city.PurchaseBuilding(FirstBusiness());
    BuildingData& till = *FirstBusiness().Record();
    double reported = 0;
    EventManager::Listen<SoftCurrencyEvent>([&](const SoftCurrencyEvent& event)
                                            { reported += event.SoftCurrencyAmount; });

    // The largest float is about 3.40282e38: 3.4e38 still fits into one, while 3.5e38 would turn
    // to infinity.
    for (const double sum : {7.0, 3.4e38, 3.5e38, 1.2e41, 9.9e92})
    {
        SCOPED_TRACE(sum);
        UserCoreData& save = SaveGameService::SaveData();
        CurrencyService& money = Service::Get<CurrencyService>();
        money.SetCurrency(CurrencyTypes::Soft, 0);
        save.CurrencyTotal[CurrencyTypes::Soft] = reported = 0;

        // A mission that asks for as much as comes in, in minutes of the city's income.
        const Mission mission{.ConditionType = MissionCondition::Collect_X_Currency_Y, .count = 120};
        Mission::Saved progress;
        // At sum / 120 a minute, 120 minutes make a goal of sum. The income has to stand before
        // Begin, which measures the goal by it.
        CityIncome::CurrencyPerMinute_NonZero = sum / 120;
        mission.Begin(progress);

        till.StoredPayout = sum;
        EXPECT_EQ(FirstBusiness().CollectIncome(), sum);
        EXPECT_EQ(Cash(), sum);
        EXPECT_EQ(save.CurrencyTotal[CurrencyTypes::Soft], sum);
        EXPECT_EQ(reported, sum);
        // This progress is a local record outside the mission service, so the income collected
        // above hasn't touched it, and the two halves are counted in by hand.
        mission.Count(progress, Mission::Deed::CurrencyAdded, sum / 2);
        EXPECT_NEAR(mission.GetProgress(progress).Share(), 0.5, 1e-6);
        mission.Count(progress, Mission::Deed::CurrencyAdded, sum / 2);
        EXPECT_TRUE(mission.GetProgress(progress).IsMet());

        Run(4); // the coins land
        EXPECT_EQ(Counter().CurrentValue(), CurrencyService::SoftCurrency());
        // Half as much again, because at 9.9e92 adding 1 would leave a double unchanged.
        EXPECT_FALSE(money.CanAfford(CurrencyTypes::Soft, Cash() * 1.5));
        const double before = Cash();
        EXPECT_TRUE(money.RemoveCurrency(CurrencyTypes::Soft, sum / 4));
        EXPECT_DOUBLE_EQ(Cash(), before - sum / 4);
    }

    const double plain = FirstBusiness().PayoutPerInterval();
    Service::Get<BoostService>().AddBoost(BoostType::CityIncome, 2, 10, 10);
    EXPECT_DOUBLE_EQ(FirstBusiness().PayoutPerInterval(), 2 * plain);
    EXPECT_GT(plain, 1e26);

    const double saved = Cash();
    SaveGameService::SaveGame();
    Run(0.1);
    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_EQ(Cash(), saved);
    EXPECT_EQ(UvUtils::AbbreviatedString(1.2e41), "120AI");
    EXPECT_EQ(log.Errors(), "");
}
