#include "game/city/fsm_city_overview.h"

#include "engine/core/value_types.h"
#include "game/framework/states/load_scene_state.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/popup_queue_service.h"

DESCRIBE(FSM_CityOverview)
{
    c.Namespace("Dunmarrow.City");
    c.Inject(&panelService);
    c.Inject(&popupQueueService);
    c.StaticOperation("ConstructCityOverviewFSM", &ConstructCityOverviewFSM);
}

void FSM_CityOverview::ConstructCityOverviewFSM(StateMachineConstructor& fsm)
{
    Ref<StateMachine> city =
        New<StateMachine>("CityOverview", StateDelegateOnEnter(), StateDelegate(), &State_City_OnExit);
    city->AddState("Overview", &State_Overview_OnEnter);
    city->AddAsyncState(New<LoadCityState>("LoadCityOverviewScene", "SCN_City"), "Overview");
    city->SetStartState("LoadCityOverviewScene");
    fsm.AddState(city).AddState(New<State>("Mansion")).AddState(New<State>("ShootOut"));
}

void FSM_CityOverview::State_Overview_OnEnter(StateMachine&, const AnyValue&)
{
    CitySceneState::SceneActive = CitySceneState::HasLoadedCityAtLeastOnce = true;
    panelService->Hide(UIPanelIds::Splash);
    panelService->Hide(UIPanelIds::Loading);
    panelService->ShowHUD(HUDElements::Currency | HUDElements::CityOverview);
    popupQueueService->CheckForQueuedPopup();
}

void FSM_CityOverview::State_City_OnExit(StateMachine&)
{
    SaveGameService::SaveGame(); // with the time at which he left
    CitySceneState::SceneActive = false;
}
