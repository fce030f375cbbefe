#pragma once

#include "game/framework/helpers/any_value.h"
#include "game/framework/services/service_kinds.h"
#include "game/shootout/fight_events.h"
#include "game/shootout/rooms/shootout_room.h"

#include <deque>

class ShootoutScene;

// Knows who fights, tells each fighter whom to shoot at and where to stand, and leads the fight's scene.
class ShootoutService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<ShootoutService>& c);

    // Settings of the fight
    MEMBER_ENUM(TargetLogic, Cycled, RandomCycled, Random);
    bool AreAllActorsSituated = false;
    bool WaitForSituated = true; // nobody shoots before everybody stands in his place
    bool IsLastShootout = false; // the last rival block of the city
    bool InputLocked = false;    // by the tutorial
    bool UsePerksAutomatically = false;
    TargetLogic BossTargetLogic = TargetLogic::Cycled;
    Ref<ShootoutScene> ActiveShootoutScene; // none between fights

    // Who is in the fight. All lists are of those who exist, dead or alive, in the order in which they came.
    void Fighter_Register(ShootoutTeam team, Actor_Shootout& fighter);
    void RemoveAllFighters();
    std::vector<Actor_Shootout*> GetAllActorsOnTeam(ShootoutTeam team) const;
    std::vector<Actor_Shootout*> GetLivingActorsOnTeam(ShootoutTeam team) const;
    std::vector<Actor_Shootout*> Fighter_GetAllOpposition(const Actor_Shootout& fighter) const;

    // Null when there is none
    Actor_Shootout* Fighter_Get(const Actor_Shootout& fighter) const; // the nearest living opponent
    Actor_Shootout* GetOpponentWithLowestHealth(const Actor_Shootout& fighter) const;
    Actor_Shootout* FindStrongestOpponentOf(const Actor_Shootout& fighter) const; // the one with the least power
    Actor_Shootout* GetRegenerateTarget(ShootoutTeam team) const;                 // the living one who needs it most
    Actor_Shootout* GetSecondChanceTarget() const;                                // the player's first who is down

    int GetNumUnitsFromTeamAttackingTarget(ShootoutTeam team, const Actor_Shootout& target) const;
    int GetNumberOfAlliesDown(const Actor_Shootout& fighter) const; // who are not: the living, himself included
    int GetNumberOfAlliesUnderHealthThreshold(const Actor_Shootout& fighter, double health) const;

    // Targets and places
    bool RequestTargetFighter(Actor_Shootout& fighter); // false: there is nobody
    void RequestTargetNode(Actor_Shootout& fighter);    // the nearest free one; he may get none
    static void TakeNearestNode(Actor_Shootout& fighter, std::vector<AttackNode*> nodes); // of those that are free
    std::vector<AttackNode*> Node_GetNodesOfType(AttackNode::ENodeType type) const;
    AttackNode* Node_GetFirstOfType(AttackNode::ENodeType type) const;

    void ShowCoverTutorial(); // three pages, while the fight stands still

    void InitEssentials() override;
    void InitFinal() override {}

private:
    void FtueDarkenateActors(ShootoutTeam team) const;
    Actor_Shootout* NextTargetOfBoss(std::vector<Actor_Shootout*> candidates);

    std::vector<Ref<Actor_Shootout>> fighters; // by team
    std::deque<WeakRef> bossTargetQueue;       // of all bosses; it outlasts a fight, and those who fought in it
};
