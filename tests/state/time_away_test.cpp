/*
 * Plays absences through the running game and checks what the ledger of offline earnings pays for
 * them. The fixture puts a player with an owned business into a city, and its helpers send him
 * away: LookAway takes the focus from the window, QuitFor ends the program and starts it again,
 * and PassTime moves just the clock. An absence of 16 minutes is owed and one of 14.9 is not, with
 * a limit of 15 minutes for each hired person. The debt is paid through the ledger or, in some
 * cases, at the next login. MinutesPaid turns the cash gained back into minutes.
 */
#include "engine/core/value_types.h"
#include "engine/device/app_focus.h"
#include "engine/device/files.h"
#include "engine/device/http.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/ui/button.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "game/backend/server_service.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/hud/hud_navigation.h"
#include "game/hud/pnl_hud.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/server/web_servers.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/fsm_shootout.h"
#include "game/shootout/shootout_data.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/program/game_test.h"

#include <algorithm>
#include <fstream>
#include <sstream>

// A player in the second city, with three people who can watch over 45 minutes.
class TimeAwayTest : public GameTest
{
protected:
    TimeAwayTest()
    {
        EnterCity();
        auto& city = Service::Get<CityOverviewService>();
        city.SetCity(1);
        // SetCity only begins the journey. Waiting for IsInCity alone could succeed at once in the
        // old city, so the departure is awaited first.
        RunUntil([&] { return !IsInCity(); });
        RunUntil([&] { return IsInCity(); });
        const int business = city.CurrentCitySettings().Buildings.front().Guid;
        // Without a business there would be no income and so no ledger, as NobodyIsPaidForNothing
        // shows. The cash is noted last, so that nothing from the setup counts as pay.
        Save().CityData.CurrentCity().BuildingData[business] = BuildingData(business, 10, BuildingStates::Owned);
        Hire(3);
        Run(1);
        cashBefore = CurrencyService::SoftCurrency();
    }

    // Fills up to the given number instead of adding it, so a call with no more people than are
    // already hired does nothing.
    static void Hire(int people)
    {
        auto& capos = Service::Get<CapoService>();
        while (CapoService::NumHiredCapos() < people)
            capos.HireCapo(capos.MakeCapo(Rarity::Common));
    }
    // Each start of the program needs its own listener for new days. It is added before the wait,
    // so that a day announced on the way into the city is counted.
    void EnterCity()
    {
        Run(0.1);
        EventManager::Listen<OnNewDayEvent>([this] { ++newDays; });
        RunUntil([&] { return IsInCity(); });
        Run(2);
    }

    void PassTime(double minutes) { Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::FromMinutes(minutes).ticks); }
    void LookAway(double minutes)
    {
        AppFocus::Set(false);
        PassTime(minutes);
        AppFocus::Set(true);
        Run(1);
    }
    // The time of the return is worked out before Start and set after it, so the absence counts
    // from the moment of quitting, whatever the start does to the clock.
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
    void Press(std::string_view path)
    {
        TapControl(*Panels().GetPanel(UIPanelIds::OfflineEarnings).GetObject().FindChild(path));
    }
    static std::string Text(std::string_view path)
    {
        return Panels().GetPanel(UIPanelIds::OfflineEarnings).GetObject().FindChild(path)->Need<Label>().Text();
    }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    // This is the total since the setup, not since the last ledger, so a test with several
    // absences expects their sum. It divides by the present income and is right only while that
    // income stays the same and no cash is spent.
    double MinutesPaid() const
    {
        return (CurrencyService::SoftCurrency() - cashBefore) / CityIncome::CurrencyPerMinute;
    }

    int newDays = 0;
    double cashBefore = 0;
};

