#pragma once

#include "game/framework/states/state_machine_constructor.h"
#include "game/records/shootout_result.h"

class DunmarrowUIPanelService;
class MansionService;

// The mansion's part of the root machine: "LoadMansionScene" loads the house, "MansionLoading" brings the family into
// it, "MansionLoaded" lifts the curtain, and "Mansion" is the visit itself.
class FSM_Mansion
{
public:
    static void Describe(Class<FSM_Mansion>& c);
    static void ConstructFrameworkFSM(StateMachineConstructor& fsm);
    static StateMachine& FSM();

private:
    static void State_Mansion_OnEnter(StateMachine& machine, const AnyValue& payload);
    static void State_Mansion_OnUpdate(StateMachine& machine);
    static void State_Mansion_OnExit(StateMachine& machine);
    static void State_MansionLoaded_OnEnter(StateMachine& machine, const AnyValue& payload);
    static Task<> InitMansionScene();

    static inline Ref<StateMachine> mansionFsm;
    static inline std::optional<ShootoutResult> shootoutResults; // of a debt that he comes back from
    static inline MansionService* mansionService = nullptr;
    static inline DunmarrowUIPanelService* panelService = nullptr;
};
