/*
 * Finds whom a skill reaches and does to them what its effects say. SkillDefinition::Trigger takes
 * the effect for the owner's rank and runs it, then shows and announces the result. Inside
 * SkillEffect::Trigger, Candidates gathers the fighters, Matters drops those who would gain
 * nothing, Choose narrows the rest, and Apply acts on them. Apply works on attributes rather than
 * fighters, so ApplyToBearer can use it too, and the attributes may then belong to no fighter.
 */
#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "game/family/things/skill_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/effects/perk_pfx_monitor.h"
#include "game/shootout/fight_events.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"

#include <algorithm>

// What skills do to fighters.

using enum SkillEffectType;

// Fighters who have one

void SkillService::RegisterActor(Actor_Shootout& fighter, const std::string& id)
{
    // He joins only the trigger of his present rank; an unknown id is passed over.
    if (const SkillDefinition* skill = TryGetSkill(id))
        AtRank(skill->SkillTriggers, fighter.CapoData().rankIndex)->RegisterActor(fighter);
}

void SkillService::DeregisterActor(Actor_Shootout& fighter, const std::string& id)
{
    // All ranks are gone through, so it doesn't matter which one he registered at. Triggers that
    // don't hold him ignore the call.
    if (auto found = skills.find(id); found != skills.end())
        for (const auto& trigger : found->second.SkillTriggers)
            trigger->DeregisterActor(fighter);
}

// Targets

static void KeepOne(std::vector<Actor_Shootout*>& fighters)
{
    // The pick is made before the list is replaced, and an empty list stays empty.
    if (!fighters.empty())
        fighters = {UvUtils::GetRandom(fighters)};
}

// Those who share the lowest figure.
template <class Figure>
static void KeepLowest(std::vector<Actor_Shootout*>& fighters, Figure figure)
{
    if (fighters.empty())
        return;
    // Ties all stay: of 0.4, 0.7 and 0.4, both with 0.4 are kept. For a figure that is true or
    // false, those with false stay if there are any, and otherwise everybody does.
    const auto lowest = figure(**std::ranges::min_element(fighters, {}, [&](auto* f) { return figure(*f); }));
    std::erase_if(fighters, [&](Actor_Shootout* fighter) { return figure(*fighter) != lowest; });
}

// Everybody who comes into question; of some targets only one is chosen in the end.
static std::vector<Actor_Shootout*> Candidates(SkillTarget target, Actor_Shootout& owner, Actor_Shootout* triggerTarget,
                                               bool includeDead = false)
{
    const auto& service = Service::Get<ShootoutService>();
    // Outside a running fight nobody can be reached, and callers get an empty list.
    if (!service.ActiveShootoutScene)
        return {};
    std::vector<Actor_Shootout*> found;
    switch (target)
    {
    case SkillTarget::Self:
        found = {&owner};
        break;
    case SkillTarget::Enemy:
        // This entry and the trigger target may be null; the filter at the end takes nulls out, so
        // callers can dereference what they get.
        found = {owner.CombatBrain().TargetFighter.Get()};
        break;
    case SkillTarget::TriggerTarget:
        found = {triggerTarget};
        break;
    case SkillTarget::SelfTeam_Inclusive:
    case SkillTarget::SelfTeam_LowestHealthPercent_Inclusive:
        found = service.GetAllActorsOnTeam(owner.Team());
        break;
    case SkillTarget::SelfTeam_Exclusive:
    case SkillTarget::SelfTeam_Random_Exclusive:
    case SkillTarget::SelfTeam_Random_Dead:
        found = service.GetAllActorsOnTeam(owner.Team());
        std::erase(found, &owner);
        break;
    case SkillTarget::EnemyTeam:
    case SkillTarget::EnemyTeam_Random:
    case SkillTarget::EnemyTeam_Strongest:
        found = service.Fighter_GetAllOpposition(owner);
        break;
    }
    // This target turns the filter round and keeps only the fallen, whatever includeDead says.
    // Effects leave includeDead at false, so it is their one way to reach the dead.
    const bool wantsDead = target == SkillTarget::SelfTeam_Random_Dead;
    std::erase_if(found, [&](const Actor_Shootout* fighter)
                  { return !fighter || (wantsDead ? !fighter->IsDead() : !includeDead && fighter->IsDead()); });
    return found;
}

