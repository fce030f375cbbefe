/*
 * Turns effects from table text into changes on fighters, and back into text for the player. Each
 * type has a row in kinds that says which parameters it takes, how its value is shown and, for
 * plain buffs, which attribute it changes. Construct fills an effect by that row, Trigger finds
 * the targets and hands each to Apply, and ParameterSubstrings walks the same row to describe the
 * effect. A change to a row therefore reaches reading, working and telling at once.
 */
#include "game/shootout/skill_effect.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/fight_events.h"
#include "game/shootout/skill_service.h"

#include <array>

// What the tables give for an effect, in this order.
enum class Parameter
{
    // Fills the slots a type has no use for and takes no value from the table.
    None,
    Value,
    Seconds,
    Bullets,
    HealedShare,
    WeaponRarity
};

// What an effect of a type is. Most change one figure of the fighter while they last; the others stand in Apply.
struct SkillEffectKind
{
    // Shows the reader whose row it is. KindOf finds a row by its position and not by this field.
    SkillEffectType type;
    // The order is that of the values in the table cell, and also that of the texts in a
    // description.
    std::array<Parameter, 3> parameters;
    ModValueStringFormat format;
    // Null for the types that have a case of their own in Apply. The default branch there follows
    // this pointer unchecked, so a new type needs either an attribute here or a case there.
    CapoAttribute_Double CapoAttributes::*attribute = nullptr;
    AttributeOffsetType offset = AttributeOffsetType::Value;
};

namespace
{
using enum SkillEffectType;
using P = Parameter;
using A = CapoAttributes;

constexpr auto share = AttributeOffsetType::PercentageOfBase;
constexpr auto value = AttributeOffsetType::Value;
// Percentages are written as shares: Heal_X_Percent multiplies MaxHP by the value, so 0.3 heals 30
// percent.
constexpr auto percent = ModValueStringFormat::NormalisedPercentage;
constexpr auto plain = ModValueStringFormat::Value;
constexpr std::array timed = {P::Value, P::Seconds, P::None};
constexpr std::array single = {P::Value, P::None, P::None};

// Nothing checks the order. A type put into the middle of only one of the two lists would give
// every type after it the wrong row.
constexpr SkillEffectKind kinds[] = {
    {Change_Dodge_Chance_X_Percent_For_Y_Seconds, timed, percent, &A::Dodge, share},
    {Raise_Crit_Chance_X_Percent_For_Y_Seconds, timed, percent, &A::CrtRateNormalised, value},
    {Raise_Fire_Rate_X_Percent_For_Y_Seconds, timed, percent, &A::FireRate, share},
    {Grant_Capo_Energy, single, percent},
    {Reduce_Enemy_Health, single, percent},
    {Stack_Damage, single, percent, &A::DamageMultiplier, value},
    {Raise_X_Rarity_Weapon_Damage_Y_Percent_For_Z_Seconds, {P::WeaponRarity, P::Value, P::Seconds}, percent},
    {Raise_Accuracy_X_Percent_For_Y_Seconds, timed, percent, &A::Accuracy, share},
    {Raise_Energy_Rate_X_Percent_For_Y_Seconds, timed, percent, &A::EnergyChargeRateMultiplier, share},
    {Change_Defense_X_Percent_For_Y_Seconds, timed, percent, &A::Defence, value},
    {Heal_X_Percent, single, percent},
    {Fire_Crit_At_Random_Enemy, single, plain},
    {Heal_X_Per_Second_For_Y_Seconds, timed, plain, &A::HealthRegenPerSecond, value},
    {Heal_X_Value, single, plain},
    {Revive_With_X_Health, single, plain},
    {Add_X_Damage_Per_Bullet_For_Y_Seconds, timed, plain, &A::BonusDamagePerBullet, value},
    {Add_X_Damage_Per_Bullet_For_Y_Bullets, {P::Value, P::Bullets, P::None}, plain, &A::BonusDamagePerBullet, value},
    {Fire_X_Percent_Crit_At_Effect_Target, single, percent},
    {Raise_Damage_X_Percent_Heal_Y_Percent_Per_Bullet_Z_Seconds,
     {P::Value, P::HealedShare, P::Seconds},
     percent,
     &A::DamageMultiplier,
     value},
    {Raise_Damage_X_Percent_For_Y_Seconds, timed, percent, &A::DamageMultiplier, value},
    {Raise_Max_HP_X_Percent_For_Y_Seconds, timed, percent, &A::MaxHP, share},
    {Raise_Crit_Damage_X_Percent_For_Y_Seconds, timed, percent, &A::CrtDmgMultiplier, value},
    {Raise_Max_HP_X_Value_For_Y_Seconds, timed, plain, &A::MaxHP, value},
    {Raise_Dodge_X_Value_For_Y_Seconds, timed, plain, &A::Dodge, value},
    {Raise_Accuracy_X_Value_For_Y_Seconds, timed, plain, &A::Accuracy, value},
    {Raise_Defense_X_Value_For_Y_Seconds, timed, plain, &A::Defence, value},
    {Raise_Fire_Rate_X_Value_For_Y_Seconds, timed, plain, &A::FireRate, value},
    {Raise_Crit_Damage_X_Value_For_Y_Seconds, timed, plain, &A::CrtDmgFlat, value},
};

// The rows stand in the order of the types, which begin with None.
const SkillEffectKind& KindOf(SkillEffectType type)
{
    // Grant_Capo_Energy is 4 and finds kinds[3]. None has no row, so it must not be passed in.
    return kinds[int(type) - 1];
}
} // namespace

