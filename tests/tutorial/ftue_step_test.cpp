/*
 * Plays short lessons written as JSON steps and checks what a step shows, what ends it and what is
 * left of it afterwards. A test hands its steps to Begin, lets game time pass with Run, and reads
 * the result from open panels, the arrow and the Darkenator's targets. Steps with "asks" fire the
 * event Question, which the fixture answers with whatever object the test has put into answer. A
 * lesson that has ended is remembered as had, so CompletedFtueGuids has to be cleared before a
 * finished one is played again within a test.
 */
#include "engine/draw/model.h"
#include "engine/scene/world.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_service.h"
#include "game/framework/start/game_scene.h"
#include "game/missions/mission_events.h"
#include "game/missions/mission_service.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_nodes.h"
#include "game/narrative/narrative_screen_handler.h"
#include "game/shootout/fight_events.h"
#include "game/state/flyout_service.h"
#include "game/tutorial/step_routines.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/screens/tutorial_pages.h"
#include "tests/tutorial/lesson_test.h"

class FTUEStepTest : public LessonTest
{
protected:
    FTUEStepTest()
    {
        EventManager::Listen<Shootout_PauseRequest>([this](const Shootout_PauseRequest& request)
                                                    { isFightHeld = request.paused; });
        EventManager::Listen("Question",
                             [this]
                             {
                                 // Counted before the answer is given, so a test can tell "nobody
                                 // was asked" from "asked, and answered with null".
                                 ++timesAsked;
                                 ILessons::Answer(answer);
                             });
    }

    // The object is inactive while its target gets the LookupString, so the name is already set
    // when activation comes. The position is off the origin, so an arrow left at zero wouldn't
    // pass for one that stands at the thing.
    static SceneObject& Thing(const std::string& name)
    {
        SceneObject& thing = World::Current().NewObject(name);
        thing.SetActive(false);
        thing.Add<UIHighlightTarget>().LookupString = name;
        thing.SetActive(true);
        thing.SetPosition({1, 2, 3});
        return thing;
    }
    // A cancelled lesson doesn't count as had: this stays false after CancelAllActiveFTUE.
    static bool IsOver() { return HasHad("0"); }

    bool isFightHeld = false;
    // Read at the moment of the question, so a test may change it while a step is running. Null
    // stands for a thing that nobody shows at present.
    SceneObject* answer = nullptr;
    int timesAsked = 0;
};