TEST_F(TimeAwayTest, WhoComesBackToTheWindowIsPaidOnce)
{
    double reported = 0;
    EventManager::Listen<SoftCurrencyEvent>(
        [&](const SoftCurrencyEvent& event)
        { reported += event.SoftCurrencySourceSpecific == "OfflineEarnings" ? event.SoftCurrencyAmount : 0; });
    // An absence that is too short isn't kept for later either: after the next one 20 minutes are
    // paid, not 34.9.
    LookAway(14.9);
    EXPECT_FALSE(LedgerIsOpen());
    LookAway(20);
    ASSERT_TRUE(LedgerIsOpen());
    EXPECT_EQ(MinutesPaid(), 0);
    Input::BackRequested()();
    Run(2);
    EXPECT_FALSE(LedgerIsOpen());
    EXPECT_NEAR(MinutesPaid(), 20, 0.1);

    LookAway(0);
    EXPECT_FALSE(LedgerIsOpen());
    LookAway(600);
    Press("Window/Collect");
    // Three people watch for 15 minutes each, so 45 of the 600 minutes are added to the first 20.
    EXPECT_NEAR(MinutesPaid(), 20 + 45, 0.1);
    EXPECT_NEAR(reported, CurrencyService::SoftCurrency() - cashBefore, 0.01);
}

TEST_F(TimeAwayTest, WhoComesBackToTheGameIsPaidOnceHoweverItEnds)
{
    QuitFor(120);
    ASSERT_TRUE(LedgerIsOpen());
    // The save now holds a ledger that is open but not collected. The next login has to pay it
    // without showing it again, and the one minute away is too short to open another.
    SaveGameService::SaveGame();
    Run(1);
    QuitFor(1); // with the ledger open
    EXPECT_FALSE(LedgerIsOpen());
    EXPECT_NEAR(MinutesPaid(), 45, 0.1);
    LookAway(30);
    EXPECT_TRUE(LedgerIsOpen());
    EventManager::Fire(BootBackToLoginEvent{}, &Panels());
    RunUntil([&] { return !IsInCity(); });
    RunUntil([&] { return IsInCity(); });
    EXPECT_NEAR(MinutesPaid(), 45 + 30, 0.1);
}

// Wherever he is, and however he went.
TEST_F(TimeAwayTest, WhoeverPlaysIsNotAway)
{
    EventManager::Fire(LoadMansionEvent{}, std::string("test"));
    RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
    // Twenty minutes of play would be long enough for a ledger. If they counted as absence,
    // quitting for one minute afterwards would open it.
    for (int minute = 0; minute < 20; ++minute)
        Step(60);
    QuitFor(1);
    EXPECT_FALSE(LedgerIsOpen());

    program.reset();
    const std::int64_t later = Time::DeviceUtc() + TimeSpan::FromMinutes(30).ticks;
    Start();
    Time::SetDeviceUtc(later);
    // This stops once the login is through, before the city is reached and the ledger offered. The
    // 30 minutes must stay owed and join the next one, which makes 31.
    RunUntil([&] { return ServerService::UserLoggedIn() && StatePath() != "Login.Login_LoggingIn"; });
    QuitFor(1); // he got no further than the office
    ASSERT_TRUE(LedgerIsOpen());
    Press("Window/Collect");
    EXPECT_NEAR(MinutesPaid(), 31, 0.5);
}

