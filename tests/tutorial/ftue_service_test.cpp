/*
 * Checks how lessons begin, go on, are interrupted and count as had. Teach installs lessons whose
 * ids are their places in the list, so HasHad("0") asks about the first. Lessons made with Lesson
 * or Begin start on the event "Go", while those of QuietCityTest name no event and start by
 * themselves once the city has been quiet for a while. What a player has had is kept in the save,
 * which the tests clear or fill by hand, and time passes only through Run, so the seconds in each
 * test decide what it proves.
 */
#include "engine/scene/animation_controller.h"
#include "engine/ui/canvas_group.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/narrative/narrative_controller.h"
#include "game/records/game_events.h"
#include "game/state/time_service.h"
#include "game/ui/panels/doorman.h"
#include "tests/tutorial/lesson_test.h"

using FTUEServiceTest = LessonTest;

// What may begin

TEST_F(FTUEServiceTest, EachRequirementLooksAtWhatThePlayerHasDone)
{
    // Its event is never fired. It only gives the FtueComplete case a lesson with the id 0 to
    // complete.
    Teach({R"({ "TriggerEvent": "PreShootout" })"});
    // Adds one new element of whatever the list's pointers hold. The type is taken from front()
    // inside decltype, which is never evaluated, so the list may be empty.
    auto own = [](auto& things) { things.push_back(std::make_shared<std::decay_t<decltype(*things.front())>>()); };
    // The order matters, since all cases share one save. The weapon added for TotalWeaponsAssigned
    // is still there for TotalWeaponsOwned, which asks for 2 and so needs just one more. The perks
    // work the same way.
    const struct
    {
        const char* requirement;
        std::function<void()> deed;
    } cases[] = {
        {R"({ "type": "Mission", "missionGuid": "103" })",
         [] { CityOverviewService::cityData().completeMissions.insert("103"); }},
        {R"({ "type": "MissionMet", "missionGuid": "101" })",
         []
         {
             Service::Get<CityOverviewService>().PurchaseBuilding(
                 *CityOverviewService::CityScene()->PurchasableBuildings().front());
         }},
        {R"({ "type": "FtueComplete", "ftue": "0" })", [] { Lessons().CompleteFTUE(Lessons().AllFTUE().front()); }},
        {R"({ "type": "TotalWeaponsAssigned" })", [&] { own(Save().weapons); }},
        {R"({ "type": "TotalWeaponsOwned", "minAmount": 2 })", [&] { own(Save().weapons); }},
        {R"({ "type": "TotalPerksAssigned" })", [&] { own(Save().perks); }},
        {R"({ "type": "TotalPerksOwned", "minAmount": 2 })", [&] { own(Save().perks); }},
        {R"({ "type": "LifetimeWeaponsAssigned", "minAmount": 2 })", [] { Save().lifetimeEquippedWeapons = 3; }},
        {R"({ "type": "LifetimePerksAssigned" })", [] { Save().lifetimeEquippedPerks = 1; }},
        {R"({ "type": "CityIndex", "minimumCityIndex": 1 })", [] { Save().CityData.CityIndex = 1; }},
        {R"({ "type": "RoomLevel", "room": "Armory", "minAmount": 2 })",
         [] { Save().mansionRooms[MansionRoomType::Armory].level = 2; }},
    };
    // At 2 the LifetimeWeaponsAssigned case, with a minAmount of 2, must still fail, and its deed
    // sets 3. This count has to go beyond the amount, where the owned weapons only have to reach
    // it.
    Save().lifetimeEquippedWeapons = 2;
    for (const auto& test : cases)
    {
        const auto requirement = FromJson<FTUE_Trigger>(Json::Parse(test.requirement));
        EXPECT_FALSE(requirement.IsPassed()) << test.requirement;
        test.deed();
        EXPECT_TRUE(requirement.IsPassed()) << test.requirement;
    }
    Save().CityData.CityIndex = 0;
}

