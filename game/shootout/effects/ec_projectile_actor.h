#pragma once

#include "engine/scene/curve.h"
#include "game/family/things/weapon_settings.h"
#include "game/shootout/actors/actor.h"

class Lamp;
struct CalculatedDamageResult;

// Shows each shot of a fighter: the flash that lights him up, the shell that jumps out and the bullet on its way.
class ECprojectileActor final : public Component, public IActorComponent
{
public:
    static void Describe(Class<ECprojectileActor>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    bool ShouldUpdate() const override { return false; }

private:
    void Fire(const CalculatedDamageResult& result);
    void Flash(float progress);

    Ref<Lamp> MuzzleFlashLight;
    Curve MuzzleFlashCurve; // its strength, up to 1 ÷ its duration
    float MuzzleFlashDuration = 0.1f;

    Ref<Actor_Base> owner;
    WeaponSettings::WeaponProjectiles projectiles;
};
