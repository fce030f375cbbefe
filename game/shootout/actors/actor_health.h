#pragma once

#include "game/shootout/actors/actor.h"

struct CalculatedDamageResult;

// What a fighter can still take.
class ActorHealth : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorHealth>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    bool ShouldUpdate() const override { return false; }

    double CurrentHealth() const { return currentHealth; }
    double MaxHealth() const { return maxHealth; }
    float HealthNormalised() const { return float(currentHealth / maxHealth); }
    bool IsAlive() const { return currentHealth > 0; }

    void OnTakeDamage(const CalculatedDamageResult& damage); // the dead take none
    void OnDealDamage(double rawDamageDone);                 // some of it may come back to him
    void AddHealth(double amount);                           // up to his maximum; a number tells all of it
    void Regenerate(double amount);                          // bit by bit: a number a second
    void Revive(double amount);                              // with so much, however hard the last hit was
    void SetHealthNormalised(float share);
    void SetMaxHealth(double maximum); // he keeps his share of it

    void SetCapoFinalHealth(); // he takes his share of it home from the fight

    bool GodMode = false; // he comes to no harm

    Signal<> HealthBarChanged; // after each change of one of the two
    Signal<double> Healed;     // for the number over his head

private:
    void SetHealth(double health);

    Capo* capo = nullptr;
    CapoAttributes* attributes = nullptr;
    double maxHealth = 1000;
    double currentHealth = 1000;
    double regenerated = 0; // since the last number
    double numberDue = 0;
};