TEST_F(FTUEServiceTest, TheFirstThatHeNeedsBeginsAndWhatHeKnowsIsOver)
{
    const std::string waits = R"({ "Type": "WaitForEventID", "until": ["Never"] })";
    // Lesson 0 lacks its city, 1 is skipped and so counts as had, and 2 begins and waits for an
    // event that never comes. 3 could begin but finds 2 running. 4 needs 5, which has no steps and
    // is over as soon as "Go" is heard, too late for 4 until the second "Go".
    Teach({Lesson(waits, R"("StartRequirements": [{ "type": "CityIndex", "minimumCityIndex": 9 }], )"),
           Lesson(waits, R"("SkipRequirements": [{}], )"), // an empty rule always holds
           Lesson(waits, R"("StartRequirements": [{}], )"), Lesson(waits),
           Lesson("", R"("StartRequirements": [{ "type": "FtueComplete", "ftue": "5" }], )"), Lesson("")});
    Fire("Go");
    EXPECT_FALSE(HasHad("0"));
    EXPECT_TRUE(HasHad("1"));
    EXPECT_TRUE(Lessons().FTUERunning());
    EXPECT_FALSE(HasHad("2"));
    EXPECT_TRUE(HasHad("5")) << "it only had to hear the event, whatever runs";
    EXPECT_FALSE(HasHad("4")) << "that was none when the event came";
    Fire("Go");
    EXPECT_TRUE(HasHad("4"));
    // Ended by this event, a lesson counts as had. CancelAllActiveFTUE, used further down, leaves
    // it to come again.
    Fire("CancelAllFtueEvent");
    EXPECT_TRUE(HasHad("2"));
    EXPECT_FALSE(HasHad("3")) << "one at a time";
}

TEST_F(FTUEServiceTest, OldSavesKnowLessonsByTheirIds)
{
    Teach({R"({ "TriggerEvent": "Mansion", "LegacyId": "SHOOTOUT_INTRO" })",
           R"({ "TriggerEvent": "Mansion", "LegacyId": "MANSION_INTRO" })", R"({ "TriggerEvent": "Mansion" })"});
    // One old list holds enum numbers and the other hashes of the names, and both must find their
    // lesson. The -1 fits none: the lesson without a LegacyId must not be taken for it.
    Save().CompletedFTUEs = std::vector{int(FTUE_ID::MANSION_INTRO), -1};
    Save().CompletedDynamicFTUEs = std::vector{AnimationHash("SHOOTOUT_INTRO")};
    EventManager::Fire(UserLoggedInEvent{}, "a test");
    EXPECT_TRUE(HasHad("0") && HasHad("1"));
    EXPECT_FALSE(HasHad("2"));
    // Both lists are emptied once they have been carried over to the new ids.
    EXPECT_FALSE(Save().CompletedFTUEs || Save().CompletedDynamicFTUEs);
}

TEST_F(FTUEServiceTest, WhoWasInterruptedGoesOnAtTheSavePoint)
{
    std::vector<std::string> reports;
    EventManager::Listen<FTUEEvent>(
        [&](const FTUEEvent& event)
        { reports.push_back(Format("{0}{1}{2}", event.FTUEID, event.FTUEIndex, event.FTUEStatus.substr(0, 1))); });
    // Step b is disabled: it reports nothing but keeps its index, so c is 2 and d is 3.
    const std::string steps = R"({ "AnalyticEventName": "a" }, { "AnalyticEventName": "b", "disabled": true },
        { "AnalyticEventName": "c", "isSavePoint": true, "dependencies": [0], "Type": "WaitForEventID", "until": ["Next"] },
        { "AnalyticEventName": "d", "Type": "WaitForEventID", "until": ["Next"] })";
    Begin(steps);
    Fire("Next");
    EXPECT_EQ(reports, (std::vector<std::string>{"a0S", "a0C", "c2S", "c2C", "d3S"}));
    // This stops the lesson during d, which is no save point. So it goes on from c, the last one
    // reached, and first repeats step 0, on which c depends.
    Lessons().CancelAllActiveFTUE();
    EXPECT_FALSE(HasHad("0"));
    reports.clear();
    Fire("Go");
    EXPECT_EQ(reports, (std::vector<std::string>{"a0S", "a0C", "c2S"})) << "what it builds on comes again";
    Fire("Next");
    Fire("Next");
    EXPECT_TRUE(HasHad("0"));
    EXPECT_EQ(reports.back(), "d3C");
    EXPECT_TRUE(Save().RunningFtueGuids.empty());
}

