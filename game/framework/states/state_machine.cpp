/*
 * Runs a machine's states along declared transitions. Building files each transition by its source
 * or as a global one, with a separate table for those that events request. An update takes a
 * transition whose condition holds or else updates the current state, while a request finds the
 * transitions to its target and runs their callbacks. Both ways of changing end in SwitchToState,
 * which leaves the old state, enters the new one and signals. As a nested state, the machine
 * starts with its entry and stops with its exit.
 */
#include "game/framework/states/state_machine.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/loop/waits.h"
#include "game/framework/states/async_state.h"

#include <algorithm>

// Gives "City -> Shop (buy)" for a transition named buy, and "-> Shop" for a global one without a
// name.
std::string ToText(const Transition& transition)
{
    std::string text = transition.from ? transition.from->Name() + " -> " : "-> ";
    text += transition.to->Name();
    return transition.name.empty() ? text : text + " (" + transition.name + ")";
}

StateMachine& StateMachine::AddState(Ref<BaseState> state)
{
    if (states.contains(state->Name()))
        throw InvalidOperationError("State machine already contains a state with name: " + state->Name());
    // Comes before the insertion, so a state that already has an owner throws here and isn't
    // listed.
    state->SetStateMachine(*this);
    states[state->Name()] = state;
    return *this;
}

StateMachine& StateMachine::AddState(std::string stateName, StateDelegateOnEnter onEnter, StateDelegate onUpdate,
                                     StateDelegate onExit)
{
    return AddState(New<State>(std::move(stateName), std::move(onEnter), std::move(onUpdate), std::move(onExit)));
}

StateMachine& StateMachine::AddAsyncState(const Ref<AsyncState>& state, const StateOrName& next,
                                          TransitionOptions options)
{
    // Looked up before anything is added: the next state must already be known, and an unknown one
    // leaves the machine as it was.
    BaseState& target = FindOwn(next);
    AddState(state);
    state->SetTransitionOnComplete(&target);
    // The state calls ChangeState when its work is done, and that throws without a declared
    // transition.
    return AddTransition(state, &target, std::move(options));
}

StateMachine& StateMachine::SetStartState(const StateOrName& state)
{
    startState = &FindOwn(state);
    return *this;
}

StateMachine& StateMachine::AddTransition(const StateOrName& from, const StateOrName& to, TransitionOptions options)
{
    BaseState& source = FindOwn(from);
    BaseState& target = FindOwn(to);
    // A search looks into one table only, so a transition with onEvent is open neither to
    // conditions nor to ordinary requests.
    auto& known = (options.onEvent ? eventTransitions : transitions).from[&source];
    // Conditions are tried target by target.
    auto last =
        std::find_if(known.rbegin(), known.rend(), [&](const Transition& other) { return other.to == &target; });
    // The base of the reverse iterator is the place right behind the last transition to this
    // target. Declaring targets A, B and A again thus gives A, A, B.
    known.insert(last == known.rend() ? known.end() : last.base(), {std::move(options), &source, &target, {}});
    return *this;
}

StateMachine& StateMachine::AddGlobalTransition(const StateOrName& to, TransitionOptions options)
{
    BaseState& target = FindOwn(to);
    auto& known = (options.onEvent ? eventTransitions : transitions).global;
    // Only the chosen table is searched, so a target may have one global transition for events and
    // one for the rest.
    if (std::ranges::any_of(known, [&](const Transition& other) { return other.to == &target; }))
        throw InvalidOperationError("A global transition has already been defined for state: " + target.Name());
    Transition transition{std::move(options), nullptr, &target, {}};
    if (transition.onTransitionAsync)
        throw ArgumentError("A global transition can't wait for a task: " + ToText(transition));
    known.push_back(std::move(transition));
    return *this;
}

void StateMachine::StartStateMachine(const AnyValue& payload)
{
    if (!startState)
        throw InvalidOperationError("No start state set on state machine");
    Tell("Start");
    SwitchToState(*startState, payload);
}

