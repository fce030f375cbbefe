#include "engine/draw/camera.h"
#include "engine/scene/templates.h"
#include "engine/ui/pointer.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/panels/hud_shootout.h"
#include "game/ui/screens/tutorial_pages.h"
#include "tests/shootout/fake_lessons.h"
#include "tests/shootout/fight_test.h"

#include <algorithm>

// Everybody stands in his place, and a lesson may hold the fight.
class LessonsInFightsTest : public FightTest
{
protected:
    void SetUp() override
    {
        FightTest::SetUp();
        EventManager::Listen("FTUE_Situated", [this](const AnyValue&) { ++situated; });
        for (const char* event : {"OnPlayerSelected", "OnRivalSelected"})
            EventManager::Listen(event, [this, event](const AnyValue&) { heard.push_back(event); });
        for (Actor_Shootout* fighter : Everybody())
            fighter->ToggleBrainActivity(true);
        RunUntil([] { return Fights().AreAllActorsSituated; });
    }
    ~LessonsInFightsTest() override { TutorialState::IsScreenDark = false; }

    void Hold(bool held) { EventManager::Fire(Shootout_PauseRequest{held}, std::string("a lesson")); }

    // Its darkness lies over everything.
    void Darken(bool dark)
    {
        TutorialState::IsScreenDark = dark;
        if (darkness)
            darkness->DestroyNow();
        if (!dark)
            return;
        const Json sheet = Json::Parse(R"({ "rect": { "margin": -400 }, "Image": { "color": "ink" } })", "sheet");
        UIPanel& panel = Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Darkenator);
        darkness = &Instantiate(*Templates::Build(sheet, "sheet"), &panel.GetObject());
        Run(0.3);
    }
    void Tap(const Actor_Shootout& fighter)
    {
        const glm::vec3 shoes = fighter.GetObject().Position() + glm::vec3(0, 0.2f, 0);
        Pointer::Tap(*Fights().ActiveShootoutScene->Camera->WorldToScreen(shoes));
        Run(0.05);
    }

    int situated = 0;
    std::vector<std::string> heard;
    Ref<SceneObject> darkness;
    FakeLessons lessons;
};

TEST_F(LessonsInFightsTest, AHeldFightHearsTheTapThatItWaitsForAndNoOther)
{
    EXPECT_EQ(situated, 1);
    Kill(*ours[3]);
    Kill(*theirs[3]);
    ours[1]->CombatBrain().CoverCooldownTimer = 3; // he has ducked before the lesson came

    EventManager::Fire("ftue_highlight_players");
    EXPECT_EQ(lessons.pointedAt.size(), 3u) << "who has fallen isn't shown";
    Hold(true);
    Tap(*ours[1]);
    EXPECT_TRUE(heard.empty()) << "no lesson holds it: a question does";

    Darken(true);
    lessons.lit = {&ours[1]->GetObject()};
    Tap(*ours[0]);
    Tap(*theirs[1]);
    EXPECT_TRUE(heard.empty());
    Tap(*ours[1]);
    EXPECT_EQ(heard, (std::vector<std::string>{"OnPlayerSelected"}));
    Darken(false);
    Hold(false);
    Run(0.5);
    EXPECT_TRUE(ours[1]->CombatBrain().IsInCover());
    EXPECT_GT(ours[1]->CombatBrain().CoverTimer, 1) << "the time that the fight stood still doesn't count";

    lessons.pointedAt.clear();
    EventManager::Fire("ftue_highlight_rivals");
    EXPECT_EQ(lessons.pointedAt.size(), 3u);
    Hold(true);
    Darken(true);
    lessons.lit = {&theirs[2]->GetObject()};
    Tap(*theirs[0]);
    Tap(*ours[1]);
    EXPECT_EQ(heard.size(), 1u);
    Tap(*theirs[2]);
    EXPECT_EQ(heard.back(), "OnRivalSelected");
    Darken(false);
    Hold(false);
    Run(0.1);
    EXPECT_FALSE(ours[1]->CombatBrain().IsInCover());
    EXPECT_EQ(ours[1]->CombatBrain().TargetFighter, theirs[2]);
}

// Whoever is down already, or isn't any more, answers the lesson all the same.
TEST_F(LessonsInFightsTest, NoLessonWaitsForATapInVain)
{
    const ShootoutScene& scene = *Fights().ActiveShootoutScene;
    Tap(*ours[0]);
    ASSERT_TRUE(ours[0]->CombatBrain().IsInCover());
    Hold(true);
    Darken(true);
    lessons.lit = {&ours[0]->GetObject(), &theirs[0]->GetObject()};
    Run(0.5); // else it is the second press of a double click
    Tap(*ours[0]);
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_TRUE(ours[0]->CombatBrain().IsInCover());
    Tap(*theirs[0]);
    Run(0.5);
    Tap(*theirs[0]);
    EXPECT_EQ(heard.size(), 4u);
    EXPECT_TRUE(scene.IsFighting());
}

TEST_F(LessonsInFightsTest, TheFightGoesOnHoweverItsPagesClose)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto& pages = panels.GetPanel<PNL_FTUE>();
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"read to the end",
         [&]
         {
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
             Input::KeyDown("Escape");
             Run(0.05);
             Input::KeyUp("Escape");
         }},
        {"all panels go", [&] { panels.HideAll(); }},
        {"asked for twice",
         [&]
         {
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
    EXPECT_EQ(log.Count(Severity::Error), 0);
}