TEST_F(FTUEServiceTest, AnotherPlaceInterruptsAndAFailureIsNotOfferedAgain)
{
    Begin(R"({ "Type": "CameraFocus", "CameraFocusPoint": "Nowhere" })");
    // A step that fails ends its lesson as had, or it would be offered and fail again each time.
    EXPECT_TRUE(HasHad("0"));
    EXPECT_TRUE(log.Has(Severity::Error, "FTUE 0(0) failed with error: Could not find the target"));

    Save().CompletedFtueGuids.clear();
    Begin(R"({ "Type": "WaitForEventID", "until": ["Next"] })");
    // Entering the current state again is enough to count as a change of place, without leaving
    // it. The lesson stops, isn't had, and starts again at the next "Go".
    GameFSM::FSM().onStateEntered(*GameFSM::FSM().CurrentState());
    Run(0.05);
    EXPECT_FALSE(Lessons().FTUERunning() || HasHad("0"));
    Fire("Go");
    EXPECT_TRUE(Lessons().FTUERunning());
}

// The first run may still be at work when the next one begins.
TEST_F(FTUEServiceTest, OneThatBeginsAgainAtOnceIsNotEndedByItsFirstRun)
{
    int runs = 0;
    EventManager::Listen("Again",
                         [&]
                         {
                             // The second run fires the same event, so without this return it
                             // would cancel and start itself forever.
                             if (++runs > 1)
                                 return;
                             // All this happens inside the first run's own step. When that run
                             // gets control back, it must not mark the lesson as had or stop the
                             // second run, which by then waits for "Next".
                             Lessons().CancelAllActiveFTUE();
                             Lessons().TryRunFTUE("0");
                         });
    Begin(
        R"({ "Type": "FireEventID", "FireEventID_EventID": ["Again"] }, { "Type": "WaitForEventID", "until": ["Next"] })");
    EXPECT_EQ(runs, 2);
    EXPECT_TRUE(Lessons().FTUERunning());
    EXPECT_FALSE(HasHad("0"));
}

// It comes when he has bought or fought something since, and some minutes have passed.
TEST_F(FTUEServiceTest, WhoHasLookedElsewhereGetsASecondChance)
{
    for (const bool looksElsewhere : {true, false})
    {
        Save().CompletedFtueGuids.clear();
        Teach({Lesson(R"({ "points": "Test/Menu" })", R"("again": "second", )")});
        Fire("Go");
        Run(0.3);
        // Cancelling makes the lesson had but keeps its second chance open. Tapping the target
        // closes both, so "0 again" is had as well.
        if (looksElsewhere)
            Fire("CancelAllFtueEvent");
        else
            Tap(UIPanelIds::HUD, "Menu");
        Run(0.1);
        EXPECT_TRUE(HasHad("0"));
        EXPECT_EQ(HasHad("0 again"), !looksElsewhere);
        auto comesAgain = [&]
        {
            Fire("Go");
            return Lessons().FTUERunning();
        };
        Service::Get<TimeService>().SkipTime(TimeSpan::FromMinutes(4), false);
        EXPECT_FALSE(comesAgain()) << "he hasn't done anything else";
        // Four minutes have already passed, so the clock is set to now. That way the deed alone is
        // tried first, and then the deed together with the time.
        Save().LastLessonTime_Ticks = Service::Get<TimeService>().TimeUTC().ticks;
        ++Save().shootoutTotal;
        EXPECT_FALSE(comesAgain()) << "at once";
        Service::Get<TimeService>().SkipTime(TimeSpan::FromMinutes(4), false);
        EXPECT_EQ(comesAgain(), looksElsewhere);
    }
}

TEST_F(FTUEServiceTest, ReportsNameWhatWasSeen)
{
    std::vector<std::string> reports;
    EventManager::Listen<FTUEEvent>(
        [&](const FTUEEvent& event)
        { reports.push_back(Format("{0}/{1}{2}", event.FTUEID, event.FTUEIndex, event.FTUEStatus.substr(0, 1))); });
    // The first step finds no target and the second shows nothing, so neither is reported. The
    // reports begin with index 2 and, as no AnalyticEventName is given, carry the lesson's id. The
    // 1.5 seconds cover the search and the wait.
    Begin(R"({ "points": "Nowhere" }, { "Type": "WaitForSeconds" }, { "points": "Test/Menu" })");
    Run(1.5);
    EXPECT_EQ(reports, std::vector<std::string>{"0/2S"});
    Tap(UIPanelIds::HUD, "Menu");
    Run(0.1);
    EXPECT_EQ(reports.back(), "0/2C");
    EXPECT_EQ(reports.size(), 2u);
}

TEST_F(FTUEServiceTest, NobodyTeachesTheAutomatedPlayer)
{
    Teach({Lesson(R"({ "Type": "WaitForEventID", "until": ["Next"] })")});
    BalanceBot::IsBalanceBotRunning = true;
    Fire("Go");
    EXPECT_FALSE(Lessons().FTUERunning());
    // A static flag, which would otherwise keep lessons from starting in later tests.
    BalanceBot::IsBalanceBotRunning = false;
}