static std::vector<Actor_Shootout*> Choose(SkillTarget target, std::vector<Actor_Shootout*> candidates)
{
    switch (target)
    {
    case SkillTarget::SelfTeam_LowestHealthPercent_Inclusive:
        KeepLowest(candidates, [](const Actor_Shootout& fighter) { return fighter.Health().HealthNormalised(); });
        break;
    // False sorts before true, so those out of cover are preferred; if all are in cover, the pick
    // is made among them.
    case SkillTarget::EnemyTeam_Random:
        // Nothing reaches those who hide.
        KeepLowest(candidates, [](const Actor_Shootout& fighter) { return fighter.CombatBrain().IsInCover(); });
        KeepOne(candidates);
        break;
    case SkillTarget::EnemyTeam_Strongest:
        // The sign is turned to make the strongest the lowest: powers of 80 and 120 become -80 and
        // -120, and the second stays.
        KeepLowest(candidates, [](const Actor_Shootout& fighter) { return -fighter.PowerLevel(); });
        KeepOne(candidates);
        break;
    case SkillTarget::SelfTeam_Random_Exclusive:
    case SkillTarget::SelfTeam_Random_Dead:
        KeepOne(candidates);
        break;
    default:
        break;
    }
    return candidates;
}

std::vector<Actor_Shootout*> SkillService::GetTarget(SkillTarget target, Actor_Shootout& owner,
                                                     Actor_Shootout* triggerTarget, bool includeDead)
{
    // Matters isn't asked here, so this tells whom a target means, not whom an effect would help.
    return Choose(target, Candidates(target, owner, triggerTarget, includeDead));
}

void SkillDefinition::Trigger(Actor_Shootout& owner, Actor_Shootout& triggerTarget) const
{
    const SkillEffect& effect = *AtRank(SkillEffects, owner.CapoData().rankIndex);
    const std::vector<Actor_Shootout*> reached = effect.Trigger(owner, &triggerTarget);
    // The sound needs somebody who was reached, but the event goes out in any case, and its
    // listeners must expect an empty list.
    if (!reached.empty() && !AudioString.empty())
        Sound::Play(AudioString);
    PerkPFXMonitor::Show(PfxAddress, owner, reached, effect, true);
    EventManager::FireGuarded(ShootoutEvent_SkillTriggered{&owner, &triggerTarget, reached, this}, &owner);
}

// An effect

// Whether it would do anything to him now.
bool SkillEffect::Matters(const Actor_Shootout& owner, const Actor_Shootout& target) const
{
    switch (Type)
    {
    case Heal_X_Percent:
    case Heal_X_Value:
    case Heal_X_Per_Second_For_Y_Seconds:
        return target.Health().CurrentHealth() < target.Health().MaxHealth();
    case Grant_Capo_Energy:
        // Energy needs a perk to go to, and is wasted once that is charged.
        return !target.Perk().Perks().empty() && !target.Perk().IsCharged();
    // An effect without a ParentSkill that the owner turns on himself needs more than one perk:
    // with a single one, 1 > 1 fails. For a teammate, 1 > 0 is enough.
    case Raise_Energy_Rate_X_Percent_For_Y_Seconds:
        // A perk that is at work doesn't charge, so its owner needs a second one.
        return target.Perk().Perks().size() > (&target == &owner && !ParentSkill ? 1u : 0u);
    case Reduce_Enemy_Health:
    case Fire_Crit_At_Random_Enemy:
    case Fire_X_Percent_Crit_At_Effect_Target:
        return !target.CombatBrain().IsInCover();
    default:
        return true;
    }
}

bool SkillEffect::MattersToAnybody(Actor_Shootout& owner) const
{
    // No choice is needed, since one candidate who benefits will do. There is no trigger target
    // here, so an effect aimed at one always answers false.
    return std::ranges::any_of(Candidates(Target, owner, nullptr),
                               [&](const Actor_Shootout* target) { return Matters(owner, *target); });
}

std::vector<Actor_Shootout*> SkillEffect::Trigger(Actor_Shootout& owner, Actor_Shootout* triggerTarget) const
{
    std::vector<Actor_Shootout*> reached = Candidates(Target, owner, triggerTarget);
    // This has to come before Choose. Of three teammates with only one hurt, a random heal would
    // otherwise often fall on a healthy one and be lost.
    std::erase_if(reached, [&](const Actor_Shootout* target) { return !Matters(owner, *target); });
    reached = Choose(Target, std::move(reached));
    // The predicate does the work itself: std::erase_if calls it exactly once for each fighter,
    // and those whom Apply refuses don't count as reached.
    std::erase_if(reached, [&](Actor_Shootout* target) { return !Apply(owner.Attributes(), target->Attributes()); });
    return reached;
}

