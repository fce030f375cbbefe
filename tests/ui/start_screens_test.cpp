/*
 * Checks the panels that cover the screen: the splash during the start, the loading pictures, the
 * fade, and the overlay for pending work. Kitchen is a service whose readiness, message and
 * progress are set by the test, and the splash shows them. The other panels are tried after Start,
 * with loop.Run moving them along. Where requests for one panel overlap, the tests look at which
 * of them decides when it closes.
 */
#include "engine/loop/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/async_result.h"
#include "game/hud/pnl_hud.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/screens/pnl_fade.h"
#include "game/ui/screens/pnl_loading.h"
#include "game/ui/screens/ui_loading_overlay.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/ui/panel_fixture.h"

// Starts as slowly as a test wants it.
class Kitchen : public Object, public IServiceAsync, public ILoadingScreenService
{
public:
    static void Describe(Class<Kitchen>& c);
    Task<> InitEssentials() override { return isReady.GetTask(); }
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return message; }
    std::string FinalLoadingMessage() const override { return ""; }
    std::string LoadingScreenMessage() const override { return message; }
    float PercentComplete() const override { return percent; }

    // Static, because the start creates the service from its class and the test holds no object to
    // set.
    static inline CompletionSource<> isReady;
    static inline std::string message;
    static inline float percent = 0;
};

DESCRIBE(Kitchen)
{
    c.Extends<IServiceAsync, ILoadingScreenService>();
    c.TestDouble();
}

// The game's own panels that cover the screen.
class StartScreensTest : public PanelTest
{
protected:
    StartScreensTest()
    {
        for (const char* name : {"Splash", "Loading", "Fade", "LoadingOverlay"})
            AddFromGame(name);
    }

    SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Service::Get<UIPanelService>().GetPanel(panel).GetObject().FindChild(path);
    }
    bool IsOpen(PanelID panel) { return Service::Get<UIPanelService>().PanelIsActive(panel); }
};

TEST_F(StartScreensTest, TheSplashTellsWhatTheServicesDoAndHowFarTheyAre)
{
    settings->StartupPanel = UIPanelIds::Splash;
    // The static values outlive a test, so the source is renewed before the start.
    Kitchen::isReady = {};
    Kitchen::message = "Loading City...\nBoiling water";
    Kitchen::percent = 0.25f;
    LocManager::SetLanguage(LocLanguages::German);
    // Not awaited: the start can't finish before isReady is set further down.
    BeginStart({&ClassOf<Kitchen>()}).Forget();
    loop.Run(0.5);

    const Label& text = Part(UIPanelIds::Splash, "Content/Message").Need<Label>();
    const Image& bar = Part(UIPanelIds::Splash, "Content/Bar/Filled").Need<Image>();
    const std::string loadingCity = LocManager::GetTextViaLocHashID("Loading City...");
    // The first line is translated as a text ID, the second is shown as it is.
    EXPECT_EQ(text.Text(), loadingCity + "\nBoiling water");
    // If the German text were the same as the ID, the check above would prove nothing.
    EXPECT_NE(loadingCity, "Loading City...");
    EXPECT_EQ(bar.Fill(), 0.25f);

    // A blank message gives way to the default text.
    Kitchen::message = "  ";
    Kitchen::percent = 0.5f;
    loop.Run(0.5);
    EXPECT_EQ(text.Text(), LocManager::GetTextViaLocHashID("Loading_Default"));
    EXPECT_EQ(bar.Fill(), 0.5f);
    LocManager::SetLanguage(LocLanguages::English);
    EXPECT_EQ(text.Text(), LocManager::GetTextViaLocHashID("Loading_Default", LocLanguages::English));

    Kitchen::isReady.TrySet();
    // The bar fills by 1 a second: 0.5 + 0.25 = 0.75, and after 0.3 more it is held at 1.
    loop.Run(0.25);
    EXPECT_NEAR(bar.Fill(), 0.75f, 0.02f); // it never jumps
    loop.Run(0.3);
    EXPECT_EQ(bar.Fill(), 1);
}

TEST_F(StartScreensTest, EachPlaceHasALoadingScreen)
{
    auto& panels = Start();
    SceneObject& pictures = Part(UIPanelIds::Loading, "Pictures");
    auto shown = [&]
    {
        std::string names;
        // Joins the names, so that two active pictures would show up as one wrong name.
        for (const Ref<SceneObject>& picture : pictures.Children())
            names += picture->IsActive() ? picture->name : "";
        return names;
    };
    EXPECT_EQ(shown(), "Default");
    for (const EnumTable::Member& theme : EnumTableOf(ScreenType()).Members())
    {
        panels.ShowLoadingScreen(ScreenType(theme.value));
        EXPECT_EQ(shown(), theme.name == "None" ? "" : theme.name);
    }
    EXPECT_TRUE(IsOpen(UIPanelIds::Loading));
    EXPECT_EQ(log.Text(Severity::Warning), "");
}

