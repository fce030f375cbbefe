#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "engine/ui/button.h"
#include "engine/ui/input.h"
#include "game/capos/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/program/game_test.h"

// A player in the second city, with three people who watch over 45 minutes of an income of 100 a minute.
class TimeAwayTest : public GameTest
{
protected:
    TimeAwayTest()
    {
        EnterCity();
        Save().WhatsNewSeenVersions = {std::string(CurrentBundleVersion::Version)};
        Panels().Hide(UIPanelIds::WhatsNew);
        Save().CityData.CityIndex = 1;
        auto& capos = Service::Get<CapoService>();
        while (CapoService::NumHiredCapos() < 3)
            capos.HireCapo(capos.MakeCapo(Rarity::Common));
        Run(1);
    }
    ~TimeAwayTest() override { CityIncome::CurrencyPerMinute = 0; }

    void EnterCity()
    {
        Run(0.1);
        EventManager::Listen<ReturnedFromOfflineEvent>(
            [this](const AnyValue&, const ReturnedFromOfflineEvent& event)
            { businessesWorked.push_back(TimeSpan{event.TimeOffline_Ticks}.TotalMinutes()); });
        EventManager::Listen<OnNewDayEvent>([this] { ++newDays; });
        CityIncome::CurrencyPerMinute = 100;
        RunUntil([&] { return IsInCity(); });
        Run(1);
    }

    void PassTime(double minutes) { Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::FromMinutes(minutes).ticks); }
    void LookAway(double minutes)
    {
        AppFocus::Set(false);
        PassTime(minutes);
        AppFocus::Set(true);
        Run(1);
    }
    void QuitFor(double minutes)
    {
        program.reset();
        const std::int64_t later = Time::DeviceUtc() + TimeSpan::FromMinutes(minutes).ticks;
        Start();
        Time::SetDeviceUtc(later);
        EnterCity();
    }

    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static bool LedgerIsOpen() { return Panels().PanelIsActive(UIPanelIds::OfflineEarnings); }
    static void Press(std::string_view path)
    {
        Panels().GetPanel(UIPanelIds::OfflineEarnings).GetObject().FindChild(path)->Need<Button>().Click();
    }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static double Cash() { return CurrencyService::SoftCurrency(); }

    std::vector<double> businessesWorked; // minutes of each absence that they heard of
    int newDays = 0;
};

TEST_F(TimeAwayTest, WhoComesBackToTheWindowIsPaidOnce)
{
    const double before = Cash();
    LookAway(14.9);
    EXPECT_FALSE(LedgerIsOpen());
    LookAway(20);
    ASSERT_TRUE(LedgerIsOpen());
    EXPECT_EQ(Cash(), before);
    Input::BackRequested()();
    Run(2);
    EXPECT_FALSE(LedgerIsOpen());
    EXPECT_NEAR(Cash() - before, 2000, 5);

    LookAway(0);
    EXPECT_FALSE(LedgerIsOpen());
    LookAway(600);
    Press("Window/Collect");
    EXPECT_NEAR(Cash() - before, 2000 + 4500, 5);
    ASSERT_EQ(businessesWorked.size(), 4u);
    EXPECT_NEAR(businessesWorked[1], 20, 0.1);
    EXPECT_NEAR(businessesWorked[3], 600, 0.1);
}

TEST_F(TimeAwayTest, WhoComesBackToTheGameIsPaidOnceHoweverOftenItSaves)
{
    const double before = Cash();
    QuitFor(120);
    ASSERT_TRUE(LedgerIsOpen());
    SaveGameService::SaveGame();
    Run(1);
    auto& clock = Service::Get<TimeService>();
    for (int sceneLoaded = 0; sceneLoaded < 2; ++sceneLoaded)
        clock.QueryOfflineTime_StackedIncome(true).Forget();
    Run(1);
    ASSERT_FALSE(businessesWorked.empty());
    EXPECT_NEAR(businessesWorked.front(), 120, 0.1);
    for (size_t i = 1; i < businessesWorked.size(); ++i)
        EXPECT_LT(businessesWorked[i], 0.1);

    QuitFor(1); // with the ledger open
    EXPECT_FALSE(LedgerIsOpen());
    EXPECT_NEAR(Cash() - before, 4500, 5);
}

TEST_F(TimeAwayTest, GoldAndBoostsPayWhatTheyShow)
{
    auto& money = Service::Get<CurrencyService>();
    const double before = Cash();
    money.SetCurrency(CurrencyTypes::Hard, 40);
    Service::Get<BoostService>().AddBoost(BoostType::IAP_OfflineEarningsCap, 2, 60 * 24, BoostService::noLimit);
    LookAway(120);
    Press("Window/More/Premium");
    EXPECT_EQ(money.HardCurrency(), 10);
    EXPECT_FALSE(Panels().GetPanel(UIPanelIds::OfflineEarnings).GetObject().FindChild("Window/More")->IsActive());
    LookAway(30); // another page follows at once; this one is paid
    EXPECT_NEAR(Cash() - before, 120 * 100 * 4, 40);
    EventManager::Fire(BootBackToLoginEvent{}, &money);
    RunUntil([&] { return !IsInCity(); });
    RunUntil([&] { return IsInCity(); });
    EXPECT_NEAR(Cash() - before, 120 * 100 * 4 + 3000, 45);
}

TEST_F(TimeAwayTest, NobodyIsPaidForNothing)
{
    const double before = Cash();
    const auto expectNoLedger = [&](const char* reason)
    {
        LookAway(60);
        EXPECT_FALSE(LedgerIsOpen()) << reason;
        EXPECT_EQ(Cash(), before);
    };
    CityIncome::CurrencyPerMinute = 0;
    expectNoLedger("the city earns nothing");
    CityIncome::CurrencyPerMinute = 100;
    LookAway(-60);
    EXPECT_TRUE(businessesWorked.size() == 1);
    Save().CityData.CityIndex = 0;
    expectNoLedger("the first city");
    Save().CityData.CityIndex = 1;
    Save().hiredCapos.clear();
    expectNoLedger("nobody works there");
}

TEST_F(TimeAwayTest, ANewDayIsNoticedHoweverItCame)
{
    Save().CityData.CityIndex = 2;
    const auto untilMidnight = [] { return Service::Get<TimeService>().TimeUntilMidnight().TotalMinutes(); };
    QuitFor(untilMidnight() + 5);
    EXPECT_EQ(newDays, 1);
    QuitFor(5);
    EXPECT_EQ(newDays, 1);
    LookAway(untilMidnight() + 5);
    EXPECT_EQ(newDays, 2);
}
