// Whoever presses the purple buttons until they say no gets what each of them has promised.
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/ads/btn_watch_ad.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/family/rewards/reward_service.h"
#include "game/hud/panels/pnl_watch_ad_boost.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"

// A player in the fifth city, with a business and a new mansion.
class PresentsTest : public GameTest
{
protected:
    PresentsTest()
    {
        RunUntil([&] { return IsInCity(); });
        City().SetCity(4);
        RunUntil([&] { return !IsInCity(); });
        RunUntil([&] { return IsInCity(); });
        const int business = City().CurrentCitySettings().Buildings.front().Guid;
        City().cityData().BuildingData[business] = BuildingData(business, 30, BuildingStates::Owned);
        for (MansionRoomType room : {MansionRoomType::Garden, MansionRoomType::Library, MansionRoomType::Armory})
            Save().mansionRooms[room].level = 1;
        Save().SetPopupLastShownTime(ToText(UIPanelIds::Offer_NoAds), Service::Get<TimeService>().TimeUTC());
        Run(2);
    }

    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static double Balance(CurrencyTypes type) { return Service::Get<CurrencyService>().GetCurrency(type); }
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Panels().GetPanel(panel).GetObject().FindChild(path);
    }

    // False when the button doesn't let him.
    bool Watch(SceneObject& button)
    {
        Run(1.5); // until the next film is there
        if (!Finger::CanReach(button))
            return false;
        button.Need<Button>().Click();
        Run(9.5);
        return true;
    }
};

TEST_F(PresentsTest, FreeMoneyIsWhatHeWouldEarnInAWhile)
{
    struct Case
    {
        PanelID panel;
        CurrencyTypes money;
        int timesADay;
        double amount;
    };
    const double roses = RewardService::GetShootoutRewards_Roses_DC();
    for (const Case& c : {Case{UIPanelIds::WatchAd_FreeCash, CurrencyTypes::Soft, 3, City().CurrencyPerMinute() * 60},
                          {UIPanelIds::FreeRoses, CurrencyTypes::Capo, 2, roses * 20},
                          {UIPanelIds::FreeCoffee, CurrencyTypes::Perk, 2, 3},
                          {UIPanelIds::FreeTools, CurrencyTypes::Weapon, 2, 1}})
    {
        SCOPED_TRACE(ToText(c.panel));
        const double before = Balance(c.money);
        std::string answers;
        for (int times = 0; times <= c.timesADay; ++times)
        {
            Panels().Show(c.panel).GetObject().Need<WatchAdPanel>().SetInteractionCallback(
                [&](bool hasWatched) { answers += hasWatched ? "yes " : "no "; });
            EXPECT_EQ(Watch(Part(c.panel, "Window/Content/Watch")), times < c.timesADay);
            EXPECT_DOUBLE_EQ(Balance(c.money) - before, c.amount * std::min(times + 1, c.timesADay));
            EXPECT_EQ(Panels().PanelIsActive(c.panel), times == c.timesADay);
        }
        Panels().GoBackFromAll();
        Run(1);
        EXPECT_EQ(answers, c.timesADay == 3 ? "yes no yes no yes no no no " : "yes no yes no no no ");
    }
}

TEST_F(PresentsTest, TheIncomeBoostFillsUpWithCommercialsOrGold)
{
    const PanelID panel = UIPanelIds::WatchAd_BoostCityIncome;
    const auto& clock = dynamic_cast<PNL_WatchAd_IncomeBoost&>(Panels().Show(panel));
    const auto hours = [&] { return double(clock.GetWaitSeconds()) / 3600; };
    SceneObject& watch = Part(panel, "Window/Content/Watch");
    SceneObject& fill = Part(panel, "Window/Content/Fill");
    for (int times = 1; times <= 4; ++times)
    {
        EXPECT_TRUE(Watch(watch));
        EXPECT_NEAR(hours(), times, 0.02);
        EXPECT_EQ(City().GetPayoutStacks(), times <= 2 ? 2 : 4);
    }
    EXPECT_FALSE(Watch(watch));

    EXPECT_EQ(clock.GetGoldCostToMaxTimer(), 26) << "a little more than half of it is missing";
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 30);
    Run(0.1);
    ASSERT_TRUE(Finger::CanReach(fill));
    fill.Need<Button>().Click();
    fill.Need<Button>().Click();
    EXPECT_EQ(Balance(CurrencyTypes::Hard), 4);
    EXPECT_NEAR(hours(), 8, 0.01);
    Run(0.1);
    EXPECT_FALSE(Finger::CanReach(fill));

    Save().RewardedVideoDailyWatchCounts.clear();
    Run(0.1);
    EXPECT_TRUE(watch.FindChild("Locked")->IsActive()) << "it says that the clock is full";
    EXPECT_FALSE(Watch(watch));
}
