#pragma once

#include "game/shootout/actors/actor.h"

// The gun that an actor carries, at the level that he has it.
class ActorLoadout : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorLoadout>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    bool ShouldUpdate() const override { return false; }

    const WeaponData& Weapon() const { return *weapon; }
    const std::shared_ptr<const WeaponData>& SharedWeapon() const { return weapon; }

    // What its tables say at this level; each bullet asks.
    struct WeaponFigures
    {
        double damagePerSecond = 1;
        float burstsPerSecond = 1;
        int bulletsPerBurst = 1;
        float secondsBetweenBullets = 0.1f;
    };
    const WeaponFigures& Figures() const { return figures; }

private:
    std::shared_ptr<const WeaponData> weapon;
    WeaponFigures figures;
};
