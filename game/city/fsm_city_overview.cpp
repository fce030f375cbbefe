/*
 * Builds the city's state machine and hangs it into the root machine as the state "CityOverview".
 * Entering it runs two loading states in a row and ends in "Overview", which removes the loading
 * panels and shows the HUD. From there the screens open as states of their own, whose handlers
 * show and hide panels. Several exit handlers look at the next state to decide whether a panel or
 * the camera focus stays. The handlers share the static city and fightResult, so
 * ConstructCityOverviewFSM has to run before FSM() is used.
 */
#include "game/city/fsm_city_overview.h"

#include "engine/core/value_types.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/corrupt_politician.h"
#include "game/city/panels/pnl_building_select.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/framework/states/load_scene_state.h"
#include "game/records/global_state.h"
#include "game/ui/music/audio_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(FSM_CityOverview)
{
    c.Namespace("Dunmarrow.City");
    c.StaticOperation("ConstructCityOverviewFSM", &ConstructCityOverviewFSM);
}

StateMachine& FSM_CityOverview::FSM()
{
    // Empty until ConstructCityOverviewFSM has run; asking earlier throws instead of dereferencing
    // null.
    if (!city)
        throw InvalidOperationError("CityOverview FSM has not been initialised");
    return *city;
}

void FSM_CityOverview::ConstructCityOverviewFSM(StateMachineConstructor& fsm)
{
    city = New<StateMachine>("CityOverview", &State_City_OnEnter, &State_City_OnUpdate, &State_City_OnExit);
    city->AddState("Overview", &State_Overview_OnEnter);
    AddScreens();
    // The loading chain is built from its end: each of these states names the one that follows it,
    // which has been added before. Run forward it is "CleanUpCity", "LoadCityOverviewScene",
    // "CityOverviewLoading", "Overview".
    city->AddAsyncState(
        New<AsyncState>(
            "CityOverviewLoading", [] { return Service::Get<CityOverviewService>().LoadCityScene(); }, true),
        "Overview");
    city->AddAsyncState(New<LoadCityState>("LoadCityOverviewScene", "SCN_City"), "CityOverviewLoading");
    city->AddAsyncState(New<AsyncState>(
                            "CleanUpCity", [] { return Service::Get<CityOverviewService>().CleanUpCity(); }, true),
                        "LoadCityOverviewScene");
    AddTransitions();
    // Entering the city starts one step after "CleanUpCity", which serves only a change of city
    // from within this machine.
    city->SetStartState("LoadCityOverviewScene");

    fsm.AddState(city);
    // The login is quicker: its event is fired together with this flag.
    fsm.AddTransition("Loading", "CityOverview",
                      {.condition = &GameFrameworkBootstrapper::FrameworkInitialised, .name = "Game Loaded"});
    fsm.AddTransitionOnEvent<LoadCityEvent>("Mansion", "CityOverview", {.name = "Load City From Mansion"});
    fsm.AddTransition("CityOverview", "ShootOut", {.name = "Exit City For ShootOut"});
    fsm.AddTransition("CityOverview", "Mansion", {.name = "Exit City For Mansion"});
}

void FSM_CityOverview::AddScreens()
{
    // The handlers returned here outlive this method, so they hold the panel's id by value. The
    // empty braces further down stand in the place of the update handler.
    auto show = [](PanelID panel)
    { return [panel](StateMachine&, const AnyValue&) { Service::Get<DunmarrowUIPanelService>().Show(panel); }; };
    auto hide = [](PanelID panel)
    { return [panel](StateMachine&) { Service::Get<DunmarrowUIPanelService>().Hide(panel); }; };
    using namespace UIPanelIds;
    city->AddState("Settings", show(CityOverview_Settings), {}, hide(CityOverview_Settings));
    city->AddState("SelectBuilding", &State_SelectBuilding_OnEnter, {}, &State_SelectBuilding_OnExit);
    city->AddState("SelectGunSmith", show(CityOverview_Gunsmith), {}, &State_SelectGunSmith_OnExit);
    city->AddState("SelectPolitician", &State_SelectPolitician_OnEnter, {}, hide(CityOverview_Politician));
    city->AddState("PreShootout", show(CityOverview_PreShootout), {}, &State_PreShootout_OnExit);
}

void FSM_CityOverview::AddTransitions()
{
    // These two can be reached from every state, so the lists below name no way back to the
    // overview.
    city->AddGlobalTransition("CleanUpCity").AddGlobalTransition("Overview");
    for (const char* screen : {"Settings", "SelectBuilding", "SelectPolitician", "SelectGunSmith", "PreShootout"})
        city->AddTransition("Overview", screen);
    // "SelectBuilding" also leads to itself: choosing another building leaves and re-enters the
    // state, and its handlers then keep the panel open.
    for (const char* next : {"SelectBuilding", "SelectPolitician", "SelectGunSmith", "PreShootout"})
        city->AddTransition("SelectBuilding", next);
    // Markers, widgets and houses can be tapped while one of these two speaks.
    for (const char* speaker : {"SelectPolitician", "SelectGunSmith"})
        for (const char* next : {"SelectPolitician", "SelectGunSmith", "SelectBuilding", "PreShootout"})
            city->AddTransition(speaker, next);
    city->AddTransition("PreShootout", "PreShootout").AddTransition("PreShootout", "SelectBuilding");
}

