/*
 * Collects states, transitions and a start state by name, then builds a machine from them.
 * Construct adds the states before it runs the stored steps, because a step may look its source
 * state up by name, and it sets the start state last.
 */
#include "game/framework/states/state_machine_constructor.h"

StateMachineConstructor& StateMachineConstructor::AddState(Ref<BaseState> state)
{
    // A second state of the same name throws, and the first stays in place.
    if (!states.try_emplace(state->Name(), state).second)
        throw InvalidOperationError("State machine already contains a state with name: " + state->Name());
    return *this;
}

StateMachineConstructor& StateMachineConstructor::SetStartState(std::string name)
{
    startState = std::move(name);
    return *this;
}

StateMachineConstructor& StateMachineConstructor::AddTransition(std::string from, std::string to,
                                                                TransitionOptions options)
{
    // Names and options are copied into the step, since it runs only in Construct.
    transitions.push_back([=](StateMachine& machine) { machine.AddTransition(from, to, options); });
    return *this;
}

Ref<StateMachine> StateMachineConstructor::Construct(std::string name, StateDelegateOnEnter onEnter,
                                                     StateDelegate onUpdate, StateDelegate onExit) const
{
    auto machine = New<StateMachine>(std::move(name), std::move(onEnter), std::move(onUpdate), std::move(onExit));
    for (auto& [stateName, state] : states)
        machine->AddState(state);
    for (auto& add : transitions)
        add(*machine);
    if (!startState.empty())
        machine->SetStartState(startState);
    return machine;
}
