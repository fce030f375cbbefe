/*
 * Checks how a fight behaves while a lesson holds it: which taps get through, which are refused,
 * and how the fight goes on. The fixture waits until the fighters stand in their places. HoldFor
 * then pauses the fight and gives the same people to the fake lessons and to the darkening panel,
 * and GoOn undoes this. A tap enters at a fighter's place on the screen, and its outcome is read
 * from the heard events, the signs of refusal or the combat brains. The last test does without the
 * fixture and plays a newcomer's first fight.
 */
#include "engine/draw/camera.h"
#include "engine/ui/pointer.h"
#include "game/narrative/narrative_dialogue_box.h"
#include "game/shootout/fight_clock.h"
#include "game/tutorial/panels/pnl_darkenator.h"
#include "game/ui/screens/tutorial_pages.h"
#include "tests/program/refusals.h"
#include "tests/shootout/fake_lessons.h"
#include "tests/shootout/fight_test.h"

static glm::vec2 PlaceOf(const Actor_Shootout& fighter)
{
    // Aims 0.2 above the fighter's origin, so the tap meets his figure and not the very point on
    // which he stands.
    const glm::vec3 shoes = fighter.GetObject().Position() + glm::vec3(0, 0.2f, 0);
    // The result is dereferenced unchecked, so there must be an active fight whose camera can
    // place him on the screen.
    return *Service::Get<ShootoutService>().ActiveShootoutScene->Camera->WorldToScreen(shoes);
}
static void TapOn(const Actor_Shootout& fighter)
{
    Pointer::Tap(PlaceOf(fighter));
}

// Everybody stands in his place, and a lesson may hold the fight.
class LessonsInFightsTest : public FightTest
{
protected:
    void SetUp() override
    {
        FightTest::SetUp();
        // Listens before the brains are switched on below, or the event could pass unheard while
        // the fighters take their places.
        EventManager::Listen("FTUE_Situated", [this] { ++situated; });
        // Each listener copies the event's name, because the loop variable is gone by the time the
        // event fires.
        for (const char* event : {"OnPlayerSelected", "OnRivalSelected"})
            EventManager::Listen(event, [this, event] { heard.push_back(event); });
        for (Actor_Shootout* fighter : Everybody())
            fighter->ToggleBrainActivity(true);
        RunUntil([] { return Fights().AreAllActorsSituated; });
    }

    // A lesson holds the fight, in which only these can be seen and tapped.
    void HoldFor(std::vector<SceneObject*> people)
    {
        Run(0.5); // else the next tap may be the second of a double click
        EventManager::Fire(Shootout_PauseRequest{true}, std::string("a lesson"));
        // The lessons and the panel must be told of the same people: a tap on somebody who isn't
        // among them is expected to go unheard.
        lessons.lit = {people.begin(), people.end()};
        PNL_Darkenator::SetDarkenatorTargets(people, EPointerPosition::Top);
        Overlay().EnableMultiple(EDarkenatorType::Darkenate | EDarkenatorType::Point).Result();
        Run(0.3);
    }
    void GoOn()
    {
        lessons.lit.clear();
        Overlay().Disable();
        EventManager::Fire(Shootout_PauseRequest{false}, std::string("a lesson"));
        Run(0.1);
    }
    static PNL_Darkenator& Overlay() { return Service::Get<UIPanelService>().GetPanel<PNL_Darkenator>(); }

    void Tap(const Actor_Shootout& fighter)
    {
        // A tap alone changes nothing that a test could check yet. The 0.05 seconds give the
        // program a few frames in which to act on it.
        TapOn(fighter);
        Run(0.05);
    }

    int situated = 0;
    std::vector<std::string> heard;
    FakeLessons lessons;
};