TEST_F(FTUEStepTest, EachTypeDoesItsThingAndEndsWhenItIsDone)
{
    // Not zero, so that the HighlightObject case can tell a highlight that was put back from one
    // that was merely switched off.
    Thing("Thing").Add<Model>().highlight = 0.5f;
    SceneObject& thing = *World::Current().FindObject("Thing");
    SceneObject& place = World::Current().NewObject("Place");
    place.Add<FTUE_Step_CameraControllerFocusPoint>().CameraFocusPoint = "Place";
    // Raised by hand once Place has its focus point, so that whoever gathers the points on this
    // signal finds it. That a city raises it by itself is checked in the next test.
    GameScene::OnSceneInit();
    auto& camera = *World::Current().Find<CameraController>();
    auto fire = [](const char* event) { return [event] { EventManager::Fire(event, "a test"); }; };
    auto arrow = [] { return World::Current().FindObject("world_arrow") != nullptr; };
    bool hasHeard = false;
    EventManager::Listen("Hear", [&] { hasHeard = true; });

    // The rows share one world and depend on their order. Thing is locked and then unlocked again
    // before the arrow and the highlight need it, Missions is opened before SwitchScreen leaves it
    // for the settings, which the row after closes, and the camera is focused before it is let go.
    const struct
    {
        const char* step;
        std::function<bool()> effect;     // right away
        std::function<void()> ends = {};  // none: it ends by itself
        std::function<bool()> stays = {}; // and so it is afterwards
    } cases[] = {
        {R"({})", [] { return true; }},
        {R"({ "Type": "ShowImage" })", [] { return true; }},
        {R"({ "Type": "ShowImage", "ImageDatas": [{ "Image": "icon_power", "Title": "Buy", "Description": "Buy" }] })",
         [] { return IsOpen(UIPanelIds::TutorialImages); }, [] { Panels().GetPanel<PNL_FTUE_Images>().UI_Next(); },
         [] { return !IsOpen(UIPanelIds::TutorialImages); }},
        {R"({ "Type": "FireEventID", "FireEventID_EventID": ["Hear"] })", [&] { return hasHeard; }},
        {R"({ "Type": "FireEventID", "FireEventID_EventID": ["Hear"], "until": ["Next"] })", [&] { return hasHeard; },
         fire("Next")},
        {R"({ "Type": "WaitForEventID", "until": ["One", "Other"] })", [] { return true; }, fire("Other")},
        {R"({ "Type": "Shootout_PauseRequest", "Paused": true }, { "Type": "WaitForEventID", "until": ["Next"] })",
         [&] { return isFightHeld; }, fire("Next"), [&] { return !isFightHeld; }},
        {R"({ "Type": "SetLockedStatus", "Darkenator_TargetObjectName": "Thing", "Locked": true })",
         [&] { return !thing.IsActive(); }},
        {R"({ "Type": "SetLockedStatus", "Darkenator_TargetObjectName": "Thing" })", [&] { return thing.IsActive(); }},
        {R"({ "Type": "SetScreenActivity", "SetScreenActivity_PanelID": "Missions/Missions", "SetScreenActivity_Activity": true })",
         [] { return IsOpen(UIPanelIds::Missions); }},
        {R"({ "Type": "SwitchScreen", "SwitchToScreen_From": "Missions/Missions", "SwitchToScreen_To": "Account/Settings" })",
         [] { return !IsOpen(UIPanelIds::Missions) && IsOpen(UIPanelIds::Account_Settings); }},
        {R"({ "Type": "SetScreenActivity", "SetScreenActivity_PanelID": "Account/Settings" })",
         [] { return !IsOpen(UIPanelIds::Account_Settings); }},
        {R"({ "Type": "CameraFocus", "CameraFocusPoint": "Place" })", [&] { return camera.HasFocus(); }},
        {R"({ "Type": "CameraFocus", "CameraFocusPoint": "Place", "FocusIn": false })",
         [&] { return !camera.HasFocus(); }},
        {R"({ "Type": "WaitForMissionComplete" })", [] { return true; },
         []
         {
             // Needs at least one active mission. Only the event is fired here, since the step
             // listens for the claim and not for the reward.
             const MissionRef mission = Service::Get<MissionService>().GetActiveMissions().front();
             EventManager::Fire(Missions::Events::Claimed{mission}, "a test");
         }},
        {R"({ "Type": "WorldSpaceArrow", "Darkenator_TargetObjectName": "Thing", "until": ["Next"] })",
         [&] { return arrow() && World::Current().FindObject("world_arrow")->Position() == thing.Position(); },
         fire("Next"), [&] { return !arrow(); }},
        {R"({ "Type": "HighlightObject", "Darkenator_TargetObjectName": "Thing", "until": ["Next"] })",
         [&] { return IsOpen(UIPanelIds::Darkenator) && thing.Need<Model>().highlight > 0.5f; }, fire("Next"),
         [&] { return !IsOpen(UIPanelIds::Darkenator) && thing.Need<Model>().highlight == 0.5f; }},
    };
    for (const auto& test : cases)
    {
        Save().CompletedFtueGuids.clear();
        Begin(test.step);
        EXPECT_TRUE(test.effect()) << test.step;
        // An empty ends means that the lesson must be over as soon as Begin returns, without a
        // frame in between. With ends set it must still be waiting, or the trigger below would
        // prove nothing.
        EXPECT_EQ(IsOver(), !test.ends) << test.step;
        if (test.ends)
            test.ends();
        Run(0.1);
        EXPECT_TRUE(IsOver()) << test.step;
        EXPECT_TRUE(!test.stays || test.stays()) << test.step;
    }
}

TEST_F(FTUEStepTest, EachCityAsksForItsCameraPoints)
{
    int scenes = 0;
    GameScene::OnSceneInit.Add([&] { ++scenes; });
    Service::Get<CityOverviewService>().SetCity(1);
    RunUntil([&] { return scenes > 0; });
    // The handler refers to the local counter, so it has to go before the test returns.
    GameScene::OnSceneInit.Clear();
}

TEST_F(FTUEStepTest, WaitsBeforeAndAfterLoseTheirFractions)
{
    // The waits become 0 and 1 while the 0.25 in the middle is kept, which makes 1.25 seconds. So
    // it isn't over at 1.1 but is at 1.3. Had the middle lost its fraction too, it would be over
    // at 1.0; with all fractions kept it would take 2.65.
    Begin(
        R"({ "StepBase_PreWaitTime": 0.9, "StepBase_PostWaitTime": 1.5, "Type": "WaitForSeconds", "WaitForSecond_SecondsToWait": 0.25 })");
    Run(1.1);
    EXPECT_FALSE(IsOver());
    Run(0.2);
    EXPECT_TRUE(IsOver());
}