TEST_F(StartScreensTest, FadesFollowTheGamesTimeAndClearTheHud)
{
    auto& panels = Start();
    panels.ShowHUD(HUDElements::Missions);
    // A reference, so each check reads the current value.
    const float& alpha = Part(UIPanelIds::Fade, "Curtain").Need<CanvasGroup>().alpha;

    Time::SetScale(0.5f);
    Task<> fade = PNL_Fade::FadeDown(3);
    EXPECT_EQ(alpha, 1);
    // At half speed a fade of 3 lasts 6 seconds: after 3 of them alpha is 0.5, and 6.1 is past the
    // end.
    loop.Run(3);
    EXPECT_NEAR(alpha, 0.5f, 0.02f);
    EXPECT_TRUE(panels.IsHUDActive(HUDElements::Missions));
    loop.Run(3.1);
    EXPECT_TRUE(fade.IsDone());
    EXPECT_EQ(alpha, 0);
    EXPECT_FALSE(IsOpen(UIPanelIds::Fade));
    EXPECT_EQ(PNL_HUD::CurrentHeaderFlags, HUDElements::NONE);

    // The later of two goes on.
    Time::SetScale(1);
    // The later one moves the curtain: 1.5 / 2 = 0.75. The panel stays open for it although the
    // first task is done.
    Task<> first = PNL_Fade::FadeDown(), second = PNL_Fade::FadeIn(2);
    loop.Run(1.5);
    EXPECT_TRUE(first.IsDone());
    EXPECT_TRUE(IsOpen(UIPanelIds::Fade));
    EXPECT_NEAR(alpha, 0.75f, 0.02f);
    loop.Run(0.6);
    EXPECT_TRUE(second.IsDone());
    EXPECT_FALSE(IsOpen(UIPanelIds::Fade));

    // It comes to its end, whatever happens to those who wait.
    Task<> stopped = PNL_Fade::FadeDown(1);
    loop.Run(0.5);
    // Stops the waiting task, not the fade: 0.5 + 0.6 = 1.1 seconds is past its duration of 1.
    stopped.Stop();
    loop.Run(0.6);
    EXPECT_EQ(alpha, 0);
    EXPECT_FALSE(IsOpen(UIPanelIds::Fade));

    // Without a duration there is one frame, below 0 none.
    EXPECT_TRUE(PNL_Fade::FadeIn(-1).IsDone());
    Task<> instant = PNL_Fade::FadeIn(0);
    EXPECT_EQ(alpha, 0);
    loop.Step(0.01);
    loop.Step(0.01);
    EXPECT_TRUE(instant.IsDone());
    EXPECT_EQ(alpha, 1);
}

TEST_F(StartScreensTest, TheOverlayStaysUntilTheLastPurchaseHasEnded)
{
    Start();
    AsyncResult<bool> car, gun;
    UILoadingOverlay::ShowLoadingOverlay(car);
    UILoadingOverlay::ShowLoadingOverlay(gun, 1, false);
    EXPECT_TRUE(IsOpen(UIPanelIds::LoadingOverlay));
    EXPECT_EQ(Service::Get<UIPanelService>().GetPanel(UIPanelIds::LoadingOverlay).GetObject().Need<Image>().color.a, 1);

    // A failure ends the work like a success, but the 1 given above keeps the overlay for another
    // second.
    gun.FailWithError("no money");
    loop.Run(0.5);
    AsyncResult<bool> late; // while the overlay waits for its last second
    UILoadingOverlay::ShowLoadingOverlay(late);
    car.Complete(true);
    // 1.5 seconds after the failure that second is over, so late alone holds the overlay.
    loop.Run(1);
    EXPECT_TRUE(IsOpen(UIPanelIds::LoadingOverlay));
    late.Complete(true);
    loop.Run(0.1);
    EXPECT_FALSE(IsOpen(UIPanelIds::LoadingOverlay));

    CompletionSource<> task;
    UILoadingOverlay::ShowLoadingOverlay(task.GetTask());
    // A failed task releases the overlay too, and its error goes to the log.
    task.TryFail("the line is dead");
    loop.Run(0.1);
    EXPECT_FALSE(IsOpen(UIPanelIds::LoadingOverlay));
    EXPECT_TRUE(log.Has(Severity::Error, "the line is dead"));

    Task<> stopped = PNL_Fade::FadeDown(1);
    UILoadingOverlay::ShowLoadingOverlay(stopped);
    stopped.Stop();
    loop.Run(0.1);
    EXPECT_FALSE(IsOpen(UIPanelIds::LoadingOverlay)) << "nobody will ever finish that task";
}
