/*
 * Shows the splash while the panels load and takes it away afterwards. It is kept across scenes,
 * so Play has to destroy the object itself at its end.
 */
#include "game/ui/initial_splash_screen.h"

#include "engine/core/value_types.h"
#include "engine/scene/world.h"
#include "game/framework/animator_extensions.h"
#include "game/framework/service.h"
#include "game/ui/dunmarrow_ui_panel_service.h"

DESCRIBE(InitialSplashScreen)
{
    c.Extends<Component>();
}

// A quick start is in the next scene before the splash has ended.
void InitialSplashScreen::OnCreate()
{
    World::Current().Keep(GetObject());
}

Task<> InitialSplashScreen::Play()
{
    Ref<Animator> animator(GetObject().FindBelow<Animator>());
    Task<> entry = AnimatorExtensions::WaitAnimationCompleteAsync(animator, AnimationHash("On"));
    // The provider has to exist before one of its services is awaited.
    if (!ServiceProvider::Instance())
        co_await WaitUntil(&ServiceProvider::Instance);
    co_await Service::OnInitialisedAsync<DunmarrowUIPanelService>();
    co_await entry;

    // Reached only when the panel service is ready and "On" has played, whichever takes longer.
    animator->SetBool("Enabled", false);
    co_await AnimatorExtensions::WaitAnimationCompleteAsync(animator, AnimationHash("Off"));
    GetObject().Destroy();
}
