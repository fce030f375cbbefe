#pragma once

#include "game/framework/states/state_machine_constructor.h"
#include "game/records/shootout_result.h"

// The city's part of the root machine.
//
// The way in: "LoadCityOverviewScene" loads what all cities share, "CityOverviewLoading" the player's city, and
// "Overview" lifts the curtain. The way to the next city begins in "CleanUpCity", behind the curtain.
class FSM_CityOverview
{
public:
    static void Describe(Class<FSM_CityOverview>& c);
    static void ConstructCityOverviewFSM(StateMachineConstructor& fsm);
    static StateMachine& FSM();

private:
    static void AddScreens();
    static void AddTransitions();

    static void State_City_OnEnter(StateMachine& machine, const AnyValue& payload);
    static void State_City_OnUpdate(StateMachine& machine);
    static void State_City_OnExit(StateMachine& machine);
    static void State_Overview_OnEnter(StateMachine& machine, const AnyValue& payload);
    static void State_SelectBuilding_OnEnter(StateMachine& machine, const AnyValue& payload);
    static void State_SelectBuilding_OnExit(StateMachine& machine);
    static void State_SelectGunSmith_OnExit(StateMachine& machine);
    static void State_SelectPolitician_OnEnter(StateMachine& machine, const AnyValue& politician);
    static void State_PreShootout_OnExit(StateMachine& machine);

    static inline Ref<StateMachine> city;
    static inline std::optional<ShootoutResult> fightResult; // that he comes back with
};
