#include "game/city/fsm_city_overview.h"

#include "engine/core/value_types.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/pnl_building_select.h"
#include "game/framework/states/async_state.h"
#include "game/records/global_state.h"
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
    for (const char* from : {"Overview", "SelectBuilding", "PreShootout"})
        for (const char* to : {"Overview", "SelectBuilding", "PreShootout", loadState})
            city->AddTransition(from, to);
    city->SetStartState(loadState);
    fsm.AddState(city).AddState(New<State>("Mansion")).AddState(New<State>("ShootOut"));
}

void FSM_CityOverview::State_Overview_OnEnter(StateMachine&, const AnyValue&)
{
    if (!city->PreviousState() || city->PreviousState()->Name() != loadState)
        return;
    panelService->Hide(UIPanelIds::Splash);
    panelService->Hide(UIPanelIds::Loading);
    if (CitySceneState::IsCityTransitionInProgress) // it ends with the same
        return;
    panelService->ShowHUD(HUDElements::Currency | HUDElements::CityOverview);
    popupQueueService->CheckForQueuedPopup();
}

void FSM_CityOverview::State_SelectBuilding_OnEnter(StateMachine&, const AnyValue&)
{
    if (panelService->PanelIsActive(UIPanelIds::CityOverview_BuildingSelect))
        panelService->GetPanel<PNL_BuildingSelect>().ShowSelected();
    else
        panelService->Show(UIPanelIds::CityOverview_BuildingSelect);
}

void FSM_CityOverview::State_SelectBuilding_OnExit(StateMachine&)
{
    if (!city->NextState() || city->NextState()->Name() != "SelectBuilding")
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
