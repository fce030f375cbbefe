/*
 * Holds what is seen while the game starts, and what is seen if it cannot. The first splash waits
 * for the panel service and then removes itself, while PNL_Splash asks ServiceProvider for
 * progress and message in each frame. A failure arrives by an event of the bootstrapper, an
 * obstacle by static texts. Two small labels show the state path and the version.
 */
#include "game/ui/screens/start_screens.h"

#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/animator_extensions.h"
#include "game/framework/services/service.h"
#include "game/framework/services/service_provider.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/records/current_bundle_version.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_base.h"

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
    // The splash may be there before the service provider, so that is waited for first.
    if (!ServiceProvider::Instance())
        co_await WaitUntil(&ServiceProvider::Instance);
    co_await Service::OnInitialisedAsync<DunmarrowUIPanelService>();
    // A fast start does not cut the entry short: the splash is switched off only when "On" has
    // ended and the panel service is initialised.
    co_await entry;

    animator->SetBool("Enabled", false);
    co_await AnimatorExtensions::WaitAnimationCompleteAsync(animator, AnimationHash("Off"));
    // Being persistent, the object does not go with its scene. It is destroyed last, because it
    // runs this very task.
    GetObject().Destroy();
}

DESCRIBE(StartFailureMessage)
{
    c.Extends<Component>();
    FIELDS(message, reasonText);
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

DESCRIBE(StartObstacleMessage)
{
    c.Extends<Component>();
    c.Operation("Quit", &StartObstacleMessage::Quit);
    FIELDS(titleText, bodyText);
}

void StartObstacleMessage::OnCreate()
{
    // Read once: a title or body set later is not shown by this component.
    titleText->Set(title);
    bodyText->Set(body);
    Input::BackRequested().Add(this, &StartObstacleMessage::Quit);
}

void StartObstacleMessage::Quit()
{
    FrameLoop::Current().Quit();
}

DESCRIBE(StatePathLabel)
{
    c.Extends<Component>();
}

void StatePathLabel::OnUpdate()
{
    const GameFrameworkBootstrapper* game = GameFrameworkBootstrapper::Instance();
    // Switching the setting off also clears the label, as the text is written anew in each frame.
    bool isWanted = game && game->Settings().DrawDebugFSMData && GameFSM::Exists();
    GetObject().Need<Label>().SetText(isWanted ? "Current State: " + GameFSM::FSM().CurrentStatePath() : "");
}

DESCRIBE(VersionNumber_Display)
{
    c.Extends<Component>();
}

void VersionNumber_Display::OnStart()
{
    using namespace VersionNumber;
    // Version 1.4 gives "v1.4", with SSH_ID on the line below. Without a label nothing is written.
    if (Label* label = GetObject().Find<Label>())
        label->SetText(Format("v{0}.{1}\n{2}", Version_Major, Version_Minor, SSH_ID));
}

DESCRIBE(PNL_Splash)
{
    c.Extends<UIPanel>();
    FIELDS(loadingBar, barSeconds, loadingMessageText);
}

void PNL_Splash::OnCreate()
{
    // Taken before OnUpdate writes messages into the label, so that the first text can come back.
    if (loadingMessageText)
        defaultLoadingText = loadingMessageText->AssignedLocID();
}

void PNL_Splash::OnUpdate()
{
    // Unscaled time keeps the bar moving while the game's time stands still. If the loaded share
    // falls, the bar falls with it at once.
    if (loadingBar)
        loadingBar->SetFill(
            std::min(loadingBar->Fill() + Time::UnscaledDelta() / barSeconds, ServiceProvider::PercentLoaded()));
    if (!loadingMessageText)
        return;
    std::string message = ServiceProvider::LoadingServicesMessage();
    if (message.find_first_not_of(" \t\r\n") == std::string::npos)
        loadingMessageText->SetAssignedLocID(defaultLoadingText);
    else
        loadingMessageText->SetTextDirectly(LocManager::TranslateMessage(message));
}
