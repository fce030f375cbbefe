/*
 * Flies a pooled projectile in a straight line from where it starts to the target's place at the
 * time of the shot. Init sets up the flight and OnUpdate moves it, calling Arrive once at the
 * target and Explode at the end of the way.
 */
#include "game/shootout/effects/ec_exploding_projectile.h"

#include "engine/core/value_types.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/shootout/effects/effect_pool.h"
#include "game/shootout/fight_clock.h"

DESCRIBE(ECExplodingProjectile)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(explosionTemplate, projectileSpeed);
}

void ECExplodingProjectile::Init(Actor_Shootout& target, bool isDodged)
{
    static constexpr glm::vec4 chest{0, 1.1f, 0, 1};
    targetActor = &target;
    missesTarget = isDodged;
    // Set anew for each flight, as the pool hands out used objects again.
    hasImpacted = false;
    startPosition = GetObject().Position();
    // The 1 in w makes this a point, so the target's position counts as well as its rotation.
    targetPosition = target.GetObject().WorldMatrix() * chest;
    movementTimer = 0;
    movementDuration = glm::distance(startPosition, targetPosition) / std::max(projectileSpeed, 1.0f);
    GetObject().LookAt(targetPosition);
}

// Whom it misses, it passes by as far as it has come.
void ECExplodingProjectile::OnUpdate()
{
    movementTimer += FightClock::Delta();
    const float part = movementTimer / std::max(movementDuration, 0.001f);
    // Has to come before the test for the end: Arrive may turn a hit into a miss, which then flies
    // on.
    if (part >= 1 && !hasImpacted)
        Arrive();
    // A hit that takes 0.5 seconds ends there; a miss goes on to 1 second and twice the distance.
    if (part >= (missesTarget ? 2 : 1))
        return Explode();
    GetObject().SetPosition(startPosition + (targetPosition - startPosition) * part);
}

void ECExplodingProjectile::Arrive()
{
    hasImpacted = true;
    if (!targetActor || !targetActor->CombatBrain().IsInCover())
        return;
    missesTarget = true;
    EventManager::FireGuarded(Au_Ricochet{}, this);
}

void ECExplodingProjectile::Explode()
{
    auto& effects = *GetObject().FindInParents<EffectPool>();
    const glm::vec3 place = GetObject().Position();
    effects.Return(GetObject());
    if (!explosionTemplate.empty())
        effects.Play(explosionTemplate, place, GetObject().Rotation());
}