// Writes the value straight into the field it belongs to. False means that the text doesn't fit,
// and makes Construct give up the whole effect.
static bool ReadParameter(SkillEffect& effect, Parameter parameter, const std::string& text)
{
    switch (parameter)
    {
    case Parameter::None:
        return true;
    case Parameter::Value:
        return TryParseInvariantCulture::Float(text, effect.ModValue);
    case Parameter::Seconds:
        return TryParseInvariantCulture::Float(text, effect.ActiveTime);
    case Parameter::Bullets:
        // A limit of no bullets, or fewer, counts as a mistake in the table.
        return TryParseInvariantCulture::Int(text, effect.ActionLimitCount) && effect.ActionLimitCount > 0;
    case Parameter::HealedShare:
        return TryParseInvariantCulture::Float(text, effect.HealedShare);
    case Parameter::WeaponRarity:
        if (auto rarity = EnumFromText<Rarity>(text))
        {
            effect.WeaponRarity = *rarity;
            return true;
        }
    }
    // Reached by a rarity whose name is unknown.
    return false;
}

std::shared_ptr<SkillEffect> SkillEffect::Construct(const SkillEffectDefinition& definition,
                                                    const std::vector<std::string>& values, std::string_view owner)
{
    auto effect = std::make_shared<SkillEffect>();
    // Copies only the base part, that is type, target and the like, and leaves the effect's own
    // fields to the loop below.
    static_cast<SkillEffectDefinition&>(*effect) = definition;
    // Counts the values used up, which empty slots don't do. A timed effect given only "0.3" reads
    // it as its value, then finds next at 1 with no value left and fails. Values too many are
    // ignored.
    size_t next = 0;
    for (Parameter parameter : KindOf(definition.Type).parameters)
        if (parameter != Parameter::None &&
            (next >= values.size() || !ReadParameter(*effect, parameter, values[next++])))
        {
            Log::Error(Format("{0}: Mismatching parameters for skill effect {1}", owner, definition.Type));
            return nullptr;
        }
    if (effect->Type == Fire_X_Percent_Crit_At_Effect_Target)
        effect->ActionLimitCount = 1; // the next critical hit uses it up
    return effect;
}

// Reaching fighters

std::vector<Actor_Shootout*> SkillEffect::Trigger(Actor_Shootout& owner, Actor_Shootout* triggerTarget) const
{
    std::vector<Actor_Shootout*> reached = SkillService::GetTarget(Target, owner, triggerTarget);
    // Apply does its work inside this test, which is run once for each target. Whoever it turned
    // down drops out, so the caller learns who was really reached.
    std::erase_if(reached, [&](Actor_Shootout* target) { return !Apply(owner.Attributes(), target->Attributes()); });
    return reached;
}

// For attributes that may have no fighter behind them. There is nobody else to reach, so only
// targets that are sure to include the bearer count, and he is owner and target in one.
void SkillEffect::ApplyToBearer(CapoAttributes& attributes) const
{
    if (Target == SkillTarget::Self || Target == SkillTarget::SelfTeam_Inclusive)
        Apply(attributes, attributes);
}

