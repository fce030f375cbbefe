#include "game/city/fsm_city_overview.h"

#include "engine/core/value_types.h"
#include "game/city/city_overview_service.h"
#include "game/framework/states/async_state.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/popup_queue_service.h"

static constexpr const char* loadState = "LoadCityOverviewScene";

DESCRIBE(FSM_CityOverview)
{
    c.Namespace("Dunmarrow.City");
    c.Inject(&cityService);
    c.Inject(&panelService);
    c.Inject(&popupQueueService);
    c.StaticOperation("ConstructCityOverviewFSM", &ConstructCityOverviewFSM);
}

void FSM_CityOverview::ConstructCityOverviewFSM(StateMachineConstructor& fsm)
{
    city = New<StateMachine>("CityOverview", StateDelegateOnEnter(), &State_City_OnUpdate, &State_City_OnExit);
    city->AddState("Overview", &State_Overview_OnEnter);
    city->AddState("SelectBuilding", &State_SelectBuilding_OnEnter, {}, &State_SelectBuilding_OnExit);
    city->AddState("PreShootout", &State_PreShootout_OnEnter, {}, &State_PreShootout_OnExit);
    city->AddAsyncState(New<AsyncState>(
                            loadState, [] { return cityService->LoadCityScene(); }, true),
                        "Overview");
    for (const char* busy : {"SelectBuilding", "PreShootout"})
        city->AddTransition("Overview", busy).AddTransition(busy, "Overview").AddTransition(busy, loadState);
    city->AddTransition("Overview", loadState);
    city->SetStartState(loadState);
    fsm.AddState(city).AddState(New<State>("Mansion")).AddState(New<State>("ShootOut"));
}

void FSM_CityOverview::State_Overview_OnEnter(StateMachine&, const AnyValue&)
{
    if (!city->PreviousState() || city->PreviousState()->Name() != loadState)
        return;
    panelService->Hide(UIPanelIds::Splash);
    panelService->Hide(UIPanelIds::Loading);
    panelService->ShowHUD(HUDElements::Currency | HUDElements::CityOverview);
    popupQueueService->CheckForQueuedPopup();
}

void FSM_CityOverview::State_SelectBuilding_OnEnter(StateMachine&, const AnyValue&)
{
    panelService->Show(UIPanelIds::CityOverview_BuildingSelect);
}

void FSM_CityOverview::State_SelectBuilding_OnExit(StateMachine&)
{
    panelService->Hide(UIPanelIds::CityOverview_BuildingSelect);
}

void FSM_CityOverview::State_PreShootout_OnEnter(StateMachine&, const AnyValue&)
{
    panelService->Show(UIPanelIds::CityOverview_PreShootout);
}

void FSM_CityOverview::State_PreShootout_OnExit(StateMachine&)
{
    panelService->Hide(UIPanelIds::CityOverview_PreShootout);
}

void FSM_CityOverview::State_City_OnUpdate(StateMachine&)
{
    cityService->UpdateScene();
}

void FSM_CityOverview::State_City_OnExit(StateMachine&)
{
    cityService->LeaveCity();
}