// From his arrival until he has collected. A minute later he is back.
TEST_F(TimeAwayTest, WheneverTheGameIsKilledHeIsPaidOnce)
{
    SaveGameService::SaveGame();
    Run(1);
    program.reset();
    const std::int64_t back = Time::DeviceUtc() + TimeSpan::FromMinutes(120).ticks;
    const std::string file = folder + "/SaveData/default.data";
    std::vector<std::pair<std::string, std::string>> saves; // what the file holds, and a copy of all
    // Called at the steps of file work, this keeps a copy of the save whenever the file differs
    // from the last one kept. Each copy stands for a moment at which the game may have been
    // killed. The hook refers to locals of this test, so it has to be removed before they go.
    auto keepNew = [&](Files::Step, const std::string&)
    {
        std::ostringstream text;
        text << std::ifstream(file).rdbuf();
        if (saves.empty() || saves.back().first != text.str())
            saves.emplace_back(text.str(), KeepSave());
        return 0;
    };
    Start();
    Time::SetDeviceUtc(back);
    Files::SetStepHook(keepNew);
    EnterCity();
    Run(1);
    Press("Window/Collect");
    Run(1);
    Files::SetStepHook(nullptr);
    EXPECT_GT(saves.size(), 2u);
    for (const auto& [_, copy] : saves)
    {
        // The program must be gone before its folder is replaced, and SaveData must not exist when
        // the copy is moved there. Whatever moment the copy comes from, the player must end with
        // 45 minutes, be it through the ledger, through the login or because he had already
        // collected.
        program.reset();
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        std::filesystem::rename(copy, folder + "/SaveData");
        Start();
        Time::SetDeviceUtc(back + TimeSpan::ticksPerMinute);
        EnterCity();
        if (LedgerIsOpen())
            Press("Window/Collect");
        EXPECT_NEAR(MinutesPaid(), 45, 0.1);
    }
}

// A story, an envelope and the calendar come first, or he opens a case.
TEST_F(TimeAwayTest, WhoeverLeavesBeforeTheLedgerIsPaidAtTheNextLogin)
{
    double paid = 0;
    for (bool signsInAnew : {false, true})
    {
        SCOPED_TRACE(signsInAnew);
        {
            // While this object lives the ledger can't open, and both absences stay owed. The
            // limit holds for each of them and not for their sum, so the next login pays 45 of the
            // 120 minutes and all of the 20.
            const DoNotDisturb story;
            QuitFor(120);
            LookAway(20);
            EXPECT_FALSE(LedgerIsOpen());
            EXPECT_NEAR(MinutesPaid(), paid, 0.1);
            if (signsInAnew)
            {
                EventManager::Fire(BootBackToLoginEvent{}, &Panels());
                RunUntil([&] { return !IsInCity(); });
                RunUntil([&] { return IsInCity(); });
            }
            else
                QuitFor(1);
        }
        Run(2);
        EXPECT_FALSE(LedgerIsOpen());
        // The macro evaluates its argument once, so the sum may be raised inside the check: 65
        // minutes after the first round and 130 after the second.
        EXPECT_NEAR(MinutesPaid(), paid += 45 + 20, 0.1);
    }
}

TEST_F(TimeAwayTest, WhatTheLedgerOwesStaysInItsCity)
{
    const DoNotDisturb journey;
    LookAway(120);
    Service::Get<CityOverviewService>().SetCity(2);
    RunUntil([&] { return !IsInCity(); });
    RunUntil([&] { return IsInCity(); });
    // A login is when absences without a ledger are settled. Had the debt travelled along, it
    // would be paid here, and the cash would exceed the new city's starting cash.
    QuitFor(1);
    EXPECT_EQ(CurrencyService::SoftCurrency(), Service::Get<CityOverviewService>().CurrentCitySettings().StartingCash);
}

// His computer falls asleep on the way. The new city owes him nothing for what the old one would have earned.
TEST_F(TimeAwayTest, WhoeverSleepsOnTheWayIsPaidByNoCity)
{
    auto& city = Service::Get<CityOverviewService>();
    city.SetCity(2);
    Run(0.3);
    ASSERT_TRUE(city.IsTravelling());
    // The clock jumps nine hours in the middle of the journey, with no change of focus. The
    // assertion before it makes sure that the player hasn't arrived yet.
    PassTime(540);
    RunUntil([&] { return IsInCity(); });
    Run(2);
    EXPECT_FALSE(LedgerIsOpen());
    EXPECT_EQ(CurrencyService::SoftCurrency(), city.CurrentCitySettings().StartingCash);
}

