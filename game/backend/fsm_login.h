#pragma once

#include "game/framework/states/state_machine_constructor.h"

// The login part of the root machine.
class FSM_Login
{
public:
    static void Describe(Class<FSM_Login>& c);
    static void ConstructFrameworkFSM(StateMachineConstructor& fsm);
};
