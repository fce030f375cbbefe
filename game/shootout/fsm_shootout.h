#pragma once

#include "game/framework/states/state_machine_constructor.h"
#include "game/shootout/settled_fight.h"

class ShootoutScene;

// The fight's part of the root machine: it loads the stage, plays the fight, shows how it ended and leads back. Whoever
// starts one enters "ShootOut" with its ShootoutInfo.
class FSM_Shootout
{
public:
    static void Describe(Class<FSM_Shootout>& c);
    static void ConstructShootoutFSM(StateMachineConstructor& fsm);

    // For a debt: the player chooses who goes. Without a callback the fight begins then.
    static void ChooseTeam(ShootoutData debt, Callback<void(const ShootoutInfo& chosenFight)> onChosen = {});

    static StateMachine& FSM();

    // After a defeat, once a fight: the player's people get up, and it goes on in the same room.
    static void Revive();     // throws when it is used up
    static int RevivalCost(); // gold
    static bool BuyRevival(); // at the end of the fight he pays. False when he can't, or it is used up

private:
    static void AddTransitions();
    static ShootoutScene* Scene();
    static void Settle(bool won);
    static void Leave();
    static void ClosePanels();

    static void State_Shootout_OnEnter(StateMachine&, const AnyValue& payload);
    static void State_Shootout_OnExit(StateMachine&);
    static Task<> LoadShootout();
    static void State_Gameplay_Main_OnUpdate(StateMachine&);
    static void State_Gameplay_Main_OnExit(StateMachine&);
    static void State_Gameplay_Defeat_OnEnter(StateMachine&, const AnyValue&);
    static void State_Gameplay_PostCombatResults_OnEnter(StateMachine&, const AnyValue& won);
    static void State_Gameplay_StartNext_OnEnter(StateMachine&, const AnyValue& payload);

    static inline Ref<StateMachine> fsm;
    static inline ShootoutInfo shootoutInfo;
    static inline bool hasRevived = false;
    static inline bool owesRevival = false;
    static inline std::optional<SettledFight> settled; // as soon as it is decided for good
};