TEST_F(TimeAwayTest, GoldAndBoostsPayWhatTheyShow)
{
    auto& money = Service::Get<CurrencyService>();
    money.SetCurrency(CurrencyTypes::Hard, 40);
    // Whoever leaves with it has all of it.
    Service::Get<BoostService>().AddBoost(BoostType::IAP_OfflineEarningsCap, 2, 60, BoostService::noLimit);
    // The boost runs out halfway through the absence, and still its two hours are added to the 45
    // minutes of the three people. The limit of 165 minutes covers all 120.
    LookAway(120);
    Press("Window/More/Premium");
    // The premium pays fourfold, so it adds three times 120 minutes, the six hours that the price
    // is made of.
    EXPECT_EQ(money.HardCurrency(), 40 - 18) << "three for each of six hours";
    EXPECT_FALSE(Panels().GetPanel(UIPanelIds::OfflineEarnings).GetObject().FindChild("Window/More")->IsActive());
    LookAway(30); // the next page follows at once, and this one is paid
    EXPECT_TRUE(LedgerIsOpen());
    // The 120 minutes are paid four times, while the 30 on the new page still wait to be
    // collected.
    EXPECT_NEAR(MinutesPaid(), 120 * 4, 0.5);
}

TEST_F(TimeAwayTest, TheNoteBesideThePeopleNamesAllThatTheLedgerPays)
{
    Hire(22); // five and a half hours
    for (const bool hasMore : {false, true})
    {
        if (hasMore)
            Service::Get<BoostService>().AddBoost(BoostType::IAP_OfflineEarningsCap, 4, 7 * 24 * 60,
                                                  BoostService::noLimit);
        LookAway(1000);
        // 22 people at 15 minutes make 5 h 30 min, and the boost's amount of 4 is added in hours.
        EXPECT_EQ(Text("Window/Watched/Most"), hasMore ? "9 h 30 min" : "5 h 30 min");
        Run(2);
        SceneObject& note = *Panels().GetPanel(UIPanelIds::OfflineEarnings).GetObject().FindChild("Window/Tooltip");
        EXPECT_TRUE(note.IsActive());
        EXPECT_EQ(note.FindChild("LongerNights")->IsActive(), hasMore);
        Press("Window/Collect");
        Run(2);
    }
    EXPECT_EQ(Text("Window/Tooltip/LongerNights"), "Longer nights: 4 h more.");
}

TEST_F(TimeAwayTest, TheMultiplierCostsWhatItAdds)
{
    auto& money = Service::Get<CurrencyService>();
    // The price is 3 gold for each hour that the multiplier adds, rounded up. 16 minutes add 48,
    // and 2.4 becomes 3; 45 watched minutes add 2.25 hours, and 6.75 becomes 7; three hours add
    // nine for 27. Five hours would come to 45, but the price stops at 30. The numbers of people
    // must not fall from row to row, since Hire dismisses nobody.
    struct
    {
        int people;
        double minutes;
        int gold;
    } absences[] = {{3, 16, 3}, {3, 120, 7}, {12, 1000, 27}, {20, 1000, 30}};
    for (const auto& absence : absences)
    {
        SCOPED_TRACE(absence.gold);
        Hire(absence.people);
        money.SetCurrency(CurrencyTypes::Hard, 100);
        LookAway(absence.minutes);
        EXPECT_EQ(Text("Window/More/Premium/Row/Price/Amount"), ToText(absence.gold));
        Press("Window/More/Premium");
        EXPECT_EQ(money.HardCurrency(), 100 - absence.gold);
        Press("Window/Collect");
        Run(2);
    }
}

