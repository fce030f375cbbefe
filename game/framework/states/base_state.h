#pragma once

#include "engine/core/signal.h"
#include "game/framework/helpers/any_value.h"

class StateMachine;

// What a state machine can be in. A state belongs to one machine for its whole life.
class BaseState : public Object
{
public:
    explicit BaseState(std::string name) : name(std::move(name)) {}

    const std::string& Name() const { return name; }
    std::string NameForLog() const override { return "state '" + name + "'"; }
    bool StateActive() const { return stateActive; } // entered and not left yet
    StateMachine& GetStateMachine() const;

    Signal<> entered; // before the state's own entry work
    Signal<> exited;  // before its exit work

    // For its machine.
    virtual void SetStateMachine(StateMachine& newMachine);
    void Enter(const AnyValue& payload);
    void Update() { OnUpdate(); }
    void Exit();

protected:
    virtual void OnEnter(const AnyValue&) {}
    virtual void OnUpdate() {}
    virtual void OnExit() {}

private:
    std::string name;
    WeakRef machine;
    bool stateActive = false;
};

using StateDelegateOnEnter = Callback<void(StateMachine&, const AnyValue& payload)>;
using StateDelegate = Callback<void(StateMachine&)>;

// A state made of callbacks, which are handed its machine.
class State : public BaseState
{
public:
    explicit State(std::string name, StateDelegateOnEnter onEnter = {}, StateDelegate onUpdate = {},
                   StateDelegate onExit = {});

protected:
    void OnEnter(const AnyValue& payload) override;
    void OnUpdate() override;
    void OnExit() override;

private:
    StateDelegateOnEnter onEnter;
    StateDelegate onUpdate;
    StateDelegate onExit;
};
