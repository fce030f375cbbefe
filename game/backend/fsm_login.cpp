#include "game/backend/fsm_login.h"

#include "engine/core/value_types.h"
#include "game/framework/states/load_scene_state.h"
#include "game/records/game_events.h"

DESCRIBE(FSM_Login)
{
    c.Namespace("Dunmarrow.Login");
    c.StaticOperation("ConstructFrameworkFSM", &ConstructFrameworkFSM);
}

void FSM_Login::ConstructFrameworkFSM(StateMachineConstructor& fsm)
{
    Ref<StateMachine> login = New<StateMachine>("Login");
    login->AddState("Login_LoggingIn");
    login->AddAsyncState(New<LoadSceneState>("Login_Loading", "SCN_Login"), "Login_LoggingIn");
    login->SetStartState("Login_Loading");
    fsm.AddState(login);
    fsm.AddTransitionOnEvent<GameStartupCompleteEvent>("Loading", "Login", {.name = "Game Loaded (Login)"});
}
