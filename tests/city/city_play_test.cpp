/*
 * Plays whole stretches of the game and compares cash, tills, labels, colours and captured sounds
 * with what a player should get. The fixture waits until the city is on screen, so a test body
 * starts there, usually by buying the cafe at index 0. Input goes in through signs, panels and
 * pointer taps, or straight into a service or the save data where a state would take too long to
 * reach. Nothing moves between frames, so Run, Step and RunUntil decide what has had time to
 * happen, and many checks depend on exactly how much time has passed. Buildings, widgets and panel
 * parts are looked up by index or path when they are needed, since a restart or a change of city
 * replaces the scene.
 */
#include "engine/draw/particle_effect.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/garage_service.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/city/picker/pnl_capo_select.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/gift_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_scene.h"
#include "game/missions/mission.h"
#include "game/records/game_events.h"
#include "game/shootout/shootout_data.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/save_data_version_handler.h"
#include "game/state/time_away.h"
#include "game/state/time_service.h"
#include "game/store/reward_bundle.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/motion/ui_lerp_text.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/hud.h"
#include "tests/city/crew.h"
#include "tests/program/game_test.h"

// Plays the city as a player does: through widgets and panels.
class CityPlayTest : public GameTest
{
protected:
    // GoogleTest builds a new fixture for every test, so a test body can count on standing in the
    // city. One that calls Start has to call EnterCity again.
    CityPlayTest() { EnterCity(); }

    // Only waits and starts no journey of its own. Something that leads to the city, such as
    // Start, SetCity or a change of state, must already be under way.
    void EnterCity()
    {
        RunUntil([&] { return IsInCity(); });
    }
    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    // Asks the scene anew at each call, so it stays right after a restart or in the next city,
    // where a stored reference would not. The index is the place in the order of purchase, and at
    // throws if it is out of range.
    static CityBuilding_Block& Building(size_t index)
    {
        return *CityOverviewService::CityScene()->PurchasableBuildings().at(index);
    }
    // The tests use Widget(i) as the sign of Building(i). That holds only as long as FindAll
    // returns the signs in the order of PurchasableBuildings.
    static UICityOverviewIncomeGenerator& Widget(size_t index)
    {
        return *World::Current().FindAll<UICityOverviewIncomeGenerator>().at(index);
    }
    static double Cash() { return CurrencyService::SoftCurrency(); }
    // Sets the balance and adds nothing to it. With 60 in hand, GiveCash(150) leaves 150, not 210.
    static void GiveCash(double amount) { Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, amount); }
    // A reference to the live save data: what a test writes here is what the game reads in its
    // next frame.
    static UserCoreData& Save() { return SaveGameService::SaveData(); }

    // Dereferences what FindChild returns, so the path must exist. It finds hidden objects too, so
    // a test that cares whether a part can be seen asks for IsActive or IsActiveInTree itself.
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Service::Get<DunmarrowUIPanelService>().GetPanel(panel).GetObject().FindChild(path);
    }
    // Reads from the window of a business only. Labels of other panels have to go through Part
    // with their own panel id.
    static std::string Text(std::string_view path)
    {
        return Part(UIPanelIds::CityOverview_BuildingSelect, path).Need<Label>().Text();
    }
    static constexpr const char* difference = "Window/Content/Income/Difference"; // "+25"
    void Press(PanelID panel, std::string_view path) { TapControl(Part(panel, path)); }
    // Takes the first card in the picker's own order. The picker must be filled, because front of
    // an empty list is undefined, and the cast throws if the panel is of another type.
    static SceneObject& BestCard() // of those who could work here
    {
        UIPanel& picker = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::CapoSelect);
        return dynamic_cast<PNL_CapoSelect&>(picker).CapoElements().front()->GetObject();
    }
    // A tap on a sign with money in its till collects the money and selects nothing, so opening
    // may take two taps. As a side effect, cash can rise and the till can be empty afterwards.
    void Open(size_t index)
    {
        Widget(index).UI_SelectBuilding();
        Run(0.05);
        // Leaves at once if the first tap has opened the window, for a second one would be a tap
        // on a house already selected.
        if (Building(index).IsSelected())
            return;
        // The pause also keeps the two taps from passing for a double click, which does no more
        // than empty the till.
        Run(0.5); // the first tap has emptied the till
        Widget(index).UI_SelectBuilding();
        Run(0.05);
    }
    // Asks for enough cash and for a house whose turn has come, and checks neither, so a test that
    // depends on the purchase looks at IsOwned or Cash. The window is closed after a purchase,
    // which is why so many tests call Open next.
    void Buy(size_t index)
    {
        Open(index);
        Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Unowned/Buy");
    }
    // Takes a rival's block without a fight: the service records the win by Guid, then the
    // building shows it. Works for blocks a rival holds from the start and for those he has come
    // back for.
    void Win(size_t index)
    {
        City().WinBlock(Building(index).Metadata().Guid);
        Building(index).ShowVictory();
        Run(0.05);
    }
    // Moves the moment of leaving into the past instead of moving the clock. After PassHours(9)
    // the city takes the player to have been away nine hours, but the tills hear of it only when
    // the next frame runs. Negative hours put the leaving into the future. The leave time must be
    // set, since it is dereferenced.
    void PassHours(double hours)
    {
        *Save().CityData.CityLeaveTime_Ticks -= std::int64_t(hours * TimeSpan::ticksPerHour);
    }
};

TEST_F(CityPlayTest, ABusinessFallsSilentWhenTheLineIsLost)
{
    Buy(0);
    ClaimCases();
    Open(0);
    // Without this check the last line would also pass for a sound that had not begun.
    ASSERT_TRUE(Sound::IsPlaying("AMB_DocksideCafe"));
    EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
    // Waits for the state and not for a number of seconds, so the silence is demanded as soon as
    // the city has been left.
    RunUntil([&] { return !StatePath().starts_with("CityOverview"); });
    EXPECT_FALSE(Sound::IsPlaying("AMB_DocksideCafe"));
}

// The same promise as for a lost line, on the other way out: here the game restarts from inside
// and gets one second to fall silent.
TEST_F(CityPlayTest, ABusinessFallsSilentWhenTheGameBeginsAnew)
{
    Buy(0);
    ClaimCases();
    Open(0);
    ASSERT_TRUE(Sound::IsPlaying("AMB_DocksideCafe"));
    GameScene::HardRestartGame();
    Run(1);
    EXPECT_FALSE(Sound::IsPlaying("AMB_DocksideCafe"));
}

// Pins down the opening sums: 120 less 50 for the cafe leaves 70, and a payout of 5 every 4
// seconds makes 75 once it is collected. Changing the starting cash, the price or the interval of
// the first house breaks this test and others that reuse these numbers.
TEST_F(CityPlayTest, TheFirstBusinessCostsTheLastDollarsAndPaysFourSecondsLater)
{
    EXPECT_EQ(Cash(), 120);
    const SceneObject& collectAll = *World::Current().FindObject("Widgets")->FindChild("OnTop/CollectAll");
    EXPECT_FALSE(collectAll.IsActive());
    Buy(0);
    EXPECT_TRUE(collectAll.IsActive());
    EXPECT_EQ(Cash(), 70);
    EXPECT_TRUE(Building(0).IsOwned());
    EXPECT_EQ(StatePath(), "CityOverview.Overview");
    // The frames that ran while buying count towards the first interval, so 3.5 and then 0.5
    // seconds lie on either side of the four-second mark.
    Run(3.5); // it has taken him a moment to pay
    EXPECT_EQ(Building(0).Payout(), 0);
    Run(0.5);
    EXPECT_EQ(Building(0).Payout(), 5);
    // Ten seconds would hold two more payouts. Nobody works here yet, so the business stands still
    // until its till is emptied.
    Run(10);
    EXPECT_EQ(Building(0).Payout(), 5) << "it waits for a hand";
    // With 5 in the till this tap collects and opens no window, which is the reason for the second
    // tap in Open.
    Widget(0).UI_SelectBuilding();
    EXPECT_EQ(Cash(), 75);
    EXPECT_FALSE(Building(0).IsSelected());
    EXPECT_EQ(log.Errors(), "");
}