// In the tills and in the ledger: not for all the time away, and not for none of it.
TEST_F(TimeAwayTest, ABoostPaysForAsLongAsItRan)
{
    Hire(12); // three hours
    auto& city = Service::Get<CityOverviewService>();
    CityBuilding_Block& business = *CityOverviewService::CityScene()->PurchasableBuildings().front();
    city.AssignCapos(business, Save().hiredCapos);
    for (double boosted : {0.0, 60.0, 300.0})
    {
        SCOPED_TRACE(boosted);
        Save().boosts.clear();
        business.CollectIncome();
        Run(1.5);
        // The rates and the cash are read before the boost is added, so that both payments can be
        // measured in minutes of plain income.
        const double perMinute = CityIncome::CurrencyPerMinute;
        const double perInterval = business.PayoutPerInterval();
        const double cash = CurrencyService::SoftCurrency();
        if (boosted > 0)
            Service::Get<BoostService>().AddBoost(BoostType::CityIncome, 2, int(boosted), BoostService::noLimit);
        LookAway(240);
        // A doubled minute counts as two, so the tills hold 240, 300 and 480 minutes' worth in the
        // three rounds. The ledger's limit of 180 minutes makes that 180, 240 and 360.
        EXPECT_NEAR(business.Payout() / perInterval * business.PayoutInterval() / 60, 240 + std::min(boosted, 240.0),
                    2);
        Press("Window/Collect");
        EXPECT_NEAR((CurrencyService::SoftCurrency() - cash) / perMinute, 180 + std::min(boosted, 180.0), 2);
        Run(2);
    }
}

TEST_F(TimeAwayTest, WhoeverHasTooLittleGoldBuysSomeAndKeepsTheOffer)
{
    auto& money = Service::Get<CurrencyService>();
    money.SetCurrency(CurrencyTypes::Hard, 2);
    LookAway(20);
    LookAway(20); // before he has chosen
    Press("Window/More/Premium");
    Run(1);
    Panels().GetPanel(UIPanelIds::YesNo).GetObject().FindChild("Window/Content/Buttons/Yes")->Need<Button>().Click();
    Run(1);
    // He goes away once more while the store is open. The ledger gives way to the store and, once
    // that is closed, returns with all three absences: 20 + 20 + 16 = 56 minutes.
    LookAway(16);
    EXPECT_EQ(Panels().OpenPanels().at(1)->PanelId(), UIPanelIds::Store) << "below the HUD alone";
    Input::BackRequested()();
    Run(1);
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::Store));
    ASSERT_TRUE(LedgerIsOpen());
    EXPECT_EQ(Text("Window/Away/Time"), "56 min");
    EXPECT_EQ(MinutesPaid(), 0);
    money.SetCurrency(CurrencyTypes::Hard, 35);
    Press("Window/More/Premium");
    Press("Window/Collect");
    // 56 minutes are more than the 45 allowed for one absence, but each of the three is within its
    // own limit, so all of them are paid fourfold.
    EXPECT_NEAR(MinutesPaid(), 56 * 4, 0.5);
}

TEST_F(TimeAwayTest, TheLedgerComesToTheMansionToo)
{
    EventManager::Fire(LoadMansionEvent{}, std::string("test"));
    RunUntil([&] { return StatePath() == "Mansion.Mansion"; });
    LookAway(20);
    ASSERT_TRUE(LedgerIsOpen());
    Press("Window/Collect");
    EXPECT_NEAR(MinutesPaid(), 20, 0.1);
    Run(2);
    EXPECT_TRUE(Service::Get<Doorman>().PlayerIsFree()) << "it also comes when he returns from a fight";
}

TEST_F(TimeAwayTest, WhoeverChangesPlacesBeforeTheLedgerOpensFindsItThere)
{
    double paid = 0;
    for (const bool goesHome : {true, false})
    {
        SCOPED_TRACE(goesHome);
        {
            const DoNotDisturb story;
            LookAway(20);
            // Changing places is no login, so the debt isn't settled silently here. It goes along,
            // and the ledger opens in the new place once the story has ended.
            HUD_Navigation& tabs = Panels().GetPanel<PNL_HUD>().NavigationHud();
            goesHome ? tabs.UI_NavigateToMansion() : tabs.UI_NavigateToCity();
            EXPECT_FALSE(LedgerIsOpen());
            EXPECT_NEAR(MinutesPaid(), paid, 0.1);
            RunUntil([&] { return goesHome ? StatePath() == "Mansion.Mansion" : IsInCity(); });
        }
        Run(2);
        ASSERT_TRUE(LedgerIsOpen());
        Press("Window/Collect");
        EXPECT_NEAR(MinutesPaid(), paid += 20, 0.1);
        Run(1);
    }
}

