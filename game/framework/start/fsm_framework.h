#pragma once

#include "game/framework/states/state_machine_constructor.h"

class GameSettings;

// The framework's own part of the root machine: "Loading", where the game waits for its services.
class FSM_Framework
{
public:
    static void Describe(Class<FSM_Framework>& c);
    static void ConstructFrameworkFSM(StateMachineConstructor& fsm);

private:
    static void State_Loading_OnEnter(StateMachine& machine, const AnyValue& payload);
    static void InitGameSettings(const GameSettings& settings);
};
