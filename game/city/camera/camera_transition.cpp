/*
 * Takes the player into a city: it hides the HUD, flies the camera over the city by an animation,
 * then runs story and greeting, saves, and brings the HUD back. Each stage waits for the one
 * before, except the fade, which runs beside the flight and is waited for afterwards. A flag
 * outside the controller marks the whole way as in progress. During the flight the animator moves
 * the camera; at its end place and level are handed to shown and the hand, so the normal view goes
 * on from there.
 */
#include "engine/core/log.h"
#include "engine/loop/waits.h"
#include "engine/scene/animator.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/city_stories.h"
#include "game/city/panels/pnl_claim_reward.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/screens/pnl_fade.h"

void CameraController::CameraTransition_CityEnter(std::shared_ptr<const AnimationController> flight)
{
    // Reads and sets the flag in one go, so a second call during the way starts nothing.
    if (!std::exchange(CitySceneState::IsCityTransitionInProgress, true))
        Run(Transition_CityEnter(std::move(flight)));
}

void CameraController::OnDisable()
{
    // The flag outlives this controller; left set, it would refuse the next entry.
    CitySceneState::IsCityTransitionInProgress = false; // the player has left during the flight
}

// Whatever goes wrong on the way, the player gets his city.
Task<> CameraController::Transition_CityEnter(std::shared_ptr<const AnimationController> flight)
{
    auto hiddenWidgets = std::make_unique<HiddenCityWidgets>();
    Service::Get<DunmarrowUIPanelService>().HideHUD();
    // Only the flight is guarded: if it throws, the error is logged and story, greeting and saving
    // still follow.
    try
    {
        Task<> way = Transition_CityEnter_Routine(std::move(flight));
        co_await way;
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("The way into the city ended early: {0}", error.what()));
    }
    std::function<bool()> hasFaded = []
    { return !Service::Get<DunmarrowUIPanelService>().AnyPanelIsActive<PNL_Fade>(); };
    co_await WaitUntil(hasFaded); // the fade hides the HUD when it ends
    Task<> story = ICityStories::TriggerCityNarrativeEvent(CityEvents::Enter);
    co_await story;
    Task<> greeting = PNL_ClaimReward::GreetInNewCity(); // also where nobody flew
    co_await greeting;
    // Set after the greeting but before saving, so that the save holds it.
    CityOverviewService::cityData().HasSeenCity = true; // whoever leaves earlier is greeted when he comes back
    SaveGameService::SaveGame();
    hiddenWidgets.reset();
    CitySceneState::IsCityTransitionInProgress = false;
    co_await NextFrame();
    // Brings back the HUD, and with it the counters that the next line sends gains to.
    OnCityLoaded();
    Service::Get<CurrencyService>().ShowUnseenGains(); // what the greeting told of is on its way to the counters
}

Task<> CameraController::Transition_CityEnter_Routine(std::shared_ptr<const AnimationController> flight)
{
    // Without a flight this ends at once, and the caller goes on with the rest.
    if (!flight)
        co_return;
    // Not awaited here; the caller's hasFaded waits for its end.
    PNL_Fade::FadeDown(3).Forget();
    std::function<bool()> isInSight = []
    { return !Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Loading); };
    co_await WaitUntil(isInSight);
    Task<> way = Fly(std::move(flight));
    co_await way;
    // Other kinds of settings have no buffer time, and the cast then gives null.
    if (auto* settings = dynamic_cast<const CameraSettings_City*>(&Settings()))
        co_await Delay(settings->transitionBufferTime);
}

Task<> CameraController::Fly(std::shared_ptr<const AnimationController> flight)
{
    // Needs at least one purchasable building, as front is taken unchecked.
    GetObject().SetPosition(CityOverviewService::CityScene()->PurchasableBuildings().front()->GetObject().Position());
    introAnimator->SetController(std::move(flight));
    introAnimator->SetEnabled(true);
    // Lets a frame pass before the animator's progress is first read.
    co_await NextFrame();
    std::function<bool()> hasArrived = [this] { return introAnimator->CurrentState().NormalizedTime() >= 1; };
    co_await WaitUntil(hasArrived);
    introAnimator->SetEnabled(false);
    // Needs shown to be set already, as LookAtAll does.
    shown->place = geometry.GroundBehind(GetObject().Position()); // the first business stays in sight
    hand.ZoomTo(FlownLevel());
}

// The flight was made for a wide window.
float CameraController::FlownLevel() const
{
    const CameraSettings& settings = Settings();
    // The camera's height divided by the height of one level: 300 / 10 gives level 30. Where the
    // farthest level is 66 instead of 55, it becomes 36.
    return sceneCamera->GetObject().Local().position.y / settings.zoomStep.y *
           (hand.Farthest() / settings.zoomOutLimit);
}

void CameraController::OnLateUpdate()
{
    // Stops as soon as Fly disables the animator.
    if (introAnimator && introAnimator->IsEnabled())
        sceneCamera->size = FlownLevel();
}

void CameraController::OnCityLoaded()
{
    Service::Get<DunmarrowUIPanelService>().ShowHUD(HUDElements::Currency | HUDElements::Settings |
                                                    HUDElements::Missions | HUDElements::CityOverview);
    // Stays inactive while a panel is open. The events come after this, so their listeners find
    // the HUD and this flag already set.
    isActive = !Service::Get<DunmarrowUIPanelService>().AnyPanelIsActive<DunmarrowUIPanel>();
    EventManager::FireGuarded("CityTransitionCompleteEvent", this);
    EventManager::FireGuarded(
        DunmarrowUIPanelService::OnPanelsModified{Service::Get<DunmarrowUIPanelService>().ActivePanels()}, this);
}
