/*
 * Works out what one bullet does at the moment it is fired. CalculateDamage starts from the share
 * of attack and weapon that falls to a bullet, settles dodge and crit, then applies multipliers,
 * defence and classes in a fixed order. It also changes the attacker, whose crit buffer is used up
 * here, so calling it just for a preview has a price.
 */
#include "game/shootout/damage_service.h"

#include "engine/core/random.h"
#include "game/backend/remote_config_service.h"
#include "game/shootout/actors/actor_shootout.h"

#include <cmath>
#include <limits>

static constexpr double maxDamageMultiplier = 2;

// A point of dodge above the shooter's accuracy is a chance in a hundred.
bool DamageService::CalculateDodge(float accuracy, float dodge)
{
    // Dodge 30 against accuracy 10 leaves 20, and a number drawn below 20 is a dodge.
    return dodge > accuracy && dodge - accuracy > float(SharedRandom().Int(0, 100));
}

float DamageService::GetAttributeDamageModifier(Capo::Stats attacker, Capo::Stats defender) const
{
    return damageMatrix.at(size_t(attacker)).at(size_t(defender));
}

Capo::Stats DamageService::GetCounterAttribute(Capo::Stats target) const
{
    using enum Capo::Stats;
    Capo::Stats best = Enforcer;
    // Only a strictly higher modifier wins, so Enforcer keeps a tie, and Hustler comes before
    // Negotiator.
    for (Capo::Stats attacker : {Hustler, Negotiator})
        if (GetAttributeDamageModifier(attacker, target) > GetAttributeDamageModifier(best, target))
            best = attacker;
    return best;
}

static double DamagePerBullet(const Actor_Shootout& attacker)
{
    const ActorLoadout::WeaponFigures& weapon = attacker.Loadout().Figures();
    const ActorAttributes& figures = attacker.Attributes();
    const double fromWeapon =
        weapon.damagePerSecond * figures.GetWeaponRarityMultiplier(attacker.Loadout().Weapon().rarity);
    // Attack 20 and 100 from the weapon make 120 a second; at 2 bursts of 3 bullets, each bullet
    // gets 20.
    return (figures.Attack + std::max(0.0, fromWeapon)) / weapon.burstsPerSecond / weapon.bulletsPerBurst;
}

CalculatedDamageResult DamageService::CalculateDamage(Actor_Shootout& attacker, Actor_Shootout& defender) const
{
    ActorAttributes& figures = attacker.Attributes();
    CalculatedDamageResult result{.targetActor = &defender};
    double damage = DamagePerBullet(attacker);

    result.didDodge = CalculateDodge(float(figures.Accuracy), float(defender.Attributes().Dodge));
    const bool isLucky = SharedRandom().Float(0, 1) < float(figures.CrtRateNormalised);
    result.didCrit = !result.didDodge && (figures.FireCritTrigger || isLucky);
    if (result.didCrit)
    {
        // The three parts are added, not multiplied: 0.5 + 1.5 + 0.25 makes 2.25 times the damage.
        // The buffer is read here before UseUp takes it, and critBonus carries the amount along so
        // that Land can give it back.
        damage *= figures.BonusCritBuffer + figures.CrtDmgMultiplier + figures.CrtDmgFlat;
        result.critBonus = figures.UseUp(figures.BonusCritBuffer);
    }
    if (result.didDodge)
        damage = 0;

    // The cap holds for this multiplier alone; the factors further down can still raise the
    // damage.
    damage *= std::min<double>(figures.DamageMultiplier, maxDamageMultiplier);
    result.addedPerkDamage = figures.BonusDamagePerBullet;
    damage += result.addedPerkDamage;
    figures.CountAction(figures.BonusDamagePerBullet);
    damage *= attacker.CapoData().DamageMultiplier;
    if (!attacker.IsOnTeam(ShootoutTeam::PlayersTeam))
        damage *= RemoteConfigService::Multiplier("difficulty_shootout_enemy_health_multiplier");
    // Defence is a share: 0.3 lets 70 percent through, and anything above 1 counts as 1.
    damage *= 1 - std::clamp<double>(defender.Attributes().Defence, 0, 1);

    // Classes count for the player alone, and luck knows none.
    if (attacker.IsOnTeam(ShootoutTeam::PlayersTeam) && !result.didCrit)
        result.attributeMultiplier =
            GetAttributeDamageModifier(attacker.CapoData().UnitClass(), defender.CapoData().UnitClass());
    damage *= result.attributeMultiplier;

    if (!result.didDodge)
        damage = std::max(1.0, damage);
    // Rounds up, so 12.2 becomes 13. Going through float first drops tiny remainders:
    // 12.0000000001 stays 12.
    result.rawDamageDone = std::min<double>(std::ceil(float(damage)), std::numeric_limits<std::int32_t>::max());
    return result;
}
