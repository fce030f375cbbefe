/*
 * Ties a state to one machine and surrounds its entry and exit work with the active flag and the
 * signals. The machine has to be set before anything asks for it, as the callback state does to
 * hand it on.
 */
#include "game/framework/states/base_state.h"

#include "engine/core/errors.h"
#include "engine/core/text.h"
#include "game/framework/states/state_machine.h"

StateMachine& BaseState::GetStateMachine() const
{
    if (Object* owner = machine.Get())
        return static_cast<StateMachine&>(*owner);
    throw InvalidOperationError("State machine has not been set on this state");
}

void BaseState::SetStateMachine(StateMachine& newMachine)
{
    // Throws for the same machine as well, as long as that one lives.
    if (machine.Get())
        throw InvalidOperationError(
            Format("State {0} has been added to multiple state machines ({1} and {2}), this is not allowed", name,
                   GetStateMachine().Name(), newMachine.Name()));
    machine = WeakRef(&newMachine);
}

void BaseState::Enter(const AnyValue& payload)
{
    // Set first, so that listeners and the entry work already find the state active.
    stateActive = true;
    entered();
    OnEnter(payload);
}

void BaseState::Exit()
{
    stateActive = false;
    exited();
    OnExit();
}

State::State(std::string name, StateDelegateOnEnter onEnter, StateDelegate onUpdate, StateDelegate onExit)
    : BaseState(std::move(name)), onEnter(std::move(onEnter)), onUpdate(std::move(onUpdate)), onExit(std::move(onExit))
{
}

void State::OnEnter(const AnyValue& payload)
{
    // The machine is looked up only for a callback that is set, so a state without callbacks needs
    // none.
    if (onEnter)
        onEnter(GetStateMachine(), payload);
}

void State::OnUpdate()
{
    if (onUpdate)
        onUpdate(GetStateMachine());
}

void State::OnExit()
{
    if (onExit)
        onExit(GetStateMachine());
}
