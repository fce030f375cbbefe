#pragma once

#include "game/framework/states/state_machine_constructor.h"

class DunmarrowUIPanelService;
class PopupQueueService;

// The city's part of the root machine, with "Mansion" and "ShootOut" beside it: places that can only be left as yet.
class FSM_CityOverview
{
public:
    static void Describe(Class<FSM_CityOverview>& c);
    static void ConstructCityOverviewFSM(StateMachineConstructor& fsm);

private:
    static void State_Overview_OnEnter(StateMachine& machine, const AnyValue& payload);
    static void State_City_OnExit(StateMachine& machine);

    static inline DunmarrowUIPanelService* panelService = nullptr;
    static inline PopupQueueService* popupQueueService = nullptr;
};