void SkillEffect::ApplyToBearer(CapoAttributes& attributes) const
{
    // Owner and target are the same attributes here, so only effects that fall on the bearer
    // himself make sense; the others are left out.
    if (Target == SkillTarget::Self || Target == SkillTarget::SelfTeam_Inclusive)
        Apply(attributes, attributes);
}

static bool Heal(Actor_Shootout* target, double amount)
{
    if (!target)
        return false;
    // The event below is fired even for an amount of 0, which Apply uses to announce a heal that
    // is yet to come.
    if (amount > 0)
        target->Health().AddHealth(amount);
    EventManager::FireGuarded(OnCapoHealed{target->Team(), target}, target);
    return true;
}

// The owner's next shot at the target is critical, and comes at once.
static bool FireCritical(Actor_Shootout* owner, Actor_Shootout* target)
{
    if (!owner || !target)
        return false;
    // The trigger stays set for LuckyShooter to see, which keeps this shot from setting off skills
    // that wait for a critical hit.
    owner->Attributes().FireCritTrigger.SetTrigger(true);
    owner->Damage().ResetAttackDelay();
    owner->SetTempTargetFighter(*target);
    return true;
}

static bool GrantEnergy(Actor_Shootout* target, float share)
{
    static constexpr float delay = 0.5f; // the gift has to fly there
    if (!target)
        return false;
    const auto& perks = target->Perk().Perks();
    // The energy goes to the first perk that isn't ready: if the first of three is ready and the
    // others aren't, the index is 1.
    const auto first = std::ranges::find(perks, false, &ActorPerk::PerkInstance::IsReady);
    target->Perk().AddMaxEnergyPercent(size_t(first - perks.begin()), share, delay);
    return true;
}

bool SkillEffect::Apply(CapoAttributes& owner, CapoAttributes& target) const
{
    Actor_Shootout* fighter = target.Fighter();
    switch (Type)
    {
    case Grant_Capo_Energy:
        return GrantEnergy(fighter, ModValue);
    case Reduce_Enemy_Health:
        if (!fighter)
            return false;
        // ModValue is a share of the full health, not of what is left: 0.2 of 500 takes 100.
        Service::Get<DamageService>().DoDamageDirect(fighter->CapoData().MaxHP() * ModValue, *fighter);
        fighter->Attributes().ShowIcon(*this);
        return true;
    case Heal_X_Percent:
        return Heal(fighter, target.MaxHP * ModValue);
    case Heal_X_Value:
        return Heal(fighter, ModValue);
    case Revive_With_X_Health:
        if (!fighter)
            return false;
        fighter->Revive_SecondChance(ModValue);
        return true;
    case Fire_X_Percent_Crit_At_Effect_Target:
        // The bonus goes to the shooter, not to the target, and has to be there before the shot is
        // prepared. If either fighter is missing, FireCritical below returns false as well.
        if (owner.Fighter() && fighter)
            owner.AddBuff(*this, owner.BonusCritBuffer, AttributeOffsetType::Value, ModValue);
        [[fallthrough]];
    case Fire_Crit_At_Random_Enemy:
        return FireCritical(owner.Fighter(), fighter);
    case Raise_X_Rarity_Weapon_Damage_Y_Percent_For_Z_Seconds:
        // Whether a weapon is equipped is asked before its rarity is read.
        if (!fighter || !fighter->CapoData().HasWeaponEquipped() || fighter->Loadout().Weapon().rarity != WeaponRarity)
            return false;
        target.AddBuff(*this, target.WeaponRarityBonus, AttributeOffsetType::Value, ModValue, int(WeaponRarity));
        return true;
    default:
        // Any type without a case of its own ends here as a plain buff, so a new one needs a
        // fitting entry in SkillEffectKind, which names the attribute and how it is offset.
        const SkillEffectKind& kind = SkillEffectKind::Of(Type);
        target.AddBuff(*this, target.*kind.attribute, kind.offset, ModValue);
        if (HealedShare != 0)
            target.AddBuff(*this, target.LifeStealNormalised, AttributeOffsetType::Value, HealedShare);
        // Adds no health but fires OnCapoHealed, so triggers hear of the heal once, at its
        // beginning.
        if (Type == Heal_X_Per_Second_For_Y_Seconds)
            Heal(fighter, 0); // from now on, bit by bit
        return true;
    }
}