// In a window, as players have one.
TEST_F(CityPlayTest, OneFingerDoesItAll)
{
    // The constructor has already entered the city, so the flag is set first and the game then
    // started over with it.
    isSeen = true;
    Start();
    EnterCity();
    // The second before every tap also separates it from the one before, so two of these do not
    // make a double click. Where a double click is wanted, the test calls Pointer::Tap itself.
    auto tap = [&](const SceneObject& object)
    {
        Run(1); // whatever moves has arrived
        Pointer::Tap(object);
        Run(0.1);
    };
    Run(2);
    tap(*Widget(0).GetObject().FindChild("Unlockable/Disc"));
    ASSERT_TRUE(Building(0).IsSelected());
    tap(Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Unowned/Buy"));
    ASSERT_TRUE(Building(0).IsOwned());
    ClaimCases();
    // Longer than the four-second interval, so one payout of 5 lies in the till, and 70 becomes
    // 75.
    Run(5);
    tap(*Widget(0).GetObject().FindChild("Owned/Till"));
    EXPECT_EQ(Cash(), 75);
    Run(5);
    // Two taps 0.1 seconds apart. The first takes the 5 and makes 80, the second meets an empty
    // till and must still not open the window.
    Pointer::Tap(*Widget(0).GetObject().FindChild("Owned/Till"));
    Run(0.1);
    Pointer::Tap(*Widget(0).GetObject().FindChild("Owned/Till"));
    Run(0.1);
    EXPECT_FALSE(Building(0).IsSelected()) << "with a double click he only empties the till";
    EXPECT_EQ(Cash(), 80);
    GiveCash(1000);
    // Fills the till again on purpose: a tap on the sign would collect, while a tap on the arrow
    // has to select and leave the money where it is.
    Run(5);
    // Either of two arrows may be showing, so the test first makes sure that one is and then taps
    // that one.
    SceneObject& arrow = *Widget(0).GetObject().FindChild("Owned/Disc/Single");
    ASSERT_TRUE(arrow.IsActiveInTree() || Widget(0).GetObject().FindChild("Owned/Disc/Max")->IsActiveInTree());
    tap(arrow.IsActive() ? arrow : *Widget(0).GetObject().FindChild("Owned/Disc/Max"));
    EXPECT_TRUE(Building(0).IsSelected()) << "the arrow leads to the upgrade, whatever is in the till";
    EXPECT_GT(Building(0).Payout(), 0);
    tap(Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Close"));
    // Takes the cash down from 1000, with which one press of the upgrade button could buy several
    // levels. The test ends by expecting exactly level 2.
    GiveCash(75);
    tap(*Widget(0).GetObject().FindChild("Owned/Crew/Free"));
    tap(BestCard());
    tap(Part(UIPanelIds::CapoSelect, "Window/Content/Foot/Confirm"));
    EXPECT_TRUE(Building(0).IsCapoLevelRequirementMet());
    EXPECT_EQ(Widget(0).State(), IncomeWidgetState::AutomaticCollection);
    // The next tap waits a second before it lands. An empty till and an interval begun afresh keep
    // a payout from falling into that second and turning the tap into a collection.
    Building(0).CollectIncome();
    Building(0).Record()->IntervalProgress = 0;
    tap(*Widget(0).GetObject().FindChild("Owned/Disc"));
    ASSERT_TRUE(Building(0).IsSelected());
    tap(Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade"));
    EXPECT_EQ(Building(0).Level(), 2);
    tap(Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Close"));
    EXPECT_FALSE(Building(0).IsSelected());
}

// The second house is not bought, so its window has other contents and is shorter than that of the
// first. The button must keep its height on the screen all the same, or a finger resting on it
// would miss at the next tap.
TEST_F(CityPlayTest, AFingerOnOneSpotLeafsThroughAllHouses)
{
    SceneObject& next = Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Trade/Next");
    // Measures at each call, so the same lambda gives the place before and after the change of
    // house.
    auto place = [&] { return next.Need<Rect>().ScreenArea().Middle(); };
    Buy(0);
    ClaimCases();
    Open(0);
    Run(0.5);
    const glm::vec2 ofHis = place();
    TapControl(next);
    Run(0.5);
    ASSERT_TRUE(Building(1).IsSelected());
    EXPECT_NEAR(place().y, ofHis.y, 1) << "the window is shorter";
}

// Follows one upgrade from promise to payment: the price on the button is what leaves the purse,
// the next income becomes the present one, and the till then receives that very amount.
TEST_F(CityPlayTest, WhatIsShownIsWhatIsPaidAndEarned)
{
    Buy(0);
    GiveCash(1000);
    Open(0);
    Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Crew/Buttons/Choose");
    BestCard().Need<Button>().Click();
    Press(UIPanelIds::CapoSelect, "Window/Content/Foot/Confirm");
    ASSERT_EQ(Building(0).AssignedCapos().size(), 1u);
    // Both texts must be read before the press, because afterwards the labels speak of the upgrade
    // after this one.
    const std::string price = Text("Window/Content/Owned/Upgrade/Price/Amount");
    const std::string next = Text("Window/Content/Income/Next");
    const double before = Cash();
    Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade");
    // Labels carry shortened numbers, so the exact difference goes through the same shortening
    // before it is compared.
    EXPECT_EQ(UvUtils::AbbreviatedString(before - Cash()), price);
    EXPECT_GT(Building(0).Level(), 2) << "as many levels as he can pay";
    EXPECT_EQ(Text("Window/Content/Income/Now"), next);

    // Starts from an empty till and a new interval, so that exactly one payout falls into the time
    // that follows. The extra 0.05 seconds let the frame that pays it run.
    Building(0).CollectIncome();
    Building(0).Record()->IntervalProgress = 0;
    Run(Building(0).PayoutInterval() + 0.05);
    EXPECT_EQ(UvUtils::AbbreviatedString(Building(0).Payout()), next);
}

// Time away is paid once, on return. Neither a restart nor a clock set back may pay it again or
// take it away.
TEST_F(CityPlayTest, TheTillsFillOnceForTimeAway)
{
    Buy(0);
    SendCapos(Building(0));
    Building(0).CollectIncome();
    // The sum below is compared exactly, so no money and no part of an interval may be left over
    // from before.
    Building(0).Record()->IntervalProgress = 0;
    PassHours(9);
    Run(0.02);
    // An hour holds 900 intervals of 4 seconds, so nine hours make 8100 payouts.
    EXPECT_DOUBLE_EQ(Building(0).Payout(), 9 * 900 * Building(0).PayoutPerInterval());

    const double night = Building(0).Payout();
    const double interval = Building(0).PayoutPerInterval();
    // After the restart the night must not be counted a second time. Three payouts are allowed
    // for, because the business goes on earning while the game loads.
    Start();
    EnterCity();
    EXPECT_NEAR(Building(0).Payout(), night, 3 * interval);
    EXPECT_TRUE(Building(0).IsCapoLevelRequirementMet());

    // The leaving now lies far in the future, so the time away comes out negative. The till must
    // neither shrink nor fill.
    PassHours(-100); // the clock was wrong
    Run(0.1);
    EXPECT_NEAR(Building(0).Payout(), night, 3 * interval);
}

// A till counts up from nothing, with one sound, only for a payout that falls while its sign is in
// view. Money earned out of sight stands there in full at once, without sound or motion.
TEST_F(CityPlayTest, ATillCountsUpWhatHeSeesItEarn)
{
    Buy(0);
    ClaimCases();
    // A high level makes the payout large, so a label still on its way reads differently from the
    // full amount.
    Building(0).Record()->Level = 60;
    // Looked up at every call, because one of the cases leaves the city and comes back to it.
    auto till = []() -> const SceneObject& { return *Widget(0).GetObject().FindChild("Owned/Till"); };
    auto shown = [&] { return till().FindChild("Amount")->Need<Label>().Text(); };
    auto waitForPayout = [&] { RunUntil([] { return Building(0).Payout() > 0; }); };
    struct Case
    {
        const char* name;
        std::function<void()> earn;
        bool counts;
    };
    // The first case returns at the end, to show that the hidden ones in between have not spoiled
    // the counting.
    for (const Case& test : {Case{"before his eyes", waitForPayout, true},
                             {"while he was away", [&] { PassHours(1); }, false},
                             {"while the sign was hidden",
                              [&]
                              {
                                  // The sign is hidden for this scope only. The payout falls and a
                                  // moment passes before it comes back, and the checks are made
                                  // afterwards.
                                  const HiddenCityWidgets hidden;
                                  waitForPayout();
                                  Run(0.1);
                              },
                              false},
                             {"on a short visit elsewhere",
                              [&]
                              {
                                  GameFSM::FSM().ChangeState("Mansion");
                                  // Longer than one interval, so that money has become due by the
                                  // time he returns.
                                  Run(5);
                                  GameFSM::FSM().ChangeState("CityOverview");
                                  EnterCity();
                              },
                              false},
                             {"before his eyes again", waitForPayout, true}})
    {
        SCOPED_TRACE(test.name);
        Building(0).CollectIncome();
        Run(0.1);
        EXPECT_FALSE(till().IsActive());
        Sound::Capture sounds;
        // Everything is measured from the end of this call: 0.1 seconds later the count is under
        // way, and 0.9 seconds later it must have finished.
        test.earn();
        Run(0.1);
        const std::string all = UvUtils::AbbreviatedString(Building(0).Payout());
        EXPECT_TRUE(till().IsActiveInTree());
        // While the label counts, it differs from the full sum. If nothing is to be counted, it
        // must be equal already.
        EXPECT_EQ(shown() != all, test.counts) << shown();
        EXPECT_EQ(till().Need<TweenAnimator>().IsAnimating(), test.counts);
        // The flag serves as a number here: exactly one sound if the till counts, none if it
        // doesn't.
        EXPECT_EQ(std::ranges::count(sounds.Played(), "CURRENCY_Ready_To_Receive"), test.counts);
        Run(0.8);
        EXPECT_EQ(shown(), all);
    }

    // The second round empties the till in the middle of a count. The next count must begin at
    // nothing again and not where the last one was broken off, so both rounds expect about a
    // quarter of the sum after 0.2 seconds.
    for (int time = 0; time < 2; ++time)
    {
        Building(0).CollectIncome(); // the second time while it counts
        Run(0.1);
        EXPECT_FALSE(till().IsActive());
        waitForPayout();
        Run(0.2);
        const UI_LerpText& amount = till().FindChild("Amount")->Need<UI_LerpText>();
        EXPECT_NEAR(amount.CurrentValue() / Building(0).Payout(), 0.25, 0.05) << "it begins with nothing";
    }
}

// Splits an absence at the moment a favour ran out: the hours before it are paid at the higher
// rate and the rest at the plain one, both in the till and in EarnedInTime.
TEST_F(CityPlayTest, APoliticiansFavourCountsForAsLongAsItRan)
{
    Buy(0);
    SendCapos(Building(0));
    const double plain = Building(0).PayoutPerInterval();
    Service::Get<CapoService>().ApplyPoliticianModifier(Rarity::Common, Capo::Stats::Enforcer, 50);
    const double favoured = Building(0).PayoutPerInterval();
    EXPECT_GT(favoured, plain);
    Run(1.1);
    Building(0).CollectIncome();
    PassHours(8);
    // Moves the end of the favour back by the same eight hours as the leaving, as if he had left
    // just after receiving it. It then covers the first half of his absence.
    Save().PoliticianBribeEndTime_Ticks -= 8 * TimeSpan::ticksPerHour;
    Run(0.02);
    // Four hours of 900 intervals at each rate. With 10 plain and 15 favoured, for example, that
    // would be 3600 times 25, or 90000.
    const double earned = 4 * 900 * (favoured + plain);
    EXPECT_NEAR(Building(0).Payout(), earned, 3 * favoured);
    const TimeSpan away = TimeSpan::FromHours(8);
    EXPECT_NEAR(EarnedInTime(Service::Get<TimeService>().TimeUTC() - away, away), earned, 3 * favoured);
}

// Cash and ownership must change together. At whatever frame the game is stopped, he has either
// 120 and no business or 70 and the business, and no mixture of the two.
TEST_F(CityPlayTest, WheneverTheGameIsKilledMoneyAndBusinessAgree)
{
    Run(2);
    Open(0);
    // The click comes first, so the frames at which the game is killed are those in which the
    // purchase is carried out.
    Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Unowned/Buy").Need<Button>().Click();
    KillAtEachFrame(
        [&]
        {
            EXPECT_EQ(Cash(), Building(0).IsOwned() ? 70 : 120);
            return Building(0).IsOwned();
        });
    EXPECT_TRUE(Building(0).IsOwned());
}

TEST_F(CityPlayTest, TheCapoThatIsShownIsTheOneWhoLeaves)
{
    Buy(0);
    auto& capos = Service::Get<CapoService>();
    // The stronger one is hired last, so a window that lists people in the order of their coming
    // would show the wrong level in its first slot.
    for (int level : {3, 9})
    {
        std::shared_ptr<Capo> capo = capos.MakeCapo(Rarity::Common, level, "CapoData_001");
        capos.HireCapo(capo);
        SendCapos(Building(0));
    }
    Open(0);
    const auto before = Building(0).AssignedCapos();
    ASSERT_GE(before.size(), 2u);
    const std::string firstLevel = Text("Window/Content/Owned/Crew/Slot1/Capo/Level");
    EXPECT_EQ(firstLevel, "9");
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    // A tap on the face and one on the skill lead to different popups. Each is hidden again before
    // the next tap, which it would otherwise cover.
    for (auto [part, popup] : {std::pair("Face", UIPanelIds::Shootout_CapoDetails), {"Skill1", UIPanelIds::CapoSkill}})
    {
        Run(1);
        Pointer::Tap(
            Part(UIPanelIds::CityOverview_BuildingSelect, Format("Window/Content/Owned/Crew/Slot1/Capo/{0}", part)));
        Run(0.1);
        EXPECT_TRUE(panels.PanelIsActive(popup)) << part;
        panels.Hide(popup);
    }
    Run(1);
    Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Crew/Slot1/Capo/Remove");
    EXPECT_EQ(Building(0).AssignedCapos().size(), before.size() - 1);
    // Only one capo of level 9 was made, so his absence proves that the button removed the one
    // shown in its slot and not merely somebody.
    EXPECT_FALSE(UvUtils::Exists(Building(0).AssignedCapos(), [](const auto& capo) { return capo->Level == 9; }));
}

// Nothing has been bought, so both houses must name the first one, although one of them is merely
// waiting and the other belongs to a rival. A refusal gives a message and a sound and selects
// nothing.
TEST_F(CityPlayTest, AHouseWhoseTurnHasNotComeSaysWhatComesFirst)
{
    std::vector<std::string> told;
    EventManager::Listen<TextNotificationData>([&](const TextNotificationData& message)
                                               { told.push_back(message.SubString.SubString()); });
    Sound::Capture sounds;
    for (const Ref<CityBuilding_Block>& building : {Ref(&Building(2)), Ref(&Building(7))}) // a grey one and a rival's
        EXPECT_FALSE(CityOverviewService::CityScene()->SelectBuilding(*building));
    EXPECT_EQ(told, (std::vector<std::string>{"Dockside Cafe", "Dockside Cafe"}));
    EXPECT_EQ(std::ranges::count(sounds.Played(), "BUILDING_SetLockedBuildingSelected"), 2);
}

TEST_F(CityPlayTest, AFaceOverAHouseOpensItAndAPlusStaysWhileSomebodyIsFree)
{
    Buy(0);
    ClaimCases();
    SendCapos(Building(0));
    auto& capos = Service::Get<CapoService>();
    // Hired after the others were sent, so he has no work and gives the sign a reason to keep its
    // plus.
    capos.HireCapo(capos.MakeCapo(Rarity::Common, 1, "CapoData_001"));
    Run(5);
    ASSERT_TRUE(Building(0).IsCapoLevelRequirementMet());
    ASSERT_TRUE(CapoService::HasFreeCapo(Building(0).Metadata().TargetStats));
    EXPECT_TRUE(Widget(0).GetObject().FindChild("Owned/Crew/Free")->IsActiveInTree());
    const double till = Building(0).Payout();
    ASSERT_GT(till, 0);
    Pointer::Tap(*Widget(0).GetObject().FindChild("Owned/Crew/Capo1"));
    Run(0.1);
    EXPECT_TRUE(Building(0).IsSelected());
    // Not an exact comparison, because the house works by itself and may earn a little more in
    // these frames. It only must not have been emptied.
    EXPECT_GE(Building(0).Payout(), till) << "the till is another tap";
}

// Looks at the service without any panel: a refused purchase changes neither cash nor reports, and
// a successful one reports exactly what was taken. At a price of 50, he is refused with 25, then
// given 150 and left with 100, and 50 is reported.
TEST_F(CityPlayTest, ABusinessAndItsLevelsArePaidCountedAndReported)
{
    double reported = 0;
    EventManager::Listen<SoftCurrencyEvent>([&](const SoftCurrencyEvent& event)
                                            { reported += event.SoftCurrencyAmount; });
    const double price = City().GetUnlockCost(Building(0).Metadata());
    GiveCash(price / 2);
    EXPECT_FALSE(City().BuyBuilding(Building(0)));
    EXPECT_FALSE(City().BuyUpgrade(Building(0), 1)) << "of a business that isn't his";
    EXPECT_EQ(Cash(), price / 2);
    EXPECT_EQ(reported, 0);
    GiveCash(3 * price);
    // The second attempt must fail although there is cash enough, because the house is already
    // his.
    for (bool isFirst : {true, false})
        EXPECT_EQ(City().BuyBuilding(Building(0)), isFirst);
    EXPECT_EQ(Cash(), 2 * price);
    EXPECT_EQ(reported, price);

    const BuildingMetadata& row = Building(0).Metadata();
    // Pays for the steps from level 1 and from level 2 and leaves 1 over. Of the ten levels asked
    // for he therefore gets two and reaches level 3, and the next call finds too little for even
    // one.
    const double cash = City().GetUpgradeCost(row, 1) + City().GetUpgradeCost(row, 2) + 1;
    GiveCash(cash);
    reported = 0;
    for (bool isFirst : {true, false})
        EXPECT_EQ(City().BuyUpgrade(Building(0), 10), isFirst);
    EXPECT_EQ(Building(0).Level(), 3) << "as far as his cash goes";
    EXPECT_NEAR(Cash(), 1, 1e-6);
    EXPECT_NEAR(reported, cash - 1, 1e-6);
    // The save data count purchases and not levels: two levels bought at once add one to one of
    // the two totals.
    EXPECT_EQ(Save().buildingUpgradeSingleTotal + Save().buildingUpgradeMaxTotal, 1);
}

// A house needs a certain sum of levels before it runs by itself. Its sign shows how far it has
// come, and the event for the first automation is sent once, however often people leave and
// return.
TEST_F(CityPlayTest, AHouseThatNeedsMorePeopleSaysSoAtTheirFaces)
{
    int reports = 0;
    EventManager::Listen<BuildingEvent>([&](const BuildingEvent& event)
                                        { reports += event.BuildingAction == "FirstAutomated"; });
    CityBuilding_Block& garage = Building(3);
    ASSERT_EQ(garage.Metadata().AutomationLevelRequirement, 2);
    // Goes straight to the service, because the fourth house could not yet be bought through its
    // window.
    City().PurchaseBuilding(garage);
    auto tino = CapoService::HiredCapos().front();
    City().AssignCapos(garage, {tino});
    Run(0.5);
    const SceneObject& levels = *Widget(3).GetObject().FindChild("Owned/Crew/Levels");
    EXPECT_TRUE(levels.IsActiveInTree());
    EXPECT_EQ(levels.FindChild("Text")->Need<Label>().Text(), "1/2");
    EXPECT_EQ(reports, 0);
    // Written directly into the capo, with no call to the house or its sign. Both must notice by
    // themselves within the next half second.
    tino->Level = 2;
    Run(0.5);
    EXPECT_FALSE(levels.IsActive());
    EXPECT_EQ(reports, 1) << "it runs by itself, whoever's level did it";
    City().AssignCapos(garage, {});
    Run(0.5);
    City().AssignCapos(garage, {tino});
    Run(0.5);
    EXPECT_EQ(reports, 1) << "for the first time only";
}

TEST_F(CityPlayTest, ThePanelKnowsWhenItsCarIsImproved)
{
    Buy(0);
    ClaimCases();
    GiveCash(1e9);
    // The garage, the save data and the building share this one object, so an upgrade of it
    // reaches all of them.
    auto car = std::make_shared<CarData>();
    Save().collectedCars.push_back(car);
    City().AssignVehicle(Building(0), car);
    Open(0);
    const std::string before = Text("Window/Content/Owned/Crew/Buttons/Car/Boost");
    ASSERT_TRUE(Service::Get<GarageService>().Upgrade(*car));
    // No frame runs between the upgrade and this reading, so the label has to follow at once.
    EXPECT_NE(Text("Window/Content/Owned/Crew/Buttons/Car/Boost"), before);
}

// The window stays open while its business is changed from elsewhere: by the sign, by a gift given
// in a popup above it and by a boost that comes and goes. Labels and the upgrade button must
// follow without its being opened again.
TEST_F(CityPlayTest, ThePanelKnowsWhatHappensAboveItAndWhatEnds)
{
    Buy(0);
    ClaimCases();
    Open(0);
    const std::string state = "Window/Content/Owned/Crew/State";
    // The text while nobody works here, kept for comparison once somebody does.
    const std::string needsAHand = Text(state);
    auto expectIncome = [&]
    { EXPECT_EQ(Text("Window/Content/Income/Now"), UvUtils::AbbreviatedString(Building(0).PayoutPerInterval())); };

    // The sign above the house sends somebody, too.
    Widget(0).UI_AssignCapo();
    Run(0.5);
    Pointer::Tap(BestCard());
    Press(UIPanelIds::CapoSelect, "Window/Content/Foot/Confirm");
    Run(0.5);
    ASSERT_EQ(Building(0).AssignedCapos().size(), 1u);
    EXPECT_NE(Text(state), needsAHand);
    EXPECT_TRUE(Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Crew/Slot1/Capo").IsActive());
    expectIncome();

    // His present makes a level so cheap that it can be paid.
    const Button& upgrade =
        Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade").Need<Button>();
    // One hundredth short of the price, so the button is grey. The gift has to lower the price by
    // at least that much, for no cash is added afterwards.
    GiveCash(City().GetUpgradeCost(Building(0).Metadata(), 1) * 0.99);
    Run(0.1);
    EXPECT_FALSE(upgrade.IsInteractable());
    Pointer::Tap(Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Crew/Slot1/Capo/Face"));
    Run(0.5);
    Building(0).AssignedCapos().front()->TryEquipGift("Gift_FountainPen");
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Shootout_CapoDetails);
    Run(0.1);
    EXPECT_TRUE(upgrade.IsInteractable());

    // A boost ends while he looks.
    Service::Get<BoostService>().AddBoost(BoostType::CityIncome, 2, 1, BoostService::noLimit);
    // Read after a boost that doubles income for one minute. 61 seconds later it is over, and the
    // payout must be half of this.
    const double boosted = Building(0).PayoutPerInterval();
    Run(0.1);
    expectIncome();
    Run(61);
    EXPECT_EQ(Building(0).PayoutPerInterval(), boosted / 2);
    expectIncome();
}

TEST_F(CityPlayTest, OnlyAGreyButtonSoundsLikeARefusal)
{
    Buy(0);
    ClaimCases();
    Open(0);
    Run(1);
    Save().IsUpgradingSingle = true;
    // Enough for exactly one level. The first tap spends it and the second meets a grey button.
    GiveCash(City().GetUpgradeCost(Building(0).Metadata(), 1)); // the next one is too dear
    Run(0.1);
    Sound::Capture sounds;
    auto refusals = [&]
    {
        return std::ranges::count_if(sounds.Played(), [](const std::string& name)
                                     { return name == "UI_Refusal" || name.starts_with("CURRENCY_CantAfford"); });
    };
    const SceneObject& button = Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade");
    // The number is how many refusals must have been heard so far, since one capture runs through
    // both taps: none after the purchase, one after the refusal. The level stays at 2 both times.
    for (int refused : {0, 1})
    {
        Pointer::Tap(button);
        Run(1);
        EXPECT_EQ(Building(0).Level(), 2);
        EXPECT_EQ(refusals(), refused);
    }
}

// Buying closes the window as well, so the sound of closing must be tied to his leaving the house
// and not to the window going away.
TEST_F(CityPlayTest, APurchaseDoesNotSoundLikeClosing)
{
    Sound::Capture sounds;
    auto closed = [&] { return std::ranges::count(sounds.Played(), "BUILDING_BuildingUnselected"); };
    Buy(0);
    Run(1);
    EXPECT_EQ(closed(), 0);
    Open(0);
    City().ClearCameraFocus();
    EXPECT_EQ(closed(), 1);
}

TEST_F(CityPlayTest, HeldDownTheButtonGoesOn)
{
    Buy(0);
    GiveCash(1e9);
    // One level at a time, with more cash than needed, so the level reached tells how often the
    // held button has fired.
    Save().IsUpgradingSingle = true;
    Open(0);
    PressEvents& button =
        Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade").Need<PressEvents>();
    Sound::Capture sounds;
    // The press is begun by hand and ended by OnRelease further down, because a tap would not last
    // across the frames between.
    button.OnPress({});
    Run(2.05);
    const int slow = Building(0).Level();
    // From level 1 that is four to seven purchases in two seconds. More than 25 must follow in the
    // next four, so the button grows faster while it is held.
    EXPECT_GE(slow, 5);
    EXPECT_LE(slow, 8);
    Run(4);
    EXPECT_GT(Building(0).Level(), slow + 25);
    button.OnRelease({});
    std::vector<std::string> notes;
    std::ranges::copy_if(sounds.Played(), std::back_inserter(notes),
                         [](const std::string& name) { return name.starts_with("BUILDING_UpgradeNote"); });
    EXPECT_GT(notes.size(), 25u);
    // The notes must move with every step: two equal ones in a row would mean that the scale has
    // stuck, even at its turning points.
    EXPECT_EQ(std::ranges::adjacent_find(notes), notes.end()) << "up the scale and down again";
    const int level = Building(0).Level();
    // Letting go of a button also brings a click. After a hold that click must buy nothing, while
    // the next press of its own buys one level again.
    button.GetObject().Need<Button>().Click(); // which ends it
    EXPECT_EQ(Building(0).Level(), level);
    Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade");
    EXPECT_EQ(Building(0).Level(), level + 1);
}

// Upgrades bought in one hold add up in a single label. It stands still for a moment after the
// release in case he goes on, then rises 40 units and fades away.
TEST_F(CityPlayTest, WhatUpgradesBringIsOneNumberThatFliesUpWhenHeStops)
{
    Buy(0);
    GiveCash(1e9);
    Save().IsUpgradingSingle = true;
    Open(0);
    const SceneObject& number = Part(UIPanelIds::CityOverview_BuildingSelect, difference);
    const auto height = [&] { return Rect::Of(number)->Offset().y; };
    const auto opacity = [&] { return number.Need<CanvasGroup>().alpha; };
    PressEvents& button =
        Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade").Need<PressEvents>();
    // The second round shows that the sum begins anew and that the label is back in sight after it
    // has flown off.
    for (const char* time : {"first", "second"})
    {
        SCOPED_TRACE(time);
        const double before = Building(0).PayoutPerInterval();
        button.OnPress({});
        Run(3);
        button.OnRelease({});
        // Compared with the income before the press, so it must be the gain of the whole hold and
        // not that of its last level.
        EXPECT_EQ(Text(difference), "+" + UvUtils::AbbreviatedString(Building(0).PayoutPerInterval() - before));
        const float standing = height();
        // The checks fall 0.4, 1.0 and 1.6 seconds after the release: still standing, on its way
        // and half faded, then arrived and gone.
        Run(0.4);
        EXPECT_EQ(height(), standing) << "he may go on";
        EXPECT_EQ(opacity(), 1);
        Run(0.6);
        EXPECT_GT(height(), standing + 10);
        EXPECT_LT(opacity(), 1);
        EXPECT_GT(opacity(), 0);
        Run(0.6);
        EXPECT_NEAR(height(), standing + 40, 0.1);
        EXPECT_EQ(opacity(), 0);
    }
}

TEST_F(CityPlayTest, SparksFlyFromWhatAnUpgradeHasFilled)
{
    Buy(0);
    Open(0);
    ParticleEffect& sparks =
        Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Scale/Sparks").Need<ParticleEffect>();
    // The number of levels that fill the scale once, after which it starts again from empty.
    const int milestone = Building(0).Metadata().LevelMilestone;
    struct Case
    {
        int from, levels, sparks;
    };
    // One level from an empty scale, the one that fills it up, and a whole scale in a single
    // purchase. More levels give more sparks, 28 instead of 4. The last case also expects the
    // purchase to end exactly on the next milestone, despite the cash to go on.
    for (const Case& c : {Case{milestone, 1, 4}, {2 * milestone - 1, 1, 4}, {milestone, milestone, 28}})
    {
        SCOPED_TRACE(Format("{0} from {1}", c.levels, c.from));
        Building(0).Record()->Level = c.from;
        Save().IsUpgradingSingle = c.levels == 1;
        GiveCash(1e12);
        // Lets the sparks of the case before die out, or they would be counted with the new ones.
        Run(2);
        ASSERT_EQ(sparks.Count(), 0);
        Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade").Need<Button>().Click();
        Run(0.05);
        EXPECT_EQ(Building(0).Level(), c.from + c.levels);
        EXPECT_EQ(sparks.Count(), c.sparks);
        // The sparks start at the middle of the stretch just filled. If a scale had 25 levels, one
        // level from 25 would give 0.5 / 25 = 0.02, one from 49 would give 24.5 / 25 = 0.98, and
        // 25 levels from 25 would give 0.5.
        const float middle = (float(c.from % milestone) + float(c.levels) / 2) / float(milestone);
        EXPECT_FLOAT_EQ(Rect::Of(sparks.GetObject())->Place().anchorMin.x, middle);
    }
}

// The held button buys far more often than the house may react, so its hops and its bursts of
// scraps each have a pace of their own. Both are counted over six seconds of 60 frames.
TEST_F(CityPlayTest, AHouseDoesNotFlickerWhileTheButtonIsHeld)
{
    Buy(0);
    GiveCash(1e12);
    Save().IsUpgradingSingle = true;
    Open(0);
    // inTheAir starts at 0, so scraps left over from the purchase would be taken for a burst in
    // the first frame.
    Run(3);
    const SceneObject& house = Building(0).GetObject();
    const ParticleEffect& scraps = house.FindChild("Scraps")->Need<ParticleEffect>();
    Part(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade").Need<PressEvents>().OnPress({});
    int hops = 0, bursts = 0;
    bool isUp = false;
    int inTheAir = 0;
    for (int frame = 0; frame < 6 * 60; ++frame)
    {
        Step();
        // Counts only the frame in which the house begins to rise. exchange hands back the old
        // value while storing the new one, and since && works from left to right, isUp is already
        // the new value when it is read.
        hops += !std::exchange(isUp, house.Local().scale.x > 1) && isUp;
        // A burst is a frame with more scraps than the one before. While they only fade away, the
        // count falls and nothing is added.
        bursts += scraps.Count() > std::exchange(inTheAir, scraps.Count());
    }
    EXPECT_GT(Building(0).Level(), 30);
    EXPECT_GE(hops, 8);
    EXPECT_LE(hops, 12) << "twice a second";
    EXPECT_GE(bursts, 5);
    EXPECT_LE(bursts, 6) << "once a second";
}

// He compares with what he saw when he left, whatever he has done meanwhile.
TEST_F(CityPlayTest, TheWindowOfABusinessTellsWhatHisPeopleHaveChanged)
{
    Buy(0);
    // Owned from the start, so that the last part can move on to it and upgrade it.
    City().PurchaseBuilding(Building(1));
    ClaimCases();
    Open(0);
    Run(1);
    const std::string state = "Window/Content/Owned/Crew/State";
    // The return type is spelled out, because a plain lambda would return a copy of the object
    // instead of the object itself.
    const auto partOfWindow = [](std::string_view path) -> SceneObject&
    { return Part(UIPanelIds::CityOverview_BuildingSelect, path); };
    const auto color = [&](std::string_view path) { return partOfWindow(path).Need<Label>().color; };
    // A running animation is how the window draws attention to a change. It ends by itself, so the
    // test waits after each one before it asks again.
    const auto isTold = [&](std::string_view path) { return partOfWindow(path).Need<TweenAnimator>().IsAnimating(); };
    auto tino = CapoService::HiredCapos().front();
    auto& panels = Service::Get<DunmarrowUIPanelService>();

    const glm::vec4 needsAHand = color(state);
    EXPECT_FALSE(isTold(state));
    EXPECT_FALSE(partOfWindow(difference).IsActive()) << "it brings what he read before he bought it";
    Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Crew/Buttons/Choose");
    BestCard().Need<Button>().Click();
    // No frame runs between this click and the checks, so the window has to show the new state and
    // its gain at once.
    Part(UIPanelIds::CapoSelect, "Window/Content/Foot/Confirm").Need<Button>().Click();
    ASSERT_TRUE(Building(0).IsCapoLevelRequirementMet());
    EXPECT_TRUE(isTold(state));
    EXPECT_NE(color(state), needsAHand);
    const glm::vec4 gain = color(difference);
    EXPECT_TRUE(Text(difference).starts_with("+"));
    Run(2);

    // Three ways to improve somebody who already works here. They are carried out while his
    // details cover the window, so the change may be told only after those are closed.
    const std::pair<const char*, std::function<void()>> deeds[]{
        {"a level", [&] { tino->LevelUp(); }},
        {"a star", [&] { ++tino->rankIndex; }},
        {"a gift", [&] { tino->TryEquipGift("Gift_TiePin"); }},
    };
    // Means to pay for his training, since LevelUp is the real step and not a number written into
    // him.
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Capo, 1e5);
    for (const auto& [name, deed] : deeds)
    {
        SCOPED_TRACE(name);
        const double before = Building(0).PayoutPerInterval();
        Pointer::Tap(partOfWindow("Window/Content/Owned/Crew/Slot1/Capo/Face"));
        Run(1);
        ASSERT_TRUE(panels.PanelIsActive(UIPanelIds::Shootout_CapoDetails));
        deed();
        Run(1);
        EXPECT_FALSE(isTold(difference)) << "he can't see it";
        panels.Hide(UIPanelIds::Shootout_CapoDetails);
        Run(0.1);
        // The text of the gain, which hides the colour of the same name until the loop ends. When
        // it is shortened to 0 the label stays hidden, though its text and its animation are set
        // as usual.
        const std::string gain = UvUtils::AbbreviatedString(Building(0).PayoutPerInterval() - before);
        EXPECT_TRUE(isTold(difference));
        EXPECT_EQ(partOfWindow(difference).IsActive(), gain != "0") << "his first level adds too little to be told";
        EXPECT_EQ(Text(difference), "+" + gain);
        EXPECT_FALSE(isTold(state));
        Run(2);
    }

    Service::Get<BoostService>().AddBoost(BoostType::CityIncome, 2, 1, BoostService::noLimit);
    Run(0.1);
    EXPECT_FALSE(isTold(difference)) << "a boost is nobody's work";
    // Taken while the boost runs, so it contains it. The favour is measured against this, and its
    // end must lead back to exactly this number.
    const double plain = Building(0).PayoutPerInterval();
    Service::Get<CapoService>().ApplyPoliticianModifier(Rarity::Common, tino->UnitClass(), 50);
    Run(0.1);
    EXPECT_GT(Building(0).PayoutPerInterval(), plain);
    EXPECT_FALSE(isTold(difference)) << "nor is a favour";
    // An end at zero lies long in the past, so the favour is over in the next frame.
    Save().PoliticianBribeEndTime_Ticks = 0;
    Run(0.1);
    EXPECT_EQ(Building(0).PayoutPerInterval(), plain);
    EXPECT_FALSE(isTold(difference)) << "nor its end";

    partOfWindow("Window/Content/Owned/Crew/Slot1/Capo/Remove").Need<Button>().Click();
    EXPECT_TRUE(Text(difference).starts_with("-"));
    EXPECT_NE(color(difference), gain);
    EXPECT_TRUE(isTold(state));
    EXPECT_EQ(color(state), needsAHand);

    // Closes the window, lets something happen and opens it again. The till is emptied first so
    // that the tap in Open selects the house and does not collect. ASSERT_TRUE leaves only this
    // lambda, not the test.
    const auto closeAndOpen = [&](const std::function<void()>& meanwhile)
    {
        partOfWindow("Window/Close").Need<Button>().Click();
        Run(1);
        meanwhile();
        Run(1);
        Building(0).CollectIncome();
        Open(0);
        ASSERT_TRUE(Building(0).IsSelected());
    };
    // Nothing has happened in between, so there must be no news. The next call sends somebody in
    // the meantime, and that has to be told although the window was closed.
    closeAndOpen([] {});
    EXPECT_FALSE(isTold(difference));
    EXPECT_FALSE(isTold(state));
    closeAndOpen([&] { City().AssignCapos(Building(0), {tino}); });
    EXPECT_TRUE(Text(difference).starts_with("+"));
    EXPECT_TRUE(isTold(difference)) << "he sent somebody by the sign, while the window was closed";
    EXPECT_TRUE(isTold(state));

    partOfWindow("Window/Content/Trade/Next").Need<Button>().Click();
    ASSERT_TRUE(Building(1).IsSelected());
    // What he remembers belongs to one house. The income of the first must not be compared with
    // that of the second.
    EXPECT_FALSE(partOfWindow(difference).IsActive()) << "another house";
    const double before = Building(1).PayoutPerInterval();
    GiveCash(1e6);
    partOfWindow("Window/Content/Owned/Upgrade").Need<Button>().Click();
    EXPECT_EQ(Text(difference), "+" + UvUtils::AbbreviatedString(Building(1).PayoutPerInterval() - before));
}

// What is heard depends on what the choice has changed, not on the button that confirms it.
TEST_F(CityPlayTest, ChoosingNobodySoundsLikeNobody)
{
    Buy(0);
    ClaimCases();
    Open(0);
    const auto heardAfterChoice = [&](bool tapsCard)
    {
        Run(1);
        Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Crew/Buttons/Choose");
        Run(1);
        if (tapsCard)
            BestCard().Need<Button>().Click();
        // Begins after the card has been tapped, so only the sounds of confirming are heard here.
        Sound::Capture sounds;
        Press(UIPanelIds::CapoSelect, "Window/Content/Foot/Confirm");
        std::vector<std::string> heard;
        std::ranges::copy_if(sounds.Played(), std::back_inserter(heard),
                             [](const std::string& name) { return name.starts_with("CAPO_") || name == "UI_Out"; });
        return heard;
    };
    using Sounds = std::vector<std::string>;
    // The order of the three calls matters, for each starts from the crew the last one left. The
    // first confirms without a change, the second taps the card and sends the capo, and the third
    // taps it again and takes him away.
    EXPECT_EQ(heardAfterChoice(false), Sounds{"UI_Out"}) << "nobody came, and nobody left";
    EXPECT_EQ(heardAfterChoice(true), Sounds{"CAPO_AssignCapoToBuilding"});
    EXPECT_EQ(heardAfterChoice(true), Sounds{"CAPO_UnAssignCapoFromBuilding"});
}

// A whole game from the first city to the last: every house is taken in its turn and staffed, then
// he moves on. It guards the order of purchase, the starting cash, and what comes along to the
// next city and what doesn't.
TEST_F(CityPlayTest, ThePlayerPressesHisWayThroughAllCities)
{
    const int last = int(City().AllCitySettings().size()) - 1;
    for (int city = 0; city <= last; ++city)
    {
        EXPECT_EQ(City().CityIndex(), city);
        EXPECT_EQ(Cash(), City().CurrentCitySettings().StartingCash);
        const size_t count = CityOverviewService::CityScene()->PurchasableBuildings().size();
        // One entry of the settings is not for sale, so the scene offers one fewer than the table
        // holds.
        EXPECT_EQ(count, City().CurrentCitySettings().Buildings.size() - 1);
        for (size_t i = 0; i < count; ++i)
        {
            // Tried before house i is taken, for afterwards the next one would be due. The last
            // house has none after it.
            if (i + 1 < count)
            {
                Widget(i + 1).UI_SelectBuilding();
                EXPECT_FALSE(Building(i + 1).IsSelected()) << "its turn has not come";
            }
            // Exactly the price, so a house that cost more than its row says could not be bought.
            GiveCash(Building(i).Metadata().PurchaseCost);
            Building(i).IsRivalOwned() ? Win(i) : Buy(i);
            EXPECT_TRUE(Building(i).IsOwned()) << city << " " << i;
            SendCapos(Building(i));
        }
        EXPECT_GT(City().CurrencyPerMinute(), 0);
        if (city == last)
            break;
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_NextArea);
        // A copy of the text, since the panel will be gone when the cash on arrival is compared
        // with it.
        const std::string promise = Part(UIPanelIds::CityOverview_NextArea, "Window/Content/Cash").Need<Label>().Text();

        const double income = City().CurrencyPerMinute_NonZero();
        const int people = CapoService::NumHiredCapos();
        Button& next = Part(UIPanelIds::CityOverview_NextArea, "Window/Content/Confirm").Need<Button>();
        next.Click();
        // The second click comes before the first has brought him anywhere. It must not count as
        // another move, so the index is expected to rise by one.
        next.Click(); // skips no city
        RunUntil([&] { return City().CityIndex() != city && IsInCity(); });
        EXPECT_EQ(City().CityIndex(), city + 1);
        EXPECT_TRUE(promise.ends_with(UvUtils::AbbreviatedString(Cash()) + ".")) << promise;
        EXPECT_GE(CapoService::NumHiredCapos(), people);
        // His people come along but leave their posts behind, so no one may still point to a house
        // in the old city.
        for (const auto& capo : CapoService::HiredCapos())
            EXPECT_FALSE(capo->AssignedBuildingGUID);
        // Nothing is owned in the new city yet, so the present income is zero, while the figure
        // used for rewards keeps its last value above zero.
        EXPECT_EQ(City().CurrencyPerMinute(), 0);
        EXPECT_EQ(City().CurrencyPerMinute_NonZero(), income) << "rewards go on from the last city";
    }
    // There is no city after the last, so the call must leave him where he is and log no error.
    City().PurchaseNextCity();
    EXPECT_EQ(City().CityIndex(), last);
    EXPECT_TRUE(IsInCity());
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(CityPlayTest, GiftsSkillsAndBoostsCountInWhatIsShownAndPaid)
{
    Buy(0);
    const BuildingMetadata& cafe = Building(0).Metadata();
    auto tino = CapoService::HiredCapos().front();
    City().AssignCapos(Building(0), {tino});
    // A capo at level 1 doubles it, and his skill for cafes adds a tenth.
    EXPECT_DOUBLE_EQ(City().GetPayoutPerInterval(cafe, 1), 5 * 2 * City().GetSkillEffects(cafe).income);
    EXPECT_NEAR(City().GetSkillEffects(cafe).income, 1.1, 1e-6);

    // Taken with the capo at work but without a gift, so each gift below shows up as a ratio to
    // these three numbers.
    const double payout = City().GetPayoutPerInterval(cafe, 9);
    const float interval = City().GetPayoutInterval(cafe);
    const double price = City().GetUpgradeCost(cafe, 9);
    for (const char* gift : {"Gift_TiePin", "Gift_PocketWatch", "Gift_FountainPen"})
    {
        tino->TryEquipGift(gift);
        const CityEffect effect = tino->TryGetGiftData()->Effects().at(0);
        // The share is the strength of the gift for its own kind of effect and 0 for the others. A
        // gift of 0.1 on profit must therefore give 1.1 for the payout and leave interval and
        // price at 1.
        const auto share = [&](CityEffectType type) { return effect.Type == type ? double(effect.ModValue) : 0; };
        EXPECT_GT(effect.ModValue, 0);
        EXPECT_NEAR(City().GetPayoutPerInterval(cafe, 9) / payout, 1 + share(CityEffectType::Raise_Profit_By_X), 1e-5);
        EXPECT_NEAR(City().GetPayoutInterval(cafe) / interval, 1 - share(CityEffectType::Raise_Profit_Speed_By_X),
                    1e-5);
        EXPECT_NEAR(City().GetUpgradeCost(cafe, 9) / price,
                    1 - share(CityEffectType::Reduce_Building_Upgrade_Cost_By_X), 1e-5);
    }
    tino->UnequipGift();

    auto& boosts = Service::Get<BoostService>();
    boosts.AddBoost(BoostType::CityIncome, 1.5, 60, BoostService::noLimit);
    // A boost of one and a half counts as one, so nothing changes.
    EXPECT_DOUBLE_EQ(City().GetPayoutPerInterval(cafe, 9), payout) << "whole amounts count";
    boosts.AddBoost(BoostType::CityIncome, 2, 60, BoostService::noLimit);
    boosts.AddBoost(BoostType::IAP_BuildingIncome, 3, 60, BoostService::noLimit);
    // The boosts of 2 and 3 multiply to 6, and the 1.5 that still runs leaves no trace in it.
    EXPECT_DOUBLE_EQ(City().GetPayoutPerInterval(cafe, 9), payout * 6);
}

// Whoever is paid, sold or asked something in minutes of income reckons with the same minutes, whatever boosts run and
// however little he earns at the moment. Tills and counters tell what is earned now.
TEST_F(CityPlayTest, AMinuteOfIncomeIsTheSameToEverybody)
{
    Buy(0);
    auto tino = CapoService::HiredCapos().front();
    tino->TryEquipGift("Gift_PocketWatch"); // speed
    City().AssignCapos(Building(0), {tino});
    // One payout times the number of payouts in a minute: 11 every 4 seconds, for example, would
    // make 165. Measured without boosts, it is the yardstick for the rest of the test.
    const double minute = Building(0).PayoutPerInterval() * 60 / Building(0).PayoutInterval();
    EXPECT_NEAR(City().CurrencyPerMinute(), minute, 1e-6);

    const auto boughtWithGold = []
    {
        const RewardBundle::Earnings hour{.payoutType = PayoutType::EarningsPerMinute, .minutes = 60};
        return hour.Payout(CurrencyTypes::Soft);
    };
    const auto askedByAMission = []
    {
        const Mission earn{.ConditionType = MissionCondition::Collect_X_Currency_Y, .count = 60};
        Mission::Saved progress;
        earn.Begin(progress);
        return earn.GetProgress(progress).max;
    };
    const auto paidByAMission = []
    {
        MissionPay pay{.type = MissionReward::Currency};
        pay.Read("[Soft|60]");
        return pay.Reward().amountCurrencies.at(0).value;
    };
    const auto askedForACar = [] { return Service::Get<GarageService>().GetCarUpgradeCost({.Level = 60}); };
    // Asks the store, a mission's goal, a mission's pay and the garage for sixty minutes of income
    // each. The pay has a wider tolerance, which leaves room for whole amounts.
    const auto expectSameMinutes = [&]
    {
        EXPECT_NEAR(boughtWithGold(), 60 * minute, 1e-6);
        EXPECT_NEAR(askedByAMission(), 60 * minute, 1e-6);
        EXPECT_NEAR(paidByAMission(), 60 * minute, 0.5);
        EXPECT_NEAR(askedForACar(), 60 * minute, 1e-6);
    };
    // The city must have a block with a shootout, since the result of the search is dereferenced.
    // The prize is fixed before any boost and has to stay the same with them.
    const auto wonInAFight = []
    {
        const CitySettings& city = City().CurrentCitySettings();
        const int block = UvUtils::Find(city.Buildings, &BuildingMetadata::HasShootout)->Guid;
        return ShootoutInfo::ForBlock(city, 0, block).Reward.amountCurrencies.at(0).value;
    };
    const double fight = wonInAFight();
    auto& boosts = Service::Get<BoostService>();
    // The boosts are added at the end of a round, so the first sees none and the second sees 2
    // times 3. Only the present income may grow by that factor.
    for (int factor : {1, 6})
    {
        expectSameMinutes();
        EXPECT_EQ(wonInAFight(), fight);
        EXPECT_NEAR(City().CurrencyPerMinute(), factor * minute, 1e-6);
        boosts.AddBoost(BoostType::CityIncome, 2, 60, BoostService::noLimit);
        boosts.AddBoost(BoostType::IAP_BuildingIncome, 3, 60, BoostService::noLimit);
        Run(1.1);
    }

    City().AssignCapos(Building(0), {});
    // A capo at level 1 doubles the income, and his skill and his watch add to that. Without him
    // less than half must be left, even with the boosts still running.
    EXPECT_LT(City().CurrencyPerMinute(), 6 * minute / 2);
    {
        SCOPED_TRACE("nobody works");
        expectSameMinutes();
    }
    // The yardstick is still that of the first city. In the new one he earns nothing, yet the same
    // minutes must hold on arrival and, since each round ends with Start, after a restart as well.
    City().SetCity(1);
    for (const char* moment : {"he arrives", "after a restart"})
    {
        SCOPED_TRACE(moment);
        Run(0.1);
        EnterCity();
        EXPECT_EQ(City().CurrencyPerMinute(), 0);
        expectSameMinutes();
        Start();
    }
}

// Tests the limit from both sides: with 600 seconds left, an absence of 599 keeps the house and
// one of 600 loses it. The second round begins by confirming that the first did no harm.
TEST_F(CityPlayTest, ARivalComesBackForABlockThatWasLeftAloneTooLong)
{
    Buy(0);
    SendCapos(Building(0));
    for (double secondsAway : {599, 600})
    {
        EXPECT_TRUE(Building(0).IsOwned());
        Building(0).Record()->TimeUntilRivalContention_Seconds = 600;
        Building(0).RunOfflineCalculations(secondsAway);
        // The countdown is cleared in both rounds, so it has to be set anew at the start of each.
        EXPECT_FALSE(Building(0).Record()->TimeUntilRivalContention_Seconds);
    }
    EXPECT_EQ(Building(0).State(), BuildingStates::Challenged);
    EXPECT_TRUE(Building(0).AssignedCapos().empty());
    Building(0).Record()->Level = 30;
    Win(0);
    EXPECT_TRUE(Building(0).IsOwned());
    EXPECT_EQ(Building(0).Level(), 30) << "what he had built stands";
}

// The flag in the save data is worth 50 silver and is used up when the news are read. In the
// second round the same steps must bring nothing.
TEST_F(CityPlayTest, WhoLostHisSilverToANewVersionGetsItBackOnceWithTheNews)
{
    Save().BoolSaveData[SaveDataVersionHandler::compensationDue] = true;
    for (double silver : {50, 0})
    {
        // Makes the news unseen again, so that the second reading differs from the first only in
        // the flag.
        Save().WhatsNewSeenVersions.clear();
        const double before = CurrencyService::MansionCurrency();
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::WhatsNew);
        Run(1);
        Part(UIPanelIds::WhatsNew, "Window/Read").Need<Button>().Click();
        Run(1);
        EXPECT_EQ(CurrencyService::MansionCurrency() - before, silver);
        EXPECT_EQ(Save().WhatsNewSeenVersions.size(), 1u);
    }
}

// News may come up by themselves, but only after the celebration and while no other panel is open.
// If one is, they wait and appear soon after it has been closed.
TEST_F(CityPlayTest, NewsWaitUntilAVictoryIsCelebratedAndThePlayerHasTime)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    Run(2);
    ClaimCases();
    auto newsAreOpen = [&] { return panels.PanelIsActive(UIPanelIds::WhatsNew); };
    for (const bool hasTime : {true, false})
    {
        Save().WhatsNewSeenVersions.clear();
        CityOverviewService::CityScene()->ShowBlockWon(Building(0));
        // Three seconds lie within the celebration, and the five that follow reach beyond it.
        Run(3);
        EXPECT_FALSE(newsAreOpen()) << "the house is being celebrated";
        if (!hasTime)
            panels.Show(UIPanelIds::Inventory);
        Run(5);
        EXPECT_EQ(newsAreOpen(), hasTime);
        // Makes way for the news in the second round. In the first the inventory was not opened,
        // and the news must simply stay.
        panels.Hide(UIPanelIds::Inventory);
        Run(2);
        EXPECT_TRUE(newsAreOpen());
        // BackRequested returns something that can be called, hence the two pairs of brackets.
        // Going back closes the news, so the next round starts without them.
        Input::BackRequested()();
        Run(1);
    }
}