void FSM_CityOverview::State_City_OnEnter(StateMachine&, const AnyValue& payload)
{
    // A payload of another type gives nothing here, and the result of an earlier fight is then
    // cleared rather than kept.
    auto result = payload.As<ShootoutResult>();
    fightResult = result ? std::optional(*result) : std::nullopt;
    AudioService::FSM().ChangeState("Pause");
    // From the mansion he comes without any.
    if (!Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Splash) &&
        !Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Loading))
        Service::Get<DunmarrowUIPanelService>().ShowLoadingScreen(
            Service::Get<CityOverviewService>().CurrentCitySettings().LoadingScreenTheme);
}

void FSM_CityOverview::State_City_OnUpdate(StateMachine&)
{
    Service::Get<CityOverviewService>().UpdateScene();
}

void FSM_CityOverview::State_City_OnExit(StateMachine&)
{
    // The exits of these two screens leave their panel up when the same screen follows, so leaving
    // the city hides both whatever the inner state is.
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::CityOverview_BuildingSelect);
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::CityOverview_PreShootout);
    Service::Get<DunmarrowUIPanelService>().HideHUD();
    Service::Get<CityOverviewService>().LeaveCity();
}

// The overview

void FSM_CityOverview::State_Overview_OnEnter(StateMachine&, const AnyValue&)
{
    AudioService::FSM().ChangeState("City");
    using namespace UIPanelIds;
    const bool isCovered = Service::Get<DunmarrowUIPanelService>().PanelIsActive(LoginRewards) ||
                           Service::Get<DunmarrowUIPanelService>().PanelIsActive(OfflineEarnings) ||
                           TutorialState::IsScreenDark;
    // Set before the early return below, so coming back from a screen such as "Settings" also
    // decides anew whether the camera may be moved.
    Service::Get<CityOverviewService>().SetCameraInputsActive(!isCovered);
    // Closing a screen leads to this state as well. Only after a load is there a curtain to lift
    // and a HUD to bring back.
    if (!city->PreviousState() || city->PreviousState()->Name() != "CityOverviewLoading")
        return;
    Service::Get<DunmarrowUIPanelService>().Hide(Splash);
    Service::Get<DunmarrowUIPanelService>().Hide(Loading);
    if (CitySceneState::IsCityTransitionInProgress) // it ends with the same
        return;
    Service::Get<DunmarrowUIPanelService>().ShowHUD(HUDElements::Currency | HUDElements::Settings |
                                                    HUDElements::Missions | HUDElements::CityOverview);
    // Taken out as it is read: a later round through "CleanUpCity" loads again without
    // State_City_OnEnter, and the old fight must not be shown a second time.
    const auto fight = std::exchange(fightResult, std::nullopt);
    CityOverviewScene& scene = *CityOverviewService::CityScene();
    // Stays null without a fight or after a lost one, and then no block is shown as won.
    CityBuilding_Block* won = fight && fight->Result ? scene.GetBuildingByGUID(fight->BuildingGUID) : nullptr;
    if (won)
        scene.ShowBlockWon(*won);
}

// What the player has chosen

static bool IsNext(const StateMachine& city, std::string_view state)
{
    // Without a next state the answer is no for every name, so the exit handlers below then hide
    // their panel and clear the focus.
    return city.NextState() && city.NextState()->Name() == state;
}

void FSM_CityOverview::State_SelectBuilding_OnEnter(StateMachine&, const AnyValue&)
{
    // After a change from one building to another the panel is still up, as the exit handler left
    // it, and only has to take over the new selection.
    if (Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::CityOverview_BuildingSelect))
        Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_BuildingSelect>().ShowSelected();
    else
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_BuildingSelect);
}

void FSM_CityOverview::State_SelectBuilding_OnExit(StateMachine&)
{
    if (IsNext(*city, "SelectBuilding"))
        return;
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::CityOverview_BuildingSelect);
    // The camera stays on the building for these two screens and is released for the others, such
    // as the overview or a politician.
    if (!IsNext(*city, "PreShootout") && !IsNext(*city, "SelectGunSmith"))
        Service::Get<CityOverviewService>().ClearCameraFocus();
}

void FSM_CityOverview::State_SelectGunSmith_OnExit(StateMachine&)
{
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::CityOverview_Gunsmith);
    // Going back to the building or on to "PreShootout" keeps the camera where it is.
    if (!IsNext(*city, "SelectBuilding") && !IsNext(*city, "PreShootout"))
        Service::Get<CityOverviewService>().ClearCameraFocus();
}

void FSM_CityOverview::State_SelectPolitician_OnEnter(StateMachine&, const AnyValue& politician)
{
    if (!politician.As<CorruptPolitician>())
        return;
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_Politician);
    // Show takes only the panel's id, so the politician follows in an event, fired once the panel
    // has been asked for.
    EventManager::FireGuarded("OnPolicePolitician", politician);
}

void FSM_CityOverview::State_PreShootout_OnExit(StateMachine&)
{
    // When the state follows itself the panel stays, and the enter handler calls Show for it
    // again.
    if (!IsNext(*city, "PreShootout"))
        Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::CityOverview_PreShootout);
}