TEST_F(FTUEServiceTest, WhatFadesFromTheHudIsNoAnswer)
{
    SceneObject& menu = Part(UIPanelIds::HUD, "Menu");
    auto& group = menu.Need<CanvasGroup>();
    for (const bool stays : {true, false})
    {
        group.interactable = stays;
        // Empties the targets, so that the count shows whether this answer was taken: 1 while the
        // group is interactable, 0 when it isn't.
        PNL_Darkenator::SetDarkenatorTargets({});
        ILessons::Answer(&menu);
        EXPECT_EQ(PNL_Darkenator::DarkenatorTargets().size(), size_t(stays));
    }
}

// When the city is quiet

class QuietCityTest : public LessonTest
{
protected:
    // The listener counts each time a lesson asks, and answers only while isThere is set. A test
    // can so tell a lesson that didn't ask from one that got no answer.
    QuietCityTest()
    {
        Teach({calm});
        auto answer = [this]
        {
            ++asked;
            if (isThere)
                ILessons::Answer(&Part(UIPanelIds::HUD, "Menu"));
        };
        EventManager::Listen("Question", answer);
    }

    bool isThere = false; // what lessons look for with "Question"
    int asked = 0;
    // Two steps on different screens: Menu is on the HUD, and tapping it opens the settings, where
    // Music is.
    const std::string calm = R"({ "Steps": [{ "points": "Test/Menu" }, { "points": "Test/Music" }] })";
};

TEST_F(QuietCityTest, ItBeginsWithAMomentInWhichHeMayDoSomethingElse)
{
    Run(1);
    // After a second the lesson runs and is noted in the save, but shows no arrow yet. A screen
    // opened in this time drops it without its being had, and it starts over when the screen has
    // closed.
    EXPECT_TRUE(Lessons().FTUERunning());
    EXPECT_FALSE(IsArrowShown());
    EXPECT_EQ(Save().RunningFtueGuids.size(), 1u);
    Panels().Show(UIPanelIds::Missions);
    Run(1);
    EXPECT_FALSE(Lessons().FTUERunning() || HasHad("0")) << "he hasn't had it";
    Panels().Hide(UIPanelIds::Missions);
    Run(4);
    EXPECT_TRUE(IsArrowShown());
}

TEST_F(QuietCityTest, TheArrowGoesWithHimAndBeginsAnewWhereHeTurnsBack)
{
    Run(4);
    ASSERT_TRUE(IsArrowShown());
    Tap(UIPanelIds::HUD, "Menu");
    Run(1);
    EXPECT_TRUE(IsOpen(UIPanelIds::Account_Settings));
    EXPECT_TRUE(IsArrowShown());
    Tap(UIPanelIds::Account_Settings, "Window/Content/Music/Switch");
    Run(0.5);
    EXPECT_TRUE(HasHad("0"));
    EXPECT_FALSE(IsArrowShown());
    Panels().Hide(UIPanelIds::Account_Settings);

    Save().CompletedFtueGuids.clear();
    Run(4);
    ASSERT_TRUE(IsArrowShown());
    // Opened without a tap on Menu, the settings still bring the arrow on to Music. When they
    // close again, that target is gone: the lesson is dropped, not had, and begins anew within
    // five seconds.
    Panels().Show(UIPanelIds::Account_Settings); // by a way of his own
    Run(2);
    EXPECT_TRUE(IsArrowShown()) << "it waits for him further on";
    Panels().Hide(UIPanelIds::Account_Settings);
    Run(2);
    EXPECT_FALSE(HasHad("0") || IsArrowShown() || IsOpen(UIPanelIds::Darkenator));
    Run(3);
    EXPECT_TRUE(IsArrowShown());
}

TEST_F(QuietCityTest, WhoeverLooksAtAScreenFindsTheArrowAgain)
{
    auto lookAtScreen = [&](float seconds)
    {
        Panels().Show(UIPanelIds::Missions);
        Run(seconds);
        Panels().Hide(UIPanelIds::Missions);
        Run(4);
    };
    // Each length starts from a fresh lesson. The short looks end while the lesson may still be
    // searching for its target, and the longest ends well after.
    for (const float seconds : {0.3f, 1.0f, 1.2f, 1.4f, 5.0f}) // it looks for its target for a while
    {
        Teach({calm});
        Run(4);
        ASSERT_TRUE(IsArrowShown());
        lookAtScreen(seconds);
        EXPECT_TRUE(IsArrowShown() && !HasHad("0")) << "after " << seconds << " seconds";
    }
}

