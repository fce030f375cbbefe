#pragma once

#include "engine/core/ordered_map.h"
#include "engine/loop/task.h"
#include "game/framework/start/game_settings.h"
#include "game/framework/states/base_state.h"

#include <list>
#include <unordered_map>

// What belongs to the way from one state to another; all of it may be left out.
struct TransitionOptions
{
    Callback<bool()> condition;           // once it holds, the machine takes the transition by itself
    Callback<void()> onTransition;        // before the old state is left
    Callback<Task<>()> onTransitionAsync; // in its place: the old state stays until the task is done
    std::string name;                     // for the log
    bool onEvent = false;                 // open only to requests that an event makes
};

struct Transition : TransitionOptions
{
    BaseState* from = nullptr; // none: from any state
    BaseState* to = nullptr;
    Task<> running; // the machine doesn't take it by itself again before this is done
};

std::string ToText(const Transition& transition);

class AsyncState;

// States may be given by name or directly.
struct StateOrName
{
    StateOrName(const char* name) : name(name) {}
    StateOrName(std::string_view name) : name(name) {}
    StateOrName(const std::string& name) : name(name) {}
    StateOrName(BaseState* state) : name(state->Name()), state(state) {}
    template <std::derived_from<BaseState> T>
    StateOrName(const Ref<T>& state) : StateOrName(state.Get())
    {
    }

    std::string_view name;
    BaseState* state = nullptr;
};

// Moves between its states along declared transitions. It is a state itself, so machines nest: with each entry it
// begins at its start state, and its parent's transitions are tried before its own. Its callbacks are handed the
// parent.
class StateMachine : public State
{
public:
    using State::State;

    // Building: first the states, then the transitions between them.
    StateMachine& AddState(Ref<BaseState> state);
    StateMachine& AddState(std::string stateName, StateDelegateOnEnter onEnter = {}, StateDelegate onUpdate = {},
                           StateDelegate onExit = {});
    StateMachine& AddAsyncState(const Ref<AsyncState>& state, const StateOrName& next, TransitionOptions options = {});
    StateMachine& SetStartState(const StateOrName& state);
    StateMachine& AddTransition(const StateOrName& from, const StateOrName& to, TransitionOptions options = {});
    StateMachine& AddGlobalTransition(const StateOrName& to, TransitionOptions options = {}); // from any state

    // Running, by the owner. An update takes the first transition whose condition holds, or else
    // updates the current state.
    void StartStateMachine(const AnyValue& payload = {});
    void UpdateStateMachine();
    void StopStateMachine(); // leaves the current state, which stays current

    // A request needs a transition to the state, whatever its condition. It is met at once: within a callback of
    // another change the machine passes through the state, and the outer change then goes on.
    void ChangeState(const StateOrName& target, const AnyValue& payload = {}, bool onEvent = false);
    Task<> ChangeStateAsync(StateOrName target, AnyValue payload = {}, bool onEvent = false);
    Task<> ReturnToPreviousStateAsync();
    Task<> WaitEnterStateAsync(StateOrName target);

    BaseState* CurrentState() const { return currentState; }
    BaseState* PreviousState() const { return previousState; }
    BaseState* NextState() const { return nextState; } // the latest target, set before the old state is left
    BaseState* StartState() const { return startState; }
    bool IsInState(const StateOrName& state) const;
    std::string CurrentStatePath() const; // "CityOverview.Overview"
    const OrderedMap<std::string, Ref<BaseState>>& States() const { return states; }
    Signal<BaseState&> onStateEntered;

    void SetLogLevel(LogLevel level, bool recursive = true); // only Verbose says anything
    void SetStateMachine(StateMachine& parent) override;

protected:
    void OnEnter(const AnyValue& payload) override;
    void OnUpdate() override;
    void OnExit() override;

private:
    // Lists, so that a transition stays in its place while its callbacks run.
    struct Transitions
    {
        std::list<Transition> global; // one a target
        std::unordered_map<BaseState*, std::list<Transition>> from;
    };

    BaseState& Find(const StateOrName& state) const;
    BaseState& FindOwn(const StateOrName& state) const;
    std::vector<Transition*> TransitionsTo(const BaseState& target, bool onEvent);
    Task<> Take(Transition& transition);
    void SwitchToState(BaseState& target, const AnyValue& payload);
    void Tell(const std::string& text) const;

    OrderedMap<std::string, Ref<BaseState>> states;
    Transitions transitions;
    Transitions eventTransitions; // for requests that an event makes
    BaseState* currentState = nullptr;
    BaseState* previousState = nullptr;
    BaseState* nextState = nullptr;
    BaseState* startState = nullptr;
    LogLevel logLevel = LogLevel::None;
};