TEST_F(TimeAwayTest, TheComputerMaySleepWithTheGameInFront)
{
    // The clock jumps between two frames while the window keeps its focus, and that alone has to
    // count as an absence.
    PassTime(20);
    Run(1);
    ASSERT_TRUE(LedgerIsOpen());
    Press("Window/Collect");
    EXPECT_NEAR(MinutesPaid(), 20, 0.1);
}

// The answer then tells the time from before he went.
TEST_F(TimeAwayTest, TheClockMayHaveAskedForTheTimeWhenHeWent)
{
    int polls = 0;
    Http::LocalAnswer server;
    // The inner answer is awaited first and held back afterwards, so it carries the time of the
    // asking. He leaves at the first poll, and what arrives after his return is 20 minutes old;
    // the ledger must open all the same.
    auto answerLate = [&](Http::Message message) -> Task<HttpResponse>
    {
        ++polls;
        Task<HttpResponse> answer = server(message);
        HttpResponse response = co_await answer;
        co_await Delay(0.2);
        co_return response;
    };
    // AnswerHere returns the answer it replaces. answerLate calls it through its reference to
    // server, and the end of the test puts it back, because the locals used here don't outlive the
    // test.
    server = Http::AnswerHere(TimeServer::address, answerLate);
    RunUntil([&] { return polls == 1; });
    LookAway(20);
    EXPECT_TRUE(LedgerIsOpen());
    Http::AnswerHere(TimeServer::address, server);
}

// As before, he can go on where he was, or elsewhere.
TEST_F(TimeAwayTest, WhoeverWasChoosingATeamFindsHisCityAlive)
{
    CityOverviewScene& scene = *CityOverviewService::CityScene();
    const auto rivals = std::ranges::find_if(scene.PurchasableBuildings(),
                                             [](const auto& block) { return block->Metadata().HasShootout(); });
    ASSERT_NE(rivals, scene.PurchasableBuildings().end());
    CityBuilding_Block& block = **rivals;
    for (auto next = scene.PurchasableBuildings().begin(); next != rivals; ++next)
        Service::Get<CityOverviewService>().PurchaseBuilding(**next);
    Run(1);
    ASSERT_TRUE(scene.SelectBuilding(block));
    Run(1);
    ASSERT_TRUE(Panels().PanelIsActive(UIPanelIds::CityOverview_PreShootout));
    // His return closes the choice of a team in favour of the ledger. The rest checks that the
    // city takes input again: a drag from 640 to 830 moves the camera, and the same building can
    // be selected once more.
    LookAway(20);
    ASSERT_TRUE(LedgerIsOpen());
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::CityOverview_PreShootout));
    Press("Window/Collect");
    Run(2);

    const glm::vec3 before = scene.CityCamera().GetObject().Position();
    Input::TouchDown(0, {640, 360});
    for (int i = 0; i < 20; ++i)
    {
        Input::TouchMove(0, {640 + 10 * i, 360});
        Run(0.02);
    }
    Input::TouchUp(0);
    Run(0.5);
    EXPECT_GT(glm::distance(scene.CityCamera().GetObject().Position(), before), 1) << "the city follows the finger";
    EXPECT_TRUE(scene.SelectBuilding(block)) << "its sign answers";
    Run(1);
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::CityOverview_PreShootout));
}