// An amount of 0 adds no health but still sends the event and counts as a success. Healing over
// time uses that to announce itself.
static bool Heal(Actor_Shootout* target, double amount)
{
    if (!target)
        return false;
    if (amount > 0)
        target->Health().AddHealth(amount);
    EventManager::Fire(OnCapoHealed{target->Team(), target}, target);
    return true;
}

// The owner's next shot at the target is critical, and comes at once.
static bool FireCritical(Actor_Shootout* owner, Actor_Shootout* target)
{
    if (!owner || !target)
        return false;
    owner->Attributes().FireCritTrigger.SetTrigger(true);
    owner->Damage().ResetAttackDelay();
    owner->SetTempTargetFighter(*target);
    return true;
}

// Somebody without a perk, or with one that is ready, can't use energy. He counts as not reached.
static bool GrantEnergy(Actor_Shootout* target, float share)
{
    static constexpr float delay = 0.5f; // the gift has to fly there
    if (!target || !target->Perk().IsPerkEquipped() || target->Perk().IsPerkReady())
        return false;
    target->Perk().AddMaxEnergyPercent(0, share, delay);
    return true;
}

// True means that the effect took hold. The fighter can be null, so each case that needs one asks
// first, while the plain buffs of the default branch work on attributes alone.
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
        // A share of full health, not of what is left: 0.25 of 200 takes 50, even from somebody
        // who has 60. It goes by the capo's data, whereas Heal_X_Percent goes by the attribute
        // that the buffs of maximum health change.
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
        // The buff goes to the owner, because he is the one who shoots. It has to be there before
        // FireCritical below sets off the shot.
        if (owner.Fighter() && fighter)
            owner.AddBuff(*this, owner.BonusCritBuffer, AttributeOffsetType::Value, ModValue);
        [[fallthrough]];
    case Fire_Crit_At_Random_Enemy:
        return FireCritical(owner.Fighter(), fighter);
    case Raise_X_Rarity_Weapon_Damage_Y_Percent_For_Z_Seconds:
        // The bonus is for a weapon of one rarity, so a fighter who carries another, or none,
        // isn't reached.
        if (!fighter || !fighter->CapoData().HasWeaponEquipped() || fighter->Loadout().Weapon().rarity != WeaponRarity)
            return false;
        target.AddBuff(*this, target.WeaponRarityBonus, AttributeOffsetType::Value, ModValue, int(WeaponRarity));
        return true;
    default:
        const SkillEffectKind& kind = KindOf(Type);
        // The row names the figure: Raise_Max_HP_X_Percent_For_Y_Seconds with 0.2 puts a buff of
        // 0.2 of the base on MaxHP.
        target.AddBuff(*this, target.*kind.attribute, kind.offset, ModValue);
        // Only the type with a HealedShare parameter reads one from the table. It gets this second
        // buff besides the one on its damage.
        if (HealedShare != 0)
            target.AddBuff(*this, target.LifeStealNormalised, AttributeOffsetType::Value, HealedShare);
        if (Type == Heal_X_Per_Second_For_Y_Seconds)
            Heal(fighter, 0); // from now on, bit by bit
        return true;
    }
}

// Telling of it

std::vector<LocSubstring> SkillEffect::ParameterSubstrings() const
{
    const SkillEffectKind& kind = KindOf(Type);
    std::vector<LocSubstring> texts;
    // Gives one text for each parameter in use. A damage effect that also heals gives three: the
    // value, the healed share and the seconds.
    for (Parameter parameter : kind.parameters)
        switch (parameter)
        {
        case Parameter::None:
            break;
        case Parameter::Value:
            texts.emplace_back(FormatValue(ModValue, kind.format));
            break;
        case Parameter::Seconds:
            texts.emplace_back(ToText(ActiveTime));
            break;
        case Parameter::Bullets:
            texts.emplace_back(ToText(ActionLimitCount));
            break;
        case Parameter::HealedShare:
            texts.emplace_back(FormatValue(HealedShare, percent));
            break;
        case Parameter::WeaponRarity:
            texts.emplace_back(ToText(WeaponRarity));
            break;
        }
    return texts;
}
