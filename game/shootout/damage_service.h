#pragma once

#include "engine/scene/component.h"
#include "game/framework/services/service_kinds.h"
#include "game/shootout/fight_events.h"

// Lets bullets fly and tells what they do. Only one fighter shoots at a time: the others wait for their turn.
class DamageService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<DamageService>& c);

    void RequestBurst(Actor_Shootout& sender, Actor_Shootout& receiver);
    bool AttackPending() const { return !bursts.empty(); }
    void DoDamageDirect(double amount, Actor_Shootout& receiver); // without a shot
    void DoDamageToAll(double amount, Actor_Shootout& sender);    // to his living opponents
    void ForgetShots();                                           // those of the last fight

    // What one bullet does (damage_formula.cpp).
    CalculatedDamageResult CalculateDamage(Actor_Shootout& attacker, Actor_Shootout& defender) const;
    static bool CalculateDodge(float accuracy, float dodge);
    float GetAttributeDamageModifier(Capo::Stats attacker, Capo::Stats defender) const;
    Capo::Stats GetCounterAttribute(Capo::Stats target) const; // the class that hits it hardest

    float BulletSpeed() const { return std::max(1.0f, bulletSpeed); } // units a second

    void InitEssentials() override {}
    void InitFinal() override {}

protected:
    void OnUpdate() override;

private:
    struct Burst
    {
        Ref<Actor_Shootout> sender;
        Ref<Actor_Shootout> receiver;
        int bulletsLeft = 1;
        double nextBulletAt = 0;
        double endsAt = 0; // when the last one lands
    };
    struct Bullet
    {
        Ref<Actor_Shootout> sender;
        CalculatedDamageResult result;
        double landsAt = 0;
    };

    void FireBullet(Burst& burst);
    void Land(const Bullet& bullet);
    bool Hurt(Actor_Shootout& receiver, const CalculatedDamageResult& result, bool isDirect = false);
    void ShakeCamera(const Actor_Shootout& shooter, bool didCrit);

    bool GodMode = false; // no bullet hurts anybody
    bool ShowDamageNumbers_Normal = true;
    bool ShowDamageNumbers_Crits = true;
    bool ShouldCameraShake = false; // with every bullet
    bool ShouldCameraShake_Crits = true;
    bool ShouldCameraShake_Death = true;
    float bulletSpeed = 20;
    std::vector<std::vector<float>> damageMatrix; // by the classes of the attacker and of the defender

    std::vector<Burst> bursts;
    std::vector<Bullet> bullets;
};
