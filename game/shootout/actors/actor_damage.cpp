/*
 * Paces a fighter's bursts and passes shots and hits on to his input events. UpdateComponent
 * counts the delay down; once it has run out, RequestDoDamage hands a burst to the DamageService
 * and starts the delay anew.
 */
#include "game/shootout/actors/actor_damage.h"

#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/fight_clock.h"

#include <algorithm>

DESCRIBE(ActorDamage)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void ActorDamage::Init(Actor_Base& actor, Capo&)
{
    fighter = dynamic_cast<Actor_Shootout*>(&actor);
    // So that nobody shoots in step, and no side begins.
    attackDelay_Timer = SharedRandom().Float(0, SecondsPerBurst());
    lastShotAt = FightClock::Now() - SharedRandom().Float(0, 1);
}

float ActorDamage::SecondsPerBurst() const
{
    // The lower bound keeps a rate of 0 from dividing by zero; the longest wait is 1 / 0.01 = 100
    // seconds.
    return 1 / std::max(0.01f, float(fighter->Attributes().FireRate));
}

bool ActorDamage::ShouldUpdate() const
{
    return fighter->Health().IsAlive();
}

void ActorDamage::UpdateComponent()
{
    if (!Service::Get<DamageService>().AttackPending())
        attackDelay_Timer = std::max(0.0, attackDelay_Timer - FightClock::Delta());
}

void ActorDamage::RequestDoDamage(Actor_Shootout& target)
{
    auto& damageService = Service::Get<DamageService>();
    // A request that comes too early is dropped and not queued, so the caller has to ask again.
    if (attackDelay_Timer > 0 || damageService.AttackPending() || target.IsDead())
        return;
    damageService.RequestBurst(*fighter, target);
    attackDelay_Timer = SecondsPerBurst();
    lastShotAt = FightClock::Now();
}

void ActorDamage::OnShotFired(const CalculatedDamageResult& result)
{
    fighter->Input().Events.DoDamage = true;
    ShotFired(result);
}

void ActorDamage::ShowHit(const SceneObject& sender)
{
    const SceneObject& body = GetObject();
    glm::vec3 way = body.Position() - sender.Position();
    // Turned into the body's own axes, so x is sideways and z is ahead. A way longer than 1 is cut
    // to length 1; a shorter one stays as it is, and a sender on the same spot gives zero instead
    // of a division by zero.
    way = glm::inverse(body.Rotation()) * (way / std::max(1.0f, glm::length(way)));
    fighter->Input().Events.TakeDamage = {true, way.x, way.z};
}