TEST_F(FTUEStepTest, WhoIsAskedAnswersAndNobodyElsesAnswerCounts)
{
    answer = &Part(UIPanelIds::HUD, "Menu");
    Begin(R"({ "asks": "Question" })");
    Run(0.3);
    EXPECT_TRUE(IsArrowShown());
    Tap(UIPanelIds::HUD, "Menu");
    Run(0.1);
    EXPECT_TRUE(IsOver());
    // The tap reached Menu itself as well as the lesson, so the settings are put away before the
    // second half.
    Panels().Hide(UIPanelIds::Account_Settings);
    Run(1);

    answer = nullptr;
    Save().CompletedFtueGuids.clear();
    Begin(R"({ "asks": "Question" })");
    // An unanswered question is given up somewhere between 0.5 and 1.5 seconds. The lesson then
    // counts as had, and the log says what was missing.
    Run(0.5);
    EXPECT_FALSE(IsOver()) << "a screen may still be opening";
    EXPECT_FALSE(IsArrowShown());
    Run(1);
    EXPECT_TRUE(IsOver());
    EXPECT_TRUE(log.Has(Severity::Info, R"(nobody shows ["Question"])"));
}

TEST_F(FTUEStepTest, TheAnswerFollowsWhomHeChooses)
{
    answer = &Part(UIPanelIds::HUD, "Menu");
    Begin(R"({ "asks": "Question", "until": ["Next"] })");
    Run(0.3);
    answer = &Part(UIPanelIds::HUD, "Missions");
    // The step asks again on this event. The new answer replaces the old one instead of joining
    // it, hence the single target, and the step itself goes on waiting for Next.
    EventManager::Fire("OnChoiceChanged", "a test");
    Run(0.5);
    ASSERT_EQ(PNL_Darkenator::DarkenatorTargets().size(), 1u);
    EXPECT_EQ(&PNL_Darkenator::DarkenatorTargets()[0]->GetObject(), answer);
    EXPECT_FALSE(IsOver());
}

// He may be on his way over the map.
TEST_F(FTUEStepTest, NothingBeginsUnderAFinger)
{
    answer = &Part(UIPanelIds::HUD, "Menu");
    Input::TouchDown(0, {900, 500});
    Begin(R"({ "asks": "Question", "line": "Tutorial_Guns" })");
    // Longer than the time after which an unanswered question is given up, so the finger holds
    // back the question itself and not just the arrow.
    Run(3);
    EXPECT_EQ(timesAsked, 0) << "whoever answers may move the camera";
    Input::TouchUp(0);
    Run(0.5);
    EXPECT_TRUE(IsArrowShown() && IsOpen(UIPanelIds::Narrative));
    Panels().Show(UIPanelIds::Missions);
    Run(1);
    EXPECT_FALSE(IsOpen(UIPanelIds::Narrative)) << "his words would hang over the screen";
}

TEST_F(FTUEStepTest, AStepWithoutItsTargetShowsNothingAndTheNextOneComes)
{
    Begin(R"({ "points": "Nowhere", "dark": true }, { "points": "Test/Menu" })");
    // The first step asks for darkness but has no target. Neither the dark nor the hold on the
    // fight may come before a target is found, or he would sit before a black screen with nothing
    // to tap.
    Run(0.5);
    EXPECT_FALSE(TutorialState::IsScreenDark || isFightHeld || IsOpen(UIPanelIds::Darkenator));
    Run(1);
    EXPECT_TRUE(IsArrowShown());
}

// However it ends, the fight goes on and it gets light.
TEST_F(FTUEStepTest, AFightIsHeldOnlyAsLongAsSomethingIsLit)
{
    // These are all different ways out of the same step, and they must leave the same state
    // behind. The last one enters the current state once more, which is enough to count as a
    // change of place.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"what it waits for", [] { EventManager::Fire("Next", "a test"); }},
        {"a cancelled lesson", [] { Lessons().CancelAllActiveFTUE(); }},
        {"a target that is gone", [] { EventManager::Fire("CancelAllFtueEvent", "a test"); }},
        {"the end of the fight", [] { EventManager::Fire("OnShootoutLost", "a test"); }},
        {"another place", [] { GameFSM::FSM().onStateEntered(*GameFSM::FSM().CurrentState()); }}};
    answer = &Part(UIPanelIds::HUD, "Menu");
    for (const auto& [name, end] : ends)
    {
        // Some of these ends may leave the lesson as had, and then the next round couldn't begin.
        Save().CompletedFtueGuids.clear();
        Begin(R"({ "asks": "Question", "dark": true, "until": ["Next"] })");
        Run(0.3);
        EXPECT_TRUE(isFightHeld && TutorialState::IsScreenDark) << name;
        end();
        Run(0.5);
        EXPECT_FALSE(isFightHeld || TutorialState::IsScreenDark || IsOpen(UIPanelIds::Darkenator)) << name;
        EXPECT_FALSE(Lessons().FTUERunning()) << name;
    }
}