TEST_F(LessonsInFightsTest, AHeldFightHearsTheTapThatItWaitsForAndNoOther)
{
    // The event comes once for the whole fight, not once for each fighter who arrives.
    EXPECT_EQ(situated, 1);
    // One falls on either side, which leaves indices 0 to 2 standing. The three people pointed at
    // below, and the list of three rivals, follow from this.
    Kill(*ours[3]);
    Kill(*theirs[3]);
    // This cooldown would refuse an ordinary tap, as the next test shows. About one second passes
    // before he is checked, so it can't have run out, and he is in cover only because the lesson's
    // tap overrules it.
    ours[1]->CombatBrain().CoverCooldownTimer = 3; // he has ducked before the lesson came

    EventManager::Fire("ftue_highlight_players");
    EXPECT_EQ(lessons.pointedAt.size(), 3u) << "who has fallen isn't shown";
    EventManager::Fire(Shootout_PauseRequest{true}, std::string("a question"));
    Tap(*ours[1]);
    EXPECT_TRUE(heard.empty()) << "no lesson waits for it";

    HoldFor({&ours[1]->GetObject()});
    // Neither a rival nor a friend of the lit fighter gets through. Both taps come before the
    // right one, so heard must still be empty.
    Tap(*theirs[1]);
    Tap(*ours[0]);
    EXPECT_TRUE(heard.empty());
    Tap(*ours[1]);
    EXPECT_EQ(heard, (std::vector<std::string>{"OnPlayerSelected"}));
    GoOn();
    EXPECT_TRUE(ours[1]->CombatBrain().IsInCover());
    EXPECT_GT(ours[1]->CombatBrain().CoverTimer, 2) << "the time that the fight stood still doesn't count";

    EventManager::Fire("ftue_highlight_rivals");
    EXPECT_EQ(lessons.pointedAt,
              (std::vector{&theirs[0]->GetObject(), &theirs[1]->GetObject(), &theirs[2]->GetObject()}));
    HoldFor({&theirs[2]->GetObject()});
    Tap(*theirs[0]);
    EXPECT_EQ(heard.size(), 1u);
    Tap(*theirs[2]);
    EXPECT_EQ(heard.back(), "OnRivalSelected");
    GoOn();
    EXPECT_FALSE(ours[1]->CombatBrain().IsInCover());
    // The tap on the rival sends ours[1], who was in cover, and not somebody else: he comes up and
    // takes that rival as his target.
    EXPECT_EQ(ours[1]->CombatBrain().TargetFighter, theirs[2]);
}

TEST_F(LessonsInFightsTest, WhoeverCannotDoWhatATapAsksForRefusesIt)
{
    for (Actor_Shootout* fighter : {ours[1], theirs[1]})
        fighter->ShowCanvas(*World::Current().FindObject("Widgets"));
    ActorBrain_Shootout& brain = ours[1]->CombatBrain();
    const Refusals refusals;
    // Taps a fighter and returns the name of the sign that refused it, or an empty text if the tap
    // was accepted. Refusals pile up in one list, so only a longer list means a new one, and its
    // last entry is the one. The half second beforehand keeps two calls from making a double
    // click.
    auto refusedBy = [&](const Actor_Shootout& tapped)
    {
        Run(0.5);
        const size_t before = refusals.By().size();
        Tap(tapped);
        const SceneObject* sign = refusals.By().size() > before ? refusals.By().back() : nullptr;
        EXPECT_TRUE(!sign || sign->IsActive());
        return sign ? sign->name : "";
    };
    EXPECT_EQ(refusedBy(*theirs[1]), "Class") << "nobody is down who would aim at him";
    brain.CoverCooldownTimer = 3;
    EXPECT_EQ(refusedBy(*ours[1]), "Cooldown") << "he has only just come up";
    brain.CoverCooldownTimer = 0;
    // With his brain off, a reset leaves him without a place, and nothing brings him back to it
    // until the brain is switched on again.
    ours[1]->ToggleBrainActivity(false);
    brain.ResetBrain();
    EXPECT_EQ(refusedBy(*ours[1]), "Class") << "he hasn't reached his place";
    EXPECT_FALSE(brain.IsInCover());
    ours[1]->ToggleBrainActivity(true);
    EXPECT_EQ(refusedBy(*ours[1]), "");
    EXPECT_TRUE(brain.IsInCover());
    // The tap that was refused at the start of this test is accepted now, because ours[1] is in
    // cover and can aim at the rival.
    EXPECT_EQ(refusedBy(*theirs[1]), "");
    EXPECT_EQ(brain.TargetFighter, theirs[1]);
}

TEST_F(LessonsInFightsTest, ATapCountsWhateverElseTouchesTheScreen)
{
    Input::TouchDown(7, {2, 300}); // a palm
    Run(0.5);
    // Finger 7 is still down here and is lifted only after the check, so the tap has to count
    // beside it.
    Tap(*ours[1]);
    EXPECT_TRUE(ours[1]->CombatBrain().IsInCover());
    Input::TouchUp(7);
}

