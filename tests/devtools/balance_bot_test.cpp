/*
 * Runs the automated player inside a Program of the test's own process, where GameTest's Run and
 * RunUntil let game time pass. RunBalanceBot starts him, and FSM_BalanceBot shows his current task
 * and his past actions, the newest in front. Other tests use single parts of him: his finger, his
 * diary, his choices by weight and his knowledge of missions. His switches are static and outlive
 * a Program, so they are cleared between runs.
 */
#include "engine/core/random.h"
#include "engine/device/app_focus.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/balance_bot_service.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/devtools/balance_bot/mission_queries.h"
#include "game/framework/events/event_manager.h"
#include "game/missions/mission_events.h"
#include "game/missions/mission_tables.h"
#include "game/state/data_profile.h"
#include "game/state/save_text.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"

// The automated player inside of a running game.
class BalanceBotTest : public GameTest
{
protected:
    BalanceBotTest()
    {
        RunUntil([&] { return IsInCity(); });
    }
    ~BalanceBotTest() override
    {
        // The program goes first, so nothing of it still runs when the switches change.
        program.reset();
        Forget();
    }
    static void Forget()
    {
        BalanceBot::IsBalanceBotRunning = BalanceBot::UseExistingSave = BalanceBot::UseAutoSave = false;
    }

    // What a tap ends with
    std::string Try(const Task<>& tap)
    {
        // Gives the tap up to 15 seconds of game time. Result then throws whatever ended it, and
        // an empty text means that it succeeded.
        for (int second = 0; second < 15 && !tap.IsDone(); ++second)
            Run(1);
        try
        {
            tap.Result();
        }
        catch (const std::exception& error)
        {
            return error.what();
        }
        return "";
    }
    static int Businesses() { return CityOverviewService::cityData().PurchasedBuildingsCount(); }
};

TEST_F(BalanceBotTest, WhatAPlayerCantPressHeCantEither)
{
    // A function rather than a task, because each try needs a new tap.
    const auto tapSettings = [] { return Finger::Tap(UIPanelIds::HUD, "TransitionMultiple"); };
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    EXPECT_EQ(Try(tapSettings()), "");
    EXPECT_TRUE(panels.PanelIsActive(UIPanelIds::Account_Settings));
    panels.Hide(UIPanelIds::Account_Settings);
    Run(1);

    panels.ShowInfoPopup("Save_Failed_Title", "Save_Failed_Body");
    const std::string covered = Try(tapSettings());
    // The message has to name what lies on top, so that a stuck run can be understood from its
    // log.
    EXPECT_NE(covered.find("'TransitionMultiple' of HUD is covered by '"), covered.npos) << covered;
    EXPECT_NE(covered.find("Info"), covered.npos) << covered;
    panels.Hide(UIPanelIds::Info);
    Run(1);

    SceneObject& button = *panels.GetPanel(UIPanelIds::HUD).GetObject().FindChild("Menu");
    button.Need<Button>().SetInteractable(false);
    EXPECT_NE(Try(tapSettings()).find("is switched off"), std::string::npos);
    // The button is still switched off, but now the message has to say that it is hidden.
    button.SetActive(false);
    EXPECT_NE(Try(tapSettings()).find("is hidden"), std::string::npos);
}

TEST_F(BalanceBotTest, HeBeginsARunInARunningGameAndLeavesThePlayersSaveAlone)
{
    // A mark to know the person's save by: it is missing while he plays and back after the
    // restart.
    SaveGameService::SaveData().cityArea = "Harbour";
    SaveGameService::SaveGame();
    Run(1);
    Service::Get<BalanceBotService>().RunBalanceBot(BalaceBotSettingsData::Load("usual"));
    // His run begins with a new game, so the city has to come up again.
    RunUntil([this] { return IsInCity(); });
    // He has to go on without the focus.
    AppFocus::Set(false); // the person looks at another window
    RunUntil([] { return Businesses() > 0; });
    EXPECT_EQ(SaveGameService::SaveData().cityArea, "");

    FSM_BalanceBot::ToggleState(); // he pauses
    // While he pauses, the newest action must keep this time; afterwards a later one has to
    // appear.
    const DateTime lastAction = FSM_BalanceBot::AsyncActionHistory.front().Time;
    Run(30);
    EXPECT_FALSE(FSM_BalanceBot::isRunningAsyncTask());
    EXPECT_EQ(FSM_BalanceBot::AsyncActionHistory.front().Time, lastAction);
    FSM_BalanceBot::ToggleState();
    RunUntil([&] { return FSM_BalanceBot::AsyncActionHistory.front().Time > lastAction; });

    program.reset();
    // Cleared between the two programs, so that the new one starts for a person.
    Forget();
    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_EQ(SaveGameService::SaveData().cityArea, "Harbour");
    EXPECT_EQ(Businesses(), 0);
    EXPECT_EQ(log.Errors(), "");
}

