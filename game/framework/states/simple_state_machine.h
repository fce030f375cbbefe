/*
 * Defines states as bundles of callbacks, and a machine that holds at most one of them together
 * with the one before. The templated machine puts a map in front: it looks an enumeration value
 * up, records it and passes the state found to the plain machine.
 */
#pragma once

#include "engine/core/callback.h"
#include "engine/core/enum_names.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

#include <map>
#include <memory>
#include <optional>

class SimpleStateMachine;

// Up to three steps, which are handed the machine. Copies are the same state.
class SimpleState
{
public:
    using Step = Callback<void(SimpleStateMachine&)>;
    SimpleState(Step enter = {}, Step update = {}, Step exit = {})
        : steps(std::make_shared<Steps>(std::move(enter), std::move(update), std::move(exit)))
    {
    }
    // Compares the shared pointers, not the callbacks, so two states built separately differ even
    // with the same steps.
    bool operator==(const SimpleState&) const = default;

private:
    friend class SimpleStateMachine;
    struct Steps
    {
        Step enter, update, exit;
    };
    std::shared_ptr<const Steps> steps;
};

// The state machine of small widgets: a state, if any, and the time spent in it.
class SimpleStateMachine
{
public:
    void Update();
    void ChangeState(const std::optional<SimpleState>& state, bool canTransitionToSelf = true);

    const std::optional<SimpleState>& CurrentState() const { return currentState; }
    const std::optional<SimpleState>& PreviousState() const { return previousState; }
    float TimeSpentInCurrentState() const { return timeSpentInCurrentState; } // seconds of game time

protected:
    SimpleStateMachine() = default;

private:
    std::optional<SimpleState> currentState;
    std::optional<SimpleState> previousState;
    float timeSpentInCurrentState = 0;
};

// Its states go by the values of an enumeration.
template <NamedEnum T>
class EnumDirectedStateMachine : public SimpleStateMachine
{
public:
    using States = std::map<T, SimpleState>;

    explicit EnumDirectedStateMachine(States states) : enumValToState(std::move(states)) {}
    EnumDirectedStateMachine(T initial, States states) : EnumDirectedStateMachine(std::move(states))
    {
        // Forced, because an initial value equal to T{} would otherwise count as current already
        // and its enter step wouldn't run.
        ChangeState(initial, true);
    }

    T CurrentEnumState() const { return currentEnumState; }

    // Hides the base's ChangeState and, unlike it, does nothing by default when the value is
    // already current.
    void ChangeState(T value, bool canTransitionToSelf = false)
    {
        if (value == currentEnumState && !canTransitionToSelf)
            return;
        auto found = enumValToState.find(value);
        if (found == enumValToState.end())
            return Log::Error(
                Format("Tried to switch to state [{0}]. But this state is undefined. Remaining in state [{1}].", value,
                       currentEnumState));
        // Recorded before the steps run, so the old state's exit already reads the new value.
        currentEnumState = value;
        // Where two values share copies of one state, the base sees no change and, without
        // canTransitionToSelf, runs no steps.
        SimpleStateMachine::ChangeState(found->second, canTransitionToSelf);
    }

private:
    States enumValToState;
    T currentEnumState{};
};