void StateMachine::UpdateStateMachine()
{
    if (!currentState)
        return;
    // Callbacks may let go of the last other reference to the machine; this one keeps it alive
    // until the call ends.
    Ref<StateMachine> alive(this);
    for (Transition& transition : transitions.global)
    {
        // A global condition may go on holding after the change; skipping the current state keeps
        // it from being entered anew with each update.
        if (transition.to == currentState || !transition.condition || !transition.condition())
            continue;
        Tell("Triggering global transition '" + transition.name + "' from condition");
        transition.onTransition();
        return SwitchToState(*transition.to, {});
    }
    for (Transition& transition : transitions.from[currentState])
    {
        // While one transition's task runs, those behind it and the state's own update still get
        // their turn.
        if (!transition.running.IsDone() || !transition.condition || !transition.condition())
            continue;
        Tell("Triggering transition '" + transition.name + "' from condition");
        // The switch may come only in a later update, as Take waits for an async callback first.
        // In this one the old state isn't updated.
        return Take(transition).Forget();
    }
    currentState->Update();
}

void StateMachine::StopStateMachine()
{
    Tell("Stop");
    // Take alone sets running, and it is given transitions from this table only, so the event
    // table has nothing to stop.
    for (auto& [from, open] : transitions.from)
        for (Transition& transition : open)
            transition.running.Stop(); // it leads nowhere any more
    if (currentState)
        currentState->Exit();
}

void StateMachine::ChangeState(const StateOrName& target, const AnyValue& payload, bool onEvent)
{
    Ref<StateMachine> alive(this);
    BaseState& to = Find(target);
    // Several transitions with different conditions may lead to one target. A request ignores the
    // conditions and therefore runs the callbacks of them all.
    for (Transition* transition : TransitionsTo(to, onEvent))
    {
        if (transition->onTransitionAsync)
            throw InvalidOperationError(Format("Transition callback from state {0} to {1} has an async transition but "
                                               "the non-async 'ChangeState' method was called",
                                               currentState->Name(), to.Name()));
        transition->onTransition();
    }
    SwitchToState(to, payload);
}

Task<> StateMachine::ChangeStateAsync(StateOrName target, AnyValue payload, bool onEvent)
{
    // The target holds only a view of the name, so it is resolved before the first wait, after
    // which the caller's text may be gone.
    BaseState& to = Find(target);
    for (Transition* transition : TransitionsTo(to, onEvent))
    {
        // Tasks run one after another: each is done before the next transition's callback begins.
        if (transition->onTransitionAsync)
            co_await transition->onTransitionAsync();
        else
            transition->onTransition();
    }
    SwitchToState(to, payload);
}

Task<> StateMachine::ReturnToPreviousStateAsync()
{
    // The way back needs a declared transition like any other request.
    if (previousState)
        return ChangeStateAsync(previousState);
    Log::Warning("FSM " + Name() +
                 "@ Tried returning to the Previous State. However, no Previous State has been assigned.");
    return {};
}

Task<> StateMachine::WaitEnterStateAsync(StateOrName target)
{
    BaseState& awaited = Find(target);
    // Looks once a frame, so a state that was entered and left between two looks goes unnoticed.
    // If it is current already, there is no wait.
    while (currentState != &awaited)
        co_await NextFrame();
}

bool StateMachine::IsInState(const StateOrName& state) const
{
    if (state.state)
        return currentState == state.state;
    // Unlike in Find, an unknown name is no error here but simply false.
    return currentState && currentState->Name() == state.name;
}

std::string StateMachine::CurrentStatePath() const
{
    if (!currentState)
        return "<None>";
    auto nested = dynamic_cast<StateMachine*>(currentState);
    // The outermost machine's own name isn't part of the path. A nested machine "Shop" without a
    // current state gives "Shop.<None>".
    return nested ? nested->Name() + "." + nested->CurrentStatePath() : currentState->Name();
}

