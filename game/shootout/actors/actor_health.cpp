/*
 * Keeps a fighter's health during a fight, apart from the capo's own record. Init copies the
 * capo's figures in, and SetCapoFinalHealth writes the result back. Damage, heals and a new
 * maximum all end in SetHealth, which tells the health bar; AddHealth and Regenerate also send the
 * number for a heal.
 */
#include "game/shootout/actors/actor_health.h"

#include "engine/core/value_types.h"
#include "game/shootout/actors/actor_attributes.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/fight_events.h"

#include <algorithm>
#include <cmath>

// No figure of a fighter grows beyond this one.
static constexpr double largest = std::numeric_limits<std::int32_t>::max();

DESCRIBE(ActorHealth)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(GodMode);
}

void ActorHealth::Init(Actor_Base&, Capo& newCapo)
{
    capo = &newCapo;
    attributes = &GetObject().Need<ActorAttributes>();
    maxHealth = std::min<double>(capo->GetMaxHealth(), largest);
    SetHealth(std::min(capo->GetCurrentHealth(), maxHealth));
}

void ActorHealth::SetHealth(double health)
{
    currentHealth = health;
    HealthBarChanged();
}

void ActorHealth::OnTakeDamage(const CalculatedDamageResult& damage)
{
    // Rounded down, so 100 less 30.2 leaves 69, and a hit that would leave 0.5 kills.
    if (IsAlive())
        SetHealth(std::floor(currentHealth - damage.rawDamageDone));
}

void ActorHealth::OnDealDamage(double rawDamageDone)
{
    const double share = attributes->LifeStealNormalised;
    if (share > 0 && currentHealth < maxHealth && IsAlive())
        AddHealth(share * rawDamageDone);
}

void ActorHealth::AddHealth(double amount)
{
    SetHealth(std::min(maxHealth, currentHealth + amount));
    Healed(amount);
}

void ActorHealth::Regenerate(double amount)
{
    // The first bit after a number sets the next one due a second later. Until then the bits raise
    // his health at once but only add up for the number.
    if (regenerated == 0)
        numberDue = FightClock::Now() + 1;
    regenerated += amount;
    SetHealth(std::min(maxHealth, currentHealth + amount));
    if (FightClock::Now() >= numberDue)
        Healed(std::exchange(regenerated, 0));
}

void ActorHealth::Revive(double amount)
{
    // A last hit may have left him at -50, which would swallow the first 50 of the heal.
    currentHealth = std::max(0.0, currentHealth);
    AddHealth(amount);
}

void ActorHealth::SetHealthNormalised(float share)
{
    SetHealth(maxHealth * std::clamp(share, 0.0f, 1.0f));
}

void ActorHealth::SetMaxHealth(double maximum)
{
    // Must be taken before maxHealth changes: 300 of 600 is a half, and becomes 500 of 1000.
    const double share = currentHealth / maxHealth;
    maxHealth = std::clamp(std::floor(maximum), 1.0, largest);
    SetHealth(maxHealth * std::min(share, 1.0));
}

void ActorHealth::SetCapoFinalHealth()
{
    // The maximum may have changed in the fight, so only the share counts: 250 of 500 makes 500
    // for a capo with 1000. The dead go home with 1.
    capo->SetHealth(IsAlive() ? currentHealth / maxHealth * capo->GetMaxHealth() : 1);
}