TEST_F(QuietCityTest, HeSeesAnArrowThreeTimesAtMost)
{
    int timesSaid = 0;
    EventManager::Listen<NarrativeEvents::RequestNarrative>([&] { ++timesSaid; });
    for (const bool goesElsewhere : {false, true})
    {
        Save().CompletedFtueGuids.clear();
        Teach({R"({ "Steps": [{ "points": "Test/Menu", "line": "Tutorial_House" }] })", calm});
        timesSaid = 0;
        int times = 0;
        // Each round shows the arrow once and interrupts it, by a change of place or by a screen.
        // After the third the lesson counts as had and the loop ends with times at 3. The limit of
        // 10 only stops a lesson that would come forever.
        for (Run(4); !HasHad("0") && times < 10; ++times, Run(4))
        {
            EXPECT_TRUE(IsArrowShown());
            if (goesElsewhere)
                GameFSM::FSM().onStateEntered(*GameFSM::FSM().CurrentState());
            else
                Panels().Show(UIPanelIds::Missions);
            Run(2);
            Panels().Hide(UIPanelIds::Missions);
        }
        EXPECT_EQ(times, 3) << goesElsewhere;
        // The arrow comes three times, but its line is spoken only with the first two.
        EXPECT_EQ(timesSaid, 2) << goesElsewhere;
        EXPECT_EQ(Lessons().Progress(), "1, step 0") << "the next one has its turn";
    }
}

TEST_F(QuietCityTest, AnArrowWaitsBelowScreensForAMinute)
{
    isThere = true;
    Teach({R"({ "Steps": [{ "asks": "Question", "until": ["Never"] }] })"});
    Run(4);
    for (const bool isLate : {false, true})
    {
        EXPECT_TRUE(IsArrowShown());
        // In the first round the arrow is a few seconds old when the screen opens, and the lesson
        // survives. With 55 seconds more it passes the minute below the second screen and ends
        // there.
        Run(isLate ? 55 : 0);
        Panels().Show(UIPanelIds::Missions);
        Run(2);
        EXPECT_EQ(Lessons().FTUERunning(), !isLate);
        Panels().Hide(UIPanelIds::Missions);
        Run(2);
    }
}

TEST_F(QuietCityTest, WhatAnEventTeachesDoesntWaitForAQuietCity)
{
    isThere = true;
    Teach({R"({ "Steps": [{ "asks": "Question", "until": ["Never"], "line": "Tutorial_House" }] })",
           Lesson(R"({ "Type": "Dialogue", "line": "Tutorial_Debts" })")});
    Run(7);
    ASSERT_TRUE(IsArrowShown() && IsOpen(UIPanelIds::Narrative));
    // A lesson started by an event pushes aside one that the quiet city began, and replaces its
    // dialogue too. The one pushed aside isn't had and returns later with its arrow, but without
    // the line already shown.
    Fire("Go");
    Run(1);
    EXPECT_FALSE(IsArrowShown());
    EXPECT_EQ(NarrativeController::Instance()->CurrentDialogueScene()->GraphName(), "Tutorial_Debts");
    Panels().Hide(UIPanelIds::Narrative);
    Run(4);
    EXPECT_TRUE(HasHad("1") && !HasHad("0"));
    EXPECT_TRUE(IsArrowShown());
    EXPECT_FALSE(IsOpen(UIPanelIds::Narrative)) << "he has read it";
}

TEST_F(QuietCityTest, VisitorsWaitTenSecondsAtMost)
{
    bool isDue = false;
    Doorman::Expect(Visitor::News, {.isDue = [&] { return isDue; },
                                    .show =
                                        [&]
                                    {
                                        // Cleared first, so that the visitor comes only once.
                                        isDue = false;
                                        Panels().Show(UIPanelIds::Missions);
                                    }});
    Run(4);
    ASSERT_TRUE(IsArrowShown());
    // Due while an arrow is up, he is still waiting after four seconds and let in by eight. By
    // then the arrow has been there for less than ten.
    isDue = true;
    Run(4);
    EXPECT_TRUE(isDue && IsArrowShown());
    Run(4);
    EXPECT_TRUE(IsOpen(UIPanelIds::Missions));
    EXPECT_FALSE(IsArrowShown());
    Panels().Hide(UIPanelIds::Missions);
    Run(4);
    EXPECT_TRUE(IsArrowShown()) << "it comes back when he has gone";
}

