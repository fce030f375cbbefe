#pragma once

#include "game/shootout/actors/actor.h"

class Actor_Shootout;

// Drives a fighter: to his place, into his cover, at his target, and out of the room once it is won. Whom he shoots and
// where he stands, the ShootoutService tells him.
class ActorBrain_Shootout : public ActorBrain
{
public:
    static void Describe(Class<ActorBrain_Shootout>& c);

    MEMBER_ENUM(States, Idle, Moving, Situated, Fighting, Cover, MovingToEnd, Dead);

    void Init(Actor_Base& actor) override;
    void UpdateScript() override;

    // Orders
    void ResetBrain();     // he forgets place and target, and begins anew; the dead stay dead
    void Revive();         // they go back to their places once they stand
    void RunToEndOfKit();  // the room is won
    void JumpToEndOfKit(); // he is at the door at once, if he runs there
    void RequestEnterCover();
    void RequestLeaveCover();
    bool RequestTargetFighter(); // false: there is nobody to shoot at
    void SetTargetNode(AttackNode& node);

    // How it stands with him
    States State() const { return state; }
    bool IsInCombat() const { return state != States::Dead && state != States::MovingToEnd; }
    bool IsInCover() const { return state == States::Cover; } // nothing hits him
    bool CanChargePerk() const { return IsInCombat() && !IsInCover(); }
    bool IsSituated() const { return state != States::Idle && state != States::Moving; }
    bool CanEnterCover() const { return StandsAndFights() && CoverCooldownTimer <= 0; }
    AttackNode* TargetNode() const { return targetNode.Get(); }

    Ref<Actor_Shootout> TargetFighter;
    float CoverTimer = 0;         // seconds that he may still hide
    float CoverCooldownTimer = 0; // and until he may again
    Signal<bool> CoverToggled;    // he has ducked, or come up

protected:
    void OnDestroy() override;

private:
    bool StandsAndFights() const { return state == States::Situated || state == States::Fighting; }
    void ChangeState(States next);
    void Enter();
    void Update();
    void Leave();
    void UpdateMoving();
    void UpdateSituated();
    void UpdateFighting();
    void UpdateCover();
    void UpdateMovingToEnd();
    void Shoot();
    bool IsAtNode() const;
    void MoveToNode(const AttackNode& node);
    void SoundSteps() const;
    void StopMove();
    void ReleaseNode();
    void RetargetAfterBurst(const struct Event_DamageCycleComplete& event);

    bool automatic = false;         // he takes cover by himself
    bool firesPerksAtOnce = false;  // as rivals do
    float minDistanceToNode = 0.2f; // so near he has arrived
    float maxStationaryTime = 1;    // or when he hasn't got any further for so long

    Ref<Actor_Shootout> fighter;
    States state = States::Idle;
    float stateTime = 0;
    float shootTime = 0; // until he takes cover by himself
    float targetInCoverTime = 0;
    Ref<AttackNode> targetNode;
    Ref<AttackNode> endNode;
};
