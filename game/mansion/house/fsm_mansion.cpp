/*
 * Carries a visit to the mansion from loading until the player leaves, as a machine nested in the
 * root machine. ConstructFrameworkFSM has to run first, because it makes the machine that FSM()
 * and the handlers use. Entering pauses the audio machine and puts aside a shootout result that
 * came as payload, since it can be applied only when the house is loaded. Once inside, updates go
 * on to MansionService; leaving clears the scene flag, the selection and the HUD.
 */
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/world.h"
#include "game/city/city_events.h"
#include "game/framework/services/service.h"
#include "game/framework/states/load_scene_state.h"
#include "game/framework/states/state_machine_constructor.h"
#include "game/mansion/house/mansion_scene.h"
#include "game/records/audio_cues.h"
#include "game/records/global_state.h"
#include "game/records/shootout_result.h"
#include "game/ui/music/audio_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

// The mansion's part of the root machine: "LoadMansionScene" loads the house, "MansionLoading" brings the family into
// it, "MansionLoaded" lifts the curtain, and "Mansion" is the visit itself.
class FSM_Mansion
{
public:
    static void Describe(Class<FSM_Mansion>& c);
    static void ConstructFrameworkFSM(StateMachineConstructor& fsm);
    static StateMachine& FSM();

private:
    static void State_Mansion_OnEnter(StateMachine& machine, const AnyValue& payload);
    static void State_Mansion_OnUpdate(StateMachine& machine);
    static void State_Mansion_OnExit(StateMachine& machine);
    static void State_MansionLoaded_OnEnter(StateMachine& machine, const AnyValue& payload);
    static Task<> InitMansionScene();

    static inline Ref<StateMachine> mansionFsm;
    static inline std::optional<ShootoutResult> shootoutResults; // of a debt that he comes back from
};

DESCRIBE(FSM_Mansion)
{
    c.Namespace("Dunmarrow.Mansion");
    c.StaticOperation("ConstructFrameworkFSM", &ConstructFrameworkFSM);
}

// Null until ConstructFrameworkFSM has run, so a call that comes too early throws instead of
// following an empty reference.
StateMachine& FSM_Mansion::FSM()
{
    if (!mansionFsm)
        throw InvalidOperationError("Mansion FSM has not been initialised");
    return *mansionFsm;
}

void FSM_Mansion::ConstructFrameworkFSM(StateMachineConstructor& root)
{
    mansionFsm = New<StateMachine>("Mansion", &State_Mansion_OnEnter, &State_Mansion_OnUpdate, &State_Mansion_OnExit);
    mansionFsm->AddState("MansionLoaded", &State_MansionLoaded_OnEnter);
    mansionFsm->AddAsyncState(New<AsyncState>("MansionLoading", &InitMansionScene, true), "MansionLoaded");
    mansionFsm->AddState("Mansion");
    mansionFsm->AddAsyncState(New<LoadSceneState>("LoadMansionScene", "SCN_Mansion", ScreenType::Mansion, false),
                              "MansionLoading");
    mansionFsm->AddTransition("MansionLoaded", "Mansion");
    // From here the path is LoadMansionScene, MansionLoading, MansionLoaded, Mansion. The two
    // async states name their followers above; the last step is asked for in
    // State_MansionLoaded_OnEnter.
    mansionFsm->SetStartState("LoadMansionScene");
    MansionSceneState::SceneActive = false;

    root.AddState(mansionFsm);
    root.AddTransition("Mansion", "CityOverview", {.name = "Exit Mansion For City"});
    root.AddTransition("Mansion", "ShootOut", {.name = "Exit Mansion For Shootout"});
    root.AddTransitionOnEvent<LoadMansionEvent>("CityOverview", "Mansion", {.name = "Load Mansion From City"});
}

void FSM_Mansion::State_Mansion_OnEnter(StateMachine&, const AnyValue& payload)
{
    AudioService::FSM().ChangeState("Pause");
    auto result = payload.As<ShootoutResult>();
    // A payload of another kind, or none, empties the store too, so a result left from an earlier
    // visit can't be applied to this one.
    shootoutResults = result ? std::optional(*result) : std::nullopt;
}

// Whoever can't get into his house is back in the city.
Task<> FSM_Mansion::InitMansionScene()
{
    std::string failure;
    try
    {
        auto scene = World::Current().Find<MansionScene>();
        if (!scene)
            throw InvalidOperationError("MansionScene has not been found");
        co_await scene->Init();
    }
    catch (const std::exception& error)
    {
        failure = error.what();
    }
    if (failure.empty())
        co_return;
    Log::Error("The mansion can't be shown: " + failure);
    // CityOverview is a state of the root machine and not of mansionFsm, so the change is asked of
    // the machine around it.
    mansionFsm->GetStateMachine().ChangeState("CityOverview");
}

void FSM_Mansion::State_MansionLoaded_OnEnter(StateMachine&, const AnyValue&)
{
    MansionSceneState::SceneActive = true;
    Service::Get<DunmarrowUIPanelService>().ShowHUD(HUDElements::Currency | HUDElements::Settings |
                                                    HUDElements::Missions | HUDElements::Mansion);
    // The exchange empties the store while reading it, so one shootout is applied once. This
    // happens before the loading panel is hidden.
    if (auto result = std::exchange(shootoutResults, std::nullopt))
        IMansionScene::Active->ApplyShootoutResults(*result);
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Loading);
    mansionFsm->ChangeState("Mansion");
    AudioService::FSM().ChangeState("Mansion");
}

void FSM_Mansion::State_Mansion_OnUpdate(StateMachine&)
{
    // This handler belongs to the whole nested machine, its loading states included. The check
    // keeps MansionService from updating a house that isn't ready.
    if (mansionFsm->IsInState("Mansion"))
        Service::Get<MansionService>().UpdateScene();
}

void FSM_Mansion::State_Mansion_OnExit(StateMachine&)
{
    MansionSceneState::SceneActive = false;
    // There may be no scene to clear, for instance when loading has failed and he is sent back to
    // the city.
    if (IMansionScene::Active)
        IMansionScene::Active->ClearSelection();
    Service::Get<DunmarrowUIPanelService>().HideHUD();
    EventManager::FireGuarded(Au_OnExitMansion{}, std::string("Mansion"));
}