void StateMachine::SetLogLevel(LogLevel level, bool recursive)
{
    logLevel = level;
    if (!recursive)
        return;
    for (auto& [name, state] : states)
        if (auto nested = state.As<StateMachine>())
            nested->SetLogLevel(level);
}

void StateMachine::SetStateMachine(StateMachine& parent)
{
    BaseState::SetStateMachine(parent);
    // Takes over the parent's level as it is now, for machines nested further down as well. Later
    // changes arrive through the parent's recursive SetLogLevel.
    SetLogLevel(parent.logLevel);
}

void StateMachine::OnEnter(const AnyValue& payload)
{
    // The machine's own callback comes before its start state is entered, and both get the same
    // payload. Update and exit keep this order too: own callback first, then the inner state.
    State::OnEnter(payload);
    StartStateMachine(payload);
}

void StateMachine::OnUpdate()
{
    State::OnUpdate();
    UpdateStateMachine();
}

void StateMachine::OnExit()
{
    State::OnExit();
    StopStateMachine();
}

BaseState& StateMachine::Find(const StateOrName& state) const
{
    // A state given directly is taken as it is. While a state is current, TransitionsTo then
    // refuses it if no transition leads there.
    if (state.state)
        return *state.state;
    auto found = states.find(state.name);
    if (found == states.end())
        throw InvalidOperationError(Format("No state found with name '{0}'", state.name));
    return *found->second;
}

// For declarations: the state must be one of ours, however it is given.
BaseState& StateMachine::FindOwn(const StateOrName& state) const
{
    // A state given directly is found by its name and then compared, since another machine's state
    // may bear the same name.
    auto found = states.find(state.name);
    if (found == states.end() || (state.state && found->second != state.state))
        throw InvalidOperationError("State machine does not contain state: " + std::string(state.name));
    return *found->second;
}

// The transitions whose callbacks a request runs on its transition.
std::vector<Transition*> StateMachine::TransitionsTo(const BaseState& target, bool onEvent)
{
    // Without a current state there is nothing to come from, so the first change needs no
    // transition and runs no callbacks.
    if (!currentState)
        return {};
    Transitions& open = onEvent ? eventTransitions : transitions;
    for (Transition& transition : open.global)
    {
        if (transition.to != &target)
            continue;
        Tell("Change state with global transition '" + transition.name + "'");
        // A global transition stands alone: callbacks of the current state's own transitions to
        // the same target don't run.
        return {&transition};
    }
    std::vector<Transition*> found;
    for (Transition& transition : open.from[currentState])
    {
        if (transition.to != &target)
            continue;
        Tell("Change state with transition '" + transition.name + "'");
        found.push_back(&transition);
    }
    if (found.empty())
        throw InvalidOperationError(
            Format("No transition defined for state '{0}' to '{1}'", currentState->Name(), target.Name()));
    return found;
}

Task<> StateMachine::Take(Transition& transition)
{
    if (transition.onTransitionAsync)
    {
        // Kept in the transition, where UpdateStateMachine sees that it is busy and
        // StopStateMachine can stop it.
        transition.running = transition.onTransitionAsync();
        co_await transition.running;
    }
    else
        transition.onTransition();
    SwitchToState(*transition.to, {});
}

void StateMachine::SwitchToState(BaseState& target, const AnyValue& payload)
{
    Ref<StateMachine> alive(this);
    Tell(Format("Switch from state '{0}' to '{1}'", currentState ? currentState->Name() : "<None>", target.Name()));
    nextState = &target;
    if (currentState)
    {
        currentState->Exit();
        previousState = currentState; // by now another one, if the exit asked for a change
    }
    currentState = &target;
    target.Enter(payload);
    // Reports the state that is current by now, which isn't the target if its entry work has
    // already moved the machine on.
    onStateEntered(*currentState);
}

void StateMachine::Tell(const std::string& text) const
{
    if (logLevel == LogLevel::Verbose)
        Log::Info("FSM " + Name() + "@ " + text);
}