TEST_F(TimeAwayTest, NobodyIsPaidForNothing)
{
    // Neither a clock set back nor an hour without hired people leaves a debt, and nothing of the
    // two shows up in the ledger further down.
    LookAway(-60);
    EXPECT_FALSE(LedgerIsOpen());
    const auto people = std::exchange(Save().hiredCapos, {});
    LookAway(60);
    EXPECT_FALSE(LedgerIsOpen());
    Save().hiredCapos = people;
    TutorialState::IsScreenDark = true;
    LookAway(20);
    EXPECT_FALSE(LedgerIsOpen());
    // The flag is static and would stay set beyond this test. Clearing it also lets the ledger
    // open for the 20 minutes it held back.
    TutorialState::IsScreenDark = false;
    LookAway(365 * 24 * 60); // the lesson is over, and the ledger catches up: each absence has a limit of its own
    EXPECT_EQ(Text("Window/Away/Time"), "365 d");
    // Two absences are owed, 20 minutes and a year. They come to 20 + 45 minutes, out of a limit
    // of twice 45.
    EXPECT_EQ(Text("Window/Watched/Time"), "1 h 5 min");
    EXPECT_EQ(Text("Window/Watched/Most"), "1 h 30 min");
    Press("Window/Collect");
    EXPECT_NEAR(MinutesPaid(), 20 + 45, 0.1);

    Save().CityData.Data.clear(); // and with it all businesses
    Run(1.5);
    LookAway(60);
    EXPECT_FALSE(LedgerIsOpen());
}

TEST_F(TimeAwayTest, ANewDayIsNoticedHoweverItCame)
{
    Save().CityData.CityIndex = 2;
    const auto untilMidnight = [] { return Service::Get<TimeService>().TimeUntilMidnight().TotalMinutes(); };
    Run(0.1);
    newDays = 0;
    // The time until midnight comes from a service, so it has to be read before the program is
    // ended.
    const double away = untilMidnight() + 5;
    program.reset();
    Http::SetNetworkReachable(false); // this start gets nowhere
    const std::int64_t later = Time::DeviceUtc() + TimeSpan::FromMinutes(away).ticks;
    Start();
    Time::SetDeviceUtc(later);
    Run(5);
    Http::SetNetworkReachable(true);
    // The start without a network must not use up the new day: the next login still reports it,
    // once. Another login five minutes later falls on the same day and reports nothing.
    QuitFor(0);
    EXPECT_EQ(newDays, 1);
    QuitFor(5);
    EXPECT_EQ(newDays, 1);
    LookAway(untilMidnight() + 5);
    EXPECT_EQ(newDays, 2);
}

TEST_F(TimeAwayTest, AFightWaitsForHimAndTheLedgerForItsEnd)
{
    const auto& city = Service::Get<CityOverviewService>().CurrentCitySettings();
    const auto rivals = std::ranges::find_if(city.Buildings, &BuildingMetadata::HasShootout);
    ShootoutInfo fight = ShootoutInfo::ForBlock(city, 1, rivals->Guid);
    fight.PlayerCapos = Save().hiredCapos;
    GameFSM::FSM().ChangeState("ShootOut", fight);
    RunUntil([&] { return StatePath() == "ShootOut.Gameplay_Main"; });
    Run(1);

    BackEnd::Break("*", {.times = 1000, .seconds = 1}); // the game isn't saved at once
    const double before = FightClock::Now();
    AppFocus::Set(false);
    Run(3);
    EXPECT_NEAR(FightClock::Now(), before, 0.02);
    BackEnd::Mend();
    PassTime(60);
    AppFocus::Set(true);
    Run(1);
    EXPECT_EQ(StatePath(), "ShootOut.Gameplay_Main");
    // The fight's clock stood still for the three seconds without focus and ignored the jump of an
    // hour, so only the second since his return is added.
    EXPECT_NEAR(FightClock::Now(), before + 1, 0.05);
    EXPECT_FALSE(LedgerIsOpen());

    FSM_Shootout::FSM().ChangeState("Gameplay_Outro");
    // The ledger opens only after the outro, and it pays 45 of the 60 minutes.
    RunUntil([&] { return LedgerIsOpen(); });
    Press("Window/Collect");
    EXPECT_NEAR(MinutesPaid(), 45, 0.1);
    EXPECT_EQ(log.Errors(), "");
}
