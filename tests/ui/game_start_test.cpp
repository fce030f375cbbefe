/*
 * Follows the start of the game from its first frame to the login, and also a start that fails.
 * Tests run the game until a state or a service is there and then read what stands on the screen,
 * by label, by what a pointer would hit or by the area a picture covers. Some of them change the
 * screen size or the settings, which are shared beyond a single test, so the fixture puts both
 * back when it ends.
 */
#include "engine/draw/camera.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/panels/ui_panel_settings.h"
#include "game/ui/screens/start_screens.h"
#include "tests/program/game_test.h"

// What the player sees from the first frame to the login.
class GameStartTest : public GameTest
{
protected:
    ~GameStartTest() override
    {
        // One test empties a field of the cached settings; dropping the cache keeps the next test
        // from starting with it.
        SettingsAssets::ClearCache();
        Screen::SetSize({1280, 720});
    }

    static std::string Text(std::string_view path)
    {
        size_t slash = path.find('/');
        // The part before the first slash is a root of the world and the rest is a path below it:
        // "Login/Desk/State" looks for "Desk/State" under "Login". An object that is missing, or
        // hidden by itself or by a parent, gives "<None>", so a label out of sight never passes
        // for one that is read.
        SceneObject* object = World::Current().FindObject(path.substr(0, slash));
        object = object ? object->FindChild(path.substr(slash + 1)) : nullptr;
        return object && object->IsActiveInTree() ? object->Need<Label>().Text() : "<None>";
    }
    static bool SplashIsOver() { return !World::Current().Find<InitialSplashScreen>(); }
};

TEST_F(GameStartTest, TheSplashHandsOverToTheLogin)
{
    Run(0.1);
    EXPECT_FALSE(SplashIsOver());
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    EXPECT_FALSE(SplashIsOver()); // its way in takes longer than this start
    RunUntil(SplashIsOver);
    auto& panels = Service::Get<UIPanelService>();
    // A second thing to wait for: the first splash is an object of the world, this one is a panel
    // with its own closing.
    RunUntil([&] { return panels.GetPanel(UIPanelIds::Splash).IsPanelClosed(); });
    EXPECT_TRUE(panels.GetPanel(UIPanelIds::Loading).IsPanelClosed());
    EXPECT_EQ(Text("Login/Desk/State"), "Good evening, boss.");
    EXPECT_EQ(log.Text(Severity::Warning), "");
}

TEST_F(GameStartTest, TroublesAreToldOverTheSplash)
{
    // Stops as soon as the panel service exists. The framework is not ready at that point, which
    // the next line makes sure of, for the test is about messages this early.
    RunUntil([] { return Service::TryGet<DunmarrowUIPanelService>(); });
    ASSERT_FALSE(GameFrameworkBootstrapper::FrameworkInitialised());
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    const std::vector<PanelID> troubles{UIPanelIds::Info, UIPanelIds::Account_Disconnect};
    for (PanelID id : troubles)
    {
        EXPECT_NO_THROW(panels.Show(id)) << ToText(id);
        panels.Hide(id);
    }
    RunUntil(SplashIsOver);
    for (PanelID id : troubles)
    {
        panels.Show(UIPanelIds::Splash);
        UIPanel& trouble = panels.Show(id);
        Run(0.5);
        // The splash was shown first and the message after it, so the first thing hit in the
        // middle of the screen must belong to the message. An empty list has no front, hence the
        // assertion before it is read.
        std::vector<Pointer::Hit> hits = Pointer::Raycast(Screen::Size() / 2.0f);
        ASSERT_FALSE(hits.empty());
        EXPECT_TRUE(hits.front().object->IsDescendantOf(trouble.GetObject())) << ToText(id);
        panels.Hide(id);
    }
}

TEST_F(GameStartTest, AStartThatFailsSaysWhy)
{
    // Cleared before the test first runs the game, so the start comes upon the gap, stays in
    // "Loading" and shows the reason.
    SettingsAssets::Get<UIPanelSettings>()->DefaultCanvas = {};
    Run(3);
    EXPECT_EQ(StatePath(), "Loading");
    EXPECT_EQ(Text("Failure/Message/Window/Content/Reason"), "DefaultCanvas has not been set on UIPanelSettings");
}

TEST_F(GameStartTest, DevelopersMaySeeTheStatePath)
{
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    EXPECT_EQ(Text("framework/StatePath/Text"), "");
    GameFrameworkBootstrapper::Instance()->Settings().DrawDebugFSMData = true;
    Run(0.1);
    EXPECT_EQ(Text("framework/StatePath/Text"), "Current State: Login.Login_LoggingIn");
}

TEST_F(GameStartTest, WhatCoversTheScreenCoversAnyScreen)
{
    RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    for (glm::vec2 size : {glm::vec2(1280, 720), glm::vec2(2400, 1080), glm::vec2(1024, 768), glm::vec2(3440, 1080)})
    {
        Screen::SetSize(size);
        // The safe area leaves out 100 at either side and 60 at the bottom; at 1024 by 768 it
        // spans 100 to 924 across. The pictures must reach past it to the edges of the screen.
        Screen::SetSafeArea({{100, 60}, {size.x - 100, size.y}});
        for (PanelID id : {UIPanelIds::Splash, UIPanelIds::Loading})
        {
            panels.Show(id);
            Run(0.1);
            const SceneObject& panel = panels.GetPanel(id).GetObject();
            const SceneObject* picture =
                panel.FindChild(id == UIPanelIds::Splash ? "Content/Picture" : "Pictures/Default");
            const Area seen = Rect::Of(*picture)->ScreenArea();
            // The greater of the two lower bounds stands for both: if it is not above 0, neither
            // is the other. The hundredth allows for rounding.
            EXPECT_LE(std::max(seen.low.x, seen.low.y), 0.01f) << size.x;
            EXPECT_GE(seen.high.x, size.x - 0.01f) << size.x;
            EXPECT_GE(seen.high.y, size.y - 0.01f) << size.x;
        }
    }
}

TEST_F(GameStartTest, EverySceneIsSeenThroughItsOwnCamera)
{
    for (const char* name : {"SCN_Login", "SCN_City", "SCN_Mansion", "SCN_Shootout"})
    {
        World::Current().LoadScene(name).Forget();
        // The load is not waited for where it is asked for, so the name of the current scene tells
        // when it is done.
        RunUntil([&] { return World::Current().SceneName() == name; });
        ASSERT_TRUE(Camera::Main()) << name;
        EXPECT_EQ(log.Text(Severity::Warning), "") << name;
    }
}
