/*
 * Says what each type of skill effect is, builds effects from the text of the tables, and lists
 * their numbers for descriptions. A row of kinds gives a type's parameters, how its value is
 * written, and for many types the attribute that it changes. Construct walks those parameters to
 * fill an effect, and ParameterSubstrings walks them again to tell of it, so a change to a row
 * moves both the cells that are read and the places in the texts. SkillEffectKind::Of relies on
 * the rows standing in the order of SkillEffectType.
 */
#include "game/family/things/skill_effect.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "game/family/things/skill_service.h"

#include <algorithm>

namespace
{
using enum SkillEffectType;
using P = SkillEffectParameter;
using A = CapoAttributes;

constexpr auto share = AttributeOffsetType::PercentageOfBase;
constexpr auto value = AttributeOffsetType::Value;
constexpr auto percent = ModValueStringFormat::NormalisedPercentage;
constexpr auto plain = ModValueStringFormat::Value;
// None fills the places that a type doesn't need; it takes no cell and gives no text.
constexpr std::array timed = {P::Value, P::Seconds, P::None};
constexpr std::array single = {P::Value, P::None, P::None};

// In the order of the types, which begin with None.
constexpr auto kinds = std::to_array<SkillEffectKind>({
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
});
// Lets Of find a row by plain index: row 0 must be type 1, row 1 type 2 and so on. A type put into
// the middle of the enum without its row here stops the build.
static_assert(std::ranges::all_of(kinds,
                                  [](const SkillEffectKind& kind) { return &kind == &kinds[size_t(kind.type) - 1]; }));

} // namespace

const SkillEffectKind& SkillEffectKind::Of(SkillEffectType type)
{
    // None wraps round to a huge index, so at() throws std::out_of_range instead of reading
    // outside the table.
    return kinds.at(size_t(type) - 1);
}

static bool ReadParameter(SkillEffect& effect, SkillEffectParameter parameter, const std::string& text)
{
    switch (parameter)
    {
    case P::None:
        return true;
    case P::Value:
        return TryParseInvariantCulture::Float(text, effect.ModValue);
    case P::Seconds:
        return TryParseInvariantCulture::Float(text, effect.ActiveTime);
    case P::Bullets:
        // Zero and less are refused, because -1 in ActionLimitCount means that bullets aren't
        // counted.
        return TryParseInvariantCulture::Int(text, effect.ActionLimitCount) && effect.ActionLimitCount > 0;
    case P::HealedShare:
        return TryParseInvariantCulture::Float(text, effect.HealedShare);
    case P::WeaponRarity:
        // An unknown rarity drops out of the switch to the false at the end.
        if (auto rarity = EnumFromText<Rarity>(text))
        {
            effect.WeaponRarity = *rarity;
            return true;
        }
    }
    return false;
}

std::shared_ptr<SkillEffect> SkillEffect::Construct(const SkillEffectDefinition& definition,
                                                    const std::vector<std::string>& values, std::string_view owner)
{
    auto effect = std::make_shared<SkillEffect>();
    // Only the definition is copied over. The effect's own figures keep their defaults until a
    // parameter sets them, so ActiveTime stays 0 for a type without Seconds.
    static_cast<SkillEffectDefinition&>(*effect) = definition;
    size_t next = 0;
    // Cells are used up one by one, and None takes none. For
    // Add_X_Damage_Per_Bullet_For_Y_Bullets, "5" and "10" give a ModValue of 5 and an
    // ActionLimitCount of 10, while "5" alone fails. Cells beyond the last parameter are ignored.
    for (SkillEffectParameter parameter : SkillEffectKind::Of(definition.Type).parameters)
        if (parameter != P::None && (next >= values.size() || !ReadParameter(*effect, parameter, values[next++])))
        {
            Log::Error(Format("{0}: Mismatching parameters for skill effect {1}", owner, definition.Type));
            return nullptr;
        }
    if (effect->Type == Fire_X_Percent_Crit_At_Effect_Target)
        effect->ActionLimitCount = 1; // the next critical hit uses it up
    return effect;
}

// Telling of it

std::vector<LocSubstring> SkillEffect::ParameterSubstrings() const
{
    const SkillEffectKind& kind = SkillEffectKind::Of(Type);
    std::vector<LocSubstring> texts;
    for (SkillEffectParameter parameter : kind.parameters)
        switch (parameter)
        {
        case P::None:
            break;
        case P::Value:
            texts.emplace_back(FormatValue(ModValue, kind.format));
            break;
        case P::Seconds:
            texts.emplace_back(ToText(ActiveTime));
            break;
        case P::Bullets:
            texts.emplace_back(ToText(ActionLimitCount));
            break;
        case P::HealedShare:
            // Written as a percentage whatever format the row gives for ModValue.
            texts.emplace_back(FormatValue(HealedShare, percent));
            break;
        case P::WeaponRarity:
            texts.emplace_back(ToText(WeaponRarity));
            break;
        }
    return texts;
}
