#pragma once

#include "game/framework/states/state_machine_constructor.h"

class DunmarrowUIPanelService;
class ServerService;

// The login part of the root machine: the don's office. It signs the player in, as often as it takes, and lets him into
// the city.
class FSM_Login
{
public:
    static void Describe(Class<FSM_Login>& c);
    static void ConstructFrameworkFSM(StateMachineConstructor& fsm);

private:
    static void State_Login_OnEnter(StateMachine& machine, const AnyValue& payload);
    static Task<> State_LoggingIn_OnEnter();
    static void State_LoginResult_OnEnter(StateMachine& machine, const AnyValue& payload);

    static inline ServerService* serverService = nullptr;
    static inline DunmarrowUIPanelService* panelService = nullptr;
    static inline Ref<StateMachine> loginFsm;
    static inline bool readyToExit = false; // the player is let in
    static inline int failedAttempts = 0;   // in a row
};
