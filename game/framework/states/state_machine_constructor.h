#pragma once

#include "game/framework/events/event_manager.h"
#include "game/framework/states/state_machine.h"

// Gathers the states and transitions of one machine from all who contribute to it, in any order: a transition may name
// states that come later.
class StateMachineConstructor
{
public:
    StateMachineConstructor& AddState(Ref<BaseState> state);
    StateMachineConstructor& SetStartState(std::string name);
    StateMachineConstructor& AddTransition(std::string from, std::string to, TransitionOptions options = {});

    // Taken when the event is fired while the from state is active; the event is the payload of the new state.
    template <class T>
    StateMachineConstructor& AddTransitionOnEvent(std::string from, std::string to, TransitionOptions options = {});

    Ref<StateMachine> Construct(std::string name, StateDelegateOnEnter onEnter = {}, StateDelegate onUpdate = {},
                                StateDelegate onExit = {}) const;

private:
    OrderedMap<std::string, Ref<BaseState>> states;
    std::vector<std::function<void(StateMachine&)>> transitions;
    std::string startState;
};

template <class T>
StateMachineConstructor& StateMachineConstructor::AddTransitionOnEvent(std::string from, std::string to,
                                                                       TransitionOptions options)
{
    options.onEvent = true;
    transitions.push_back(
        [=](StateMachine& machine)
        {
            machine.AddTransition(from, to, options);
            Callback<void(const T&)> change = [to, machine = WeakRef(&machine)](const T& event)
            {
                if (auto alive = static_cast<StateMachine*>(machine.Get()))
                    alive->ChangeStateAsync(to, event, true).Forget();
            };
            BaseState& source = *machine.States().find(from)->second;
            source.entered.Add([change] { EventManager::Listen<T>(change); });
            source.exited.Add([change] { EventManager::RemoveListener<T>(change); });
        });
    return *this;
}