TEST_F(QuietCityTest, WhatHeHasDoneMeanwhileIsNotTaught)
{
    Teach({R"({ "SkipRequirements": [{ "type": "LifetimePerksAssigned" }], "Steps": [{ "points": "Test/Menu" }] })"});
    Run(4);
    ASSERT_TRUE(IsArrowShown());
    // The rule for skipping is checked while the lesson runs, not only before it begins, so it
    // ends as had within half a second.
    Save().lifetimeEquippedPerks = 1;
    Run(0.5);
    EXPECT_TRUE(HasHad("0"));
    EXPECT_FALSE(IsArrowShown());
}

TEST_F(QuietCityTest, WhatWaitsForAnAnswerComesAgainWithHim)
{
    Teach({R"({ "waitsForAnswer": true, "Steps": [{ "asks": "Question" }] })"});
    Run(5);
    // It asked, got no answer and gave up without being had. Though the answer is there now, it
    // doesn't ask again until a place is entered, so asked stays 0.
    EXPECT_GT(asked, 0);
    EXPECT_FALSE(Lessons().FTUERunning() || HasHad("0"));
    isThere = true;
    asked = 0;
    Run(5);
    EXPECT_EQ(asked, 0) << "it leaves the others their turn";
    GameFSM::FSM().onStateEntered(*GameFSM::FSM().CurrentState());
    Run(4);
    EXPECT_TRUE(IsArrowShown());
    Tap(UIPanelIds::HUD, "Menu");
    Run(0.1);
    EXPECT_TRUE(HasHad("0"));
}

TEST_F(QuietCityTest, WhoeverHasSeenNoArrowHasntHadIt)
{
    for (const char* waits : {"true", "false"})
    {
        isThere = false;
        asked = 0;
        Teach({Format(R"({ "waitsForAnswer": {0}, "Steps": [{ "asks": "Question" }] })", waits)});
        // Stops right after the first question, so that the screen opens before any arrow was
        // seen. With either value of waitsForAnswer the lesson must then come back.
        RunUntil([&] { return asked > 0; });
        Panels().Show(UIPanelIds::Missions); // before anybody has answered
        Run(3);
        ++Save().shootoutTotal;
        Panels().Hide(UIPanelIds::Missions);
        isThere = true;
        Run(4);
        EXPECT_TRUE(IsArrowShown() && !HasHad("0")) << waits;
    }
}

TEST_F(QuietCityTest, ADeadLineTakesNoLessonFromHim)
{
    Run(4);
    ASSERT_TRUE(IsArrowShown());
    EventManager::FireGuarded(ConnectionInteruptEvent{}, {});
    // The lost connection opens its own panel over the city. The lesson treats it like any other
    // screen: it is dropped, not had, and comes again afterwards.
    Run(2);
    ASSERT_TRUE(IsOpen(UIPanelIds::Account_Disconnect));
    EXPECT_FALSE(IsArrowShown() || HasHad("0"));
    Panels().Hide(UIPanelIds::Account_Disconnect);
    Run(4);
    EXPECT_TRUE(IsArrowShown());
}

TEST_F(QuietCityTest, AfterAKillItBeginsAnew)
{
    const std::string dark = R"({ "Steps": [{ "points": "Test/Menu", "dark": true }] })";
    Teach({dark});
    RunUntil([] { return IsArrowShown(); });
    EXPECT_TRUE(TutorialState::IsScreenDark);
    KillAtEachFrame(
        [&]
        {
            // Read before Teach and Run, which start the lesson anew and would put its id back
            // into the save.
            const bool hadBegun = Save().RunningFtueGuids.contains("0");
            EXPECT_FALSE(TutorialState::IsScreenDark || IsOpen(UIPanelIds::Darkenator));
            // After the kill the lessons and the name of the target are set up again, as on a new
            // start. Whatever frame it was stopped at, nothing may be dark, the lesson may not
            // count as had, and its arrow has to return.
            Lessons().SetLessons({});
            Name("Test/Menu", UIPanelIds::HUD, "Menu");
            Teach({dark});
            EXPECT_FALSE(HasHad("0"));
            Run(4);
            EXPECT_TRUE(IsArrowShown());
            return hadBegun;
        });
}