// His clock was his own: for the person it was saved just now.
TEST_F(GameTest, WhoeverOpensTheAutomatedPlayersFolderGoesOnWithHisGame)
{
    // Stopped before its folder is replaced, so the old program can't write into the new one.
    program.reset();
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/SaveData");
    std::filesystem::copy(SOURCE_FOLDER "/tests/devtools/saves/old_foundry.data", folder + "/SaveData/default.data");
    untilNoon = 0; // no time passes
    Start();
    RunUntil([&] { return IsInCity(); });
    UserCoreData& save = SaveGameService::SaveData();
    // Cities count from 0, so this is the fifth.
    EXPECT_EQ(save.CityData.CityIndex, 4);
    // His save as it is stored, to compare with the one that the person got from it.
    const UserCoreData his =
        SaveText::Read(SaveText::Profile()->ReadKeyedString(SaveText::balanceBotKey), SaveText::balanceBotKey);
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    const std::int64_t claimed = his.mansionRooms.find(MansionRoomType::Garden)->second.lastClaimTicks;
    // Compares spans, not dates: what he claimed 30 minutes before closing must now lie 30 minutes
    // back. Two minutes are allowed for the start.
    EXPECT_NEAR((now - DateTime{save.mansionRooms[MansionRoomType::Garden].lastClaimTicks}).TotalMinutes(),
                TimeSpan{his.AppCloseTime_Ticks - claimed}.TotalMinutes(), 2);
    // The time played is a length and not a date, so it stays as it was.
    EXPECT_NEAR(TimeSpan{save.TotalPlayTimeTicks}.TotalMinutes(), TimeSpan{his.TotalPlayTimeTicks}.TotalMinutes(), 2);
    // Leaves time for the panel with offline earnings to appear, if it were going to.
    Run(3);
    EXPECT_FALSE(Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::OfflineEarnings));
}

TEST_F(BalanceBotTest, HisDiaryTellsAMissionAsAPlayerReadsIt)
{
    // Set by hand, as no run is started here; the fixture clears it again.
    BalanceBot::IsBalanceBotRunning = true;
    const std::vector<MissionRef> missions = MissionTables::Read(7, CityTables::Load().at(7)).missions;
    // Looks for the mission by its text, so the order of the table may change.
    const auto earn = std::ranges::find_if(missions, [](const MissionRef& mission)
                                           { return mission->Description.locId == LocID("Mission_Earn"); });
    ASSERT_NE(earn, missions.end());
    EventManager::Fire(Missions::Events::Claimed{*earn}, std::string("test"));
    EXPECT_TRUE(log.Has(Severity::Info, "'Earn 4 h of income' for Gold"));
}

TEST(ProbabilityActions, FollowTheirWeights)
{
    using enum ProbabilityActionType;
    // Where all weights are 0 there is nothing to choose.
    ProbabilityActionGroup none({{BuyCards, 0}, {BuyTokens, 0}});
    EXPECT_EQ(none.CurrentProbabilityActionType, Invalid);
    for (const auto& [place, chosen] :
         {std::pair(0.0, BuyCards), {0.24, BuyCards}, {0.26, BuyTokens}, {0.99, BuyTokens}})
    {
        // Replaces chance by a fixed place between 0 and 1. With weights 1, 0 and 3 the first
        // takes the places up to 0.25 and the last the rest: 0.24 of 4 is 0.96 and falls to the
        // cards, 0.26 is 1.04 and falls to the tokens. The weight 0 is passed over.
        const FixedRandom luck({place});
        EXPECT_EQ(ProbabilityActionGroup({{BuyCards, 1}, {BuyBriefcase_Free, 0}, {BuyTokens, 3}})
                      .CurrentProbabilityActionType,
                  chosen);
        // A chance of 25 holds at 0.24 and no longer at 0.26; one of 100 holds even at 0.99.
        EXPECT_EQ(ProbabilityActionSingle(25).CanPerformAction(), place <= 0.25);
        EXPECT_TRUE(ProbabilityActionSingle(100).CanPerformAction());
    }
}

TEST_F(BalanceBotTest, WhatDoesntEndIsEndedAfterTwoMinutes)
{
    Service::Get<BalanceBotService>().RunBalanceBot(BalaceBotSettingsData::Load("usual"));
    // Waits for a moment between two tasks, so that the endless one doesn't meet another.
    RunUntil([] { return Businesses() > 0 && !FSM_BalanceBot::isRunningAsyncTask(); });
    FSM_BalanceBot::RunAsyncTask(Errands::WaitFor("better times", [] { return false; }), "Wait");
    // 115 seconds are within the two minutes, and the 10 that follow go beyond them.
    Run(115);
    EXPECT_TRUE(FSM_BalanceBot::isRunningAsyncTask());
    Run(10);
    EXPECT_TRUE(log.Has(Severity::Error, "'Wait' took the automated player more than two minutes. At last he waited "
                                         "for better times"));
    // Ending the task doesn't end the run: he has to move on to something else.
    RunUntil([] { return FSM_BalanceBot::AsyncActionHistory.front().TaskName != "Wait"; });
}

TEST_F(BalanceBotTest, AnErrorEndsHisRunWithAPicture)
{
    // The fixture's program has to be gone before its folder is removed.
    program.reset();
    ProgramOptions options{.headless = true, .dataFolder = folder + "/his", .bot = {.profile = "usual"}};
    std::filesystem::remove_all(folder);
    program = std::make_unique<Program>(options);
    // Sixty seconds of play, so that the error meets him in the middle of a run.
    for (int i = 0; i < 600; ++i)
        program->Step(0.1);
    Log::Error("The vault is empty");
    testing::internal::CaptureStdout();
    // Run comes back by itself, with 1, because of the logged error.
    EXPECT_EQ(program->Run(), 1);
    EXPECT_NE(testing::internal::GetCapturedStdout().find("He stopped at an error"), std::string::npos);
    EXPECT_TRUE(std::filesystem::exists(folder + "/his/stuck.png"));
}

TEST(MissionQueries, TheAutomatedPlayerKnowsWhatAllCitiesAskFor)
{
    const std::vector<CitySettings> cities = CityTables::Load();
    // Without any cities the loop would check nothing and still pass.
    ASSERT_FALSE(cities.empty());
    for (size_t i = 0; i < cities.size(); ++i)
        for (const MissionRef& mission : MissionTables::Read(int(i), cities[i]).missions)
            EXPECT_FALSE(MissionQueries::Of(*mission).empty())
                << "No query serves " << mission->AnalyticsID() << ": add its kind to mission_queries.cpp";
}
