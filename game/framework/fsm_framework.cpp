/*
 * Builds a state machine with the single state "Loading", where it also starts. Entering that
 * state sets the target frame rate from the settings of the framework's bootstrapper.
 */
#include "game/framework/fsm_framework.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "game/framework/game_framework_bootstrapper.h"

DESCRIBE(FSM_Framework)
{
    c.Namespace("Dunmarrow.Framework");
    c.StaticOperation("ConstructFrameworkFSM", &ConstructFrameworkFSM);
}

void FSM_Framework::ConstructFrameworkFSM(StateMachineConstructor& fsm)
{
    fsm.AddState(New<State>("Loading", &State_Loading_OnEnter));
    fsm.SetStartState("Loading");
}

void FSM_Framework::State_Loading_OnEnter(StateMachine&, const AnyValue&)
{
    // The bootstrapper must exist before the machine enters this state.
    Time::SetTargetFrameRate(GameFrameworkBootstrapper::Instance()->Settings().TargetFrameRate);
}
