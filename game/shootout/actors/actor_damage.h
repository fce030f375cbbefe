#pragma once

#include "game/shootout/actors/actor.h"

class Actor_Shootout;
struct CalculatedDamageResult;

// Fires at the pace of a fighter's gun, and flinches when he is hit.
class ActorDamage : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorDamage>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    bool ShouldUpdate() const override;
    void UpdateComponent() override;

    void RequestDoDamage(Actor_Shootout& target); // a burst, if it is his turn
    void ResetAttackDelay() { attackDelay_Timer = 0; }
    double LastShotAt() const { return lastShotAt; } // by the fight's clock

    // From the DamageService: a bullet of his leaves the gun, and one from over there hits him.
    void OnShotFired(const CalculatedDamageResult& result);
    void ShowHit(const SceneObject& sender);

    Signal<const CalculatedDamageResult&> ShotFired; // for whatever shows it

private:
    float SecondsPerBurst() const;

    Ref<Actor_Shootout> fighter;
    double attackDelay_Timer = 0; // until his next burst; it stands still while anybody shoots
    double lastShotAt = 0;
};
