#include "game/ui/screens/start_screens.h"

#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/animator_extensions.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(InitialSplashScreen)
{
    c.Extends<Component>();
}

// A quick start is in the next scene before the splash has ended.
void InitialSplashScreen::OnCreate()
{
    World::Current().MakePersistent(GetObject());
}

Task<> InitialSplashScreen::Play()
{
    Ref<Animator> animator(GetObject().FindInChildren<Animator>());
    Task<> entry = AnimatorExtensions::WaitAnimationCompleteAsync(animator, AnimationHash("On"));
    if (!ServiceProvider::Instance())
        co_await WaitUntil(&ServiceProvider::Instance);
    co_await Service::OnInitialisedAsync<DunmarrowUIPanelService>();
    co_await entry;

    animator->SetBool("Enabled", false);
    co_await AnimatorExtensions::WaitAnimationCompleteAsync(animator, AnimationHash("Off"));
    GetObject().Destroy();
}

DESCRIBE(StartFailureMessage)
{
    c.Extends<Component>();
    c.Field("message", &StartFailureMessage::message);
    c.Field("reasonText", &StartFailureMessage::reasonText);
}

void StartFailureMessage::OnCreate()
{
    GameFrameworkBootstrapper::onStartFailed.Add(this, &StartFailureMessage::Tell);
}

void StartFailureMessage::Tell(const std::string& reason)
{
    reasonText->SetText(reason);
    message->SetActive(true);
}

DESCRIBE(AlreadyRunningMessage)
{
    c.Extends<Component>();
    c.Operation("Quit", &AlreadyRunningMessage::Quit);
}

void AlreadyRunningMessage::Quit()
{
    FrameLoop::Current().Quit();
}