TEST_F(FTUEStepTest, ItsLineEndsWithItButAStoryGoesOn)
{
    answer = &Part(UIPanelIds::HUD, "Menu");
    const std::string step = R"({ "asks": "Question", "line": "Tutorial_Cafe" })";
    Begin(step);
    Run(0.5);
    EXPECT_TRUE(IsOpen(UIPanelIds::Darkenator) && IsOpen(UIPanelIds::Narrative));
    // The lesson's own line doesn't make him busy, though the narrative panel is open. The story
    // further down does.
    EXPECT_TRUE(Service::Get<Doorman>().PlayerIsFree());
    Lessons().CancelAllActiveFTUE();
    Run(0.5);
    EXPECT_FALSE(IsOpen(UIPanelIds::Narrative));

    // Nothing is cleared before this second beginning, because the first one was cancelled and so
    // isn't remembered.
    Begin(step);
    Run(0.5);
    const Ref<NarrativeGraph> story = NarrativeGraph::OfLine("Tutorial_House");
    // The story takes over the panel that the lesson's line was using. The lesson has to end
    // without closing it, which is why both the panel and the current scene are checked.
    EventManager::Fire(NarrativeEvents::RequestNarrative{story, &Panels()}, "a test");
    EXPECT_FALSE(Service::Get<Doorman>().PlayerIsFree());
    Run(2);
    EXPECT_FALSE(Lessons().FTUERunning() || IsArrowShown());
    EXPECT_TRUE(IsOpen(UIPanelIds::Narrative));
    EXPECT_EQ(NarrativeController::Instance()->CurrentDialogueScene(), story);
}

TEST_F(FTUEStepTest, OthersMaySpeakToo)
{
    Begin(R"({ "Type": "Dialogue", "NarrativeGraph": [
        "Tutorial_Cafe", { "speaker": "Fontaine", "mood": "Happy", "text": "Tutorial_House" }] })");
    Run(0.5);
    // Lesson 0 is still at its first step: both lines belong to one step.
    EXPECT_EQ(Lessons().Progress(), "0, step 0");
    std::string speakers;
    // Twenty taps are a bound against hanging, not an expected number.
    for (int tap = 0; tap < 20 && !IsOver(); ++tap)
    {
        // A speaker is added only if the list doesn't end with him already, so a node that stays
        // for several taps counts once. An empty id adds nothing, as any string ends with the
        // empty one.
        for (const auto& node : NarrativeController::Instance()->CurrentNodes())
            if (const auto line = node.As<DialogueNode>(); line && !speakers.ends_with(line->speaker.speakingActorId))
                speakers += " " + line->speaker.speakingActorId;
        EventManager::Fire(NarrativeContinueEvent{}, "a test");
        Run(0.5);
    }
    EXPECT_TRUE(IsOver());
    EXPECT_EQ(speakers, " Fontaine");
    EXPECT_EQ(Lessons().Progress(), "");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(FTUEStepTest, TheScreenIsCoveredOnlyWhileRewardsFly)
{
    for (const bool isCancelled : {false, true})
    {
        Save().CompletedFtueGuids.clear();
        EventManager::Fire(FlyoutService::FlyoutEvent_RequestPlay{FlyoutTargets::Soft, 3}, "a test");
        // Just long enough for the rewards to set out, so that the lesson begins while they are in
        // the air.
        Run(0.05);
        Begin(R"({ "Type": "Dialogue", "line": "Tutorial_Cafe", "shouldWaitForScreenClear": true })");
        EXPECT_TRUE(TutorialState::IsScreenDark);
        EXPECT_FALSE(IsOpen(UIPanelIds::Narrative));
        if (isCancelled)
            Lessons().CancelAllActiveFTUE();
        // After a cancel the light must be back almost at once, without waiting for the rewards to
        // land. Otherwise five seconds let them land, and only then does the line appear.
        Run(isCancelled ? 0.1 : 5);
        EXPECT_FALSE(TutorialState::IsScreenDark);
        EXPECT_EQ(IsOpen(UIPanelIds::Narrative), !isCancelled);
        // Closing the line ends the Dialogue step. After a cancel there is nothing left to end,
        // and the lesson stays untaught.
        Panels().Hide(UIPanelIds::Narrative);
        Run(0.5);
        EXPECT_EQ(IsOver(), !isCancelled);
    }
}
