/*
 * Tells the player in the office how far his login is, and takes him from there into the game. The
 * components ask ServerService anew in each frame instead of waiting for events, so texts,
 * progress and telephone follow its state by themselves. Welcome and CloseCurtain are static and
 * look up the office and the panels on their own, so a caller needs no LoginScreen at hand.
 */
#include "game/backend/panels/login_screen.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/animator.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/ui/input.h"
#include "game/backend/server_service.h"
#include "game/framework/services/service.h"
#include "game/framework/states/load_scene_state.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_struct.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(LoginScreen)
{
    c.Extends<Component>();
    FIELDS(stateText, progress, telephone, lamps, letInSeconds);
}

// The office is what the player sees while he waits: whatever covered the loading goes.
void LoginScreen::OnStart()
{
    if (auto panels = Service::TryGet<DunmarrowUIPanelService>())
    {
        panels->Hide(UIPanelIds::Splash);
        panels->Hide(UIPanelIds::Loading);
    }
}

static LocStruct Greeting(const std::string& name)
{
    return name.empty() ? LocStruct("Login_Welcome") : LocStruct("Login_WelcomeName", {name});
}

void LoginScreen::OnUpdate()
{
    const auto* server = Service::TryGet<ServerService>();
    if (!server)
        return; // somebody only looks at the scene
    const LoginStep step = server->Step();
    // The name is read from User() only when both the step and the service say that he is in.
    // Until then one of the two waiting texts stands.
    const bool isIn = step == LoginStep::LoggedIn && ServerService::UserLoggedIn();
    if (isIn)
        stateText->Set(Greeting(ServerService::User().UserData.DisplayName));
    else
        stateText->Set(step == LoginStep::SigningIn ? "Login_SigningIn" : "Login_FetchingSave");
    progress->SetActive(!isIn);
    // An empty LocStruct means that there is no problem. Once he is in, the telephone is still
    // even if one is noted.
    telephone->SetBool("Rings", server->Problem() != LocStruct() && !isIn);
}

Task<> LoginScreen::Welcome()
{
    // The count is taken once, when the lambda is made. So one touch hurries both waits below, and
    // touches from before the welcome don't count.
    const auto isHurried = [before = Input::TouchCount()] { return Input::TouchCount() != before; };
    const UIPanel& splash = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::Splash);
    Task<> seen = WaitUntil([&] { return splash.IsPanelClosed() || isHurried(); });
    co_await seen; // the office, however quick that was
    Sound::Play("Au_UserLoggedIn");
    // Looked up only after the first wait. Without an office the lamps and the second wait are
    // left out.
    Ref<LoginScreen> office(World::Current().Find<LoginScreen>());
    if (office)
    {
        office->lamps->SetBool("Bright", true);
        // The end is fixed when the wait begins: with 1.2 seconds and a start at 10.0 it is 11.2.
        Task<> welcomed =
            WaitUntil([&, end = Time::Now() + office->letInSeconds] { return Time::Now() >= end || isHurried(); });
        co_await welcomed;
    }
}

void LoginScreen::CloseCurtain()
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    panels.ShowLoadingScreen(ScreenType::Default);
    const UIPanel& splash = panels.GetPanel(UIPanelIds::Splash);
    if (!splash.IsPanelClosed())
        splash.GetObject().Need<Animator>().Evaluate(10); // else it would still be there when the curtain rises
}

DESCRIBE(LoginProblemText)
{
    c.Extends<Component>();
}

void LoginProblemText::OnUpdate()
{
    // Set in each frame, so the text goes when the problem does. Without the service the label
    // keeps what it has.
    if (auto server = Service::TryGet<ServerService>())
        GetObject().Need<UILocLabelBase>().Set(server->Problem());
}