// Also by somebody who is down already, and when nobody is.
TEST_F(LessonsInFightsTest, NoLessonWaitsForATapInVain)
{
    Tap(*ours[0]);
    ASSERT_TRUE(ours[0]->CombatBrain().IsInCover());
    HoldFor({&ours[0]->GetObject(), &theirs[0]->GetObject()});
    Tap(*ours[0]);
    // One event comes from the tap before the lesson and one from this tap, though he was in cover
    // already and stays there.
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_TRUE(ours[0]->CombatBrain().IsInCover());
    Tap(*theirs[0]);
    Run(0.5);
    // The first tap on the rival takes up whoever was in cover. This one finds nobody left to aim,
    // and still it is heard, which makes 2 + 2 = 4.
    Tap(*theirs[0]);
    EXPECT_EQ(heard.size(), 4u);
}

TEST_F(LessonsInFightsTest, TheFightGoesOnHoweverItsPagesClose)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto& pages = panels.GetPanel<PNL_FTUE>();
    // Each entry closes the open pages in another way. Leaving the fight has to stay last, since
    // the entries before it need a fight to pause.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"read to the end",
         [&]
         {
             // There are three pages. The fight must still be paused before each step, and the
             // third step is the one that closes them.
             for (int page = 0; page < 3; ++page)
             {
                 EXPECT_TRUE(FightClock::IsPaused());
                 EXPECT_TRUE(pages.IsOpen());
                 pages.UI_Continue();
             }
         }},
        {"closed", [&] { pages.UI_Skip(); }},
        {"the way back",
         [&]
         {
             // The key stays down for a few frames, so that the program can see it pressed before
             // it is released.
             Input::KeyDown("Escape");
             Run(0.05);
             Input::KeyUp("Escape");
         }},
        {"all panels go", [&] { panels.HideAll(); }},
        {"asked for twice",
         [&]
         {
             // The pages are open already when they are asked for again. A single skip must still
             // let the fight go on, so the second request may not leave a pause of its own behind.
             EventManager::Fire("ftue_cover_pages");
             EXPECT_TRUE(FightClock::IsPaused());
             pages.UI_Skip();
         }},
        {"the fight is left", [&] { GameFSM::FSM().ChangeState("CityOverview"); }},
    };
    for (const auto& [name, close] : ways)
    {
        SCOPED_TRACE(name);
        EventManager::Fire("ftue_cover_pages");
        Run(0.5);
        EXPECT_TRUE(FightClock::IsPaused());
        close();
        Run(0.5);
        EXPECT_FALSE(FightClock::IsPaused());
        EXPECT_TRUE(pages.IsPanelClosed());
    }
    EXPECT_EQ(log.Errors(), "");
}

// The lesson itself, in his first fight.
TEST_F(FightTest, ANewcomerLearnsToDuckAndToAnswer)
{
    // Has to be set before Start, so that the game comes up with its lessons switched on.
    TutorialState::BypassFTUE = false;
    Start();
    EnterCity();
    Begin();
    for (Actor_Shootout* fighter : Everybody())
        fighter->ToggleBrainActivity(true);
    RunUntil([] { return TutorialState::IsScreenDark; });
    EXPECT_TRUE(FightClock::IsPaused());
    Run(0.5);
    // Three taps take him through the text. The 0.6 seconds between them are longer than the gap
    // that HoldFor needs to avoid a double click.
    for (int i = 0; i < 3; ++i)
    {
        Pointer::Tap(World::Current().Find<NarrativeDialogueBox>()->GetObject());
        Run(0.6);
    }
    EXPECT_TRUE(TutorialState::IsScreenDark) << "he has only read it";
    TapOn(*ours[1]);
    Run(0.1);
    EXPECT_FALSE(FightClock::IsPaused());
    EXPECT_TRUE(ours[1]->CombatBrain().IsInCover());
    // The screen went light when he ducked. It darkens a second time for the lesson about
    // answering, which needs him still in cover.
    RunUntil([] { return TutorialState::IsScreenDark; });
    EXPECT_TRUE(ours[1]->CombatBrain().IsInCover()) << "he waits for the answer";
    Run(0.5);
    TapOn(*theirs[2]);
    Run(0.1);
    EXPECT_FALSE(FightClock::IsPaused());
    EXPECT_FALSE(TutorialState::IsScreenDark);
    EXPECT_EQ(ours[1]->CombatBrain().TargetFighter, theirs[2]);
}
