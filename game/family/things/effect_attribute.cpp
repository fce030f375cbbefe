/*
 * Picks the one figure by which an effect is compared between levels, and formats it. Depending on
 * the type this is its strength, its healed share or its duration; types without a case give none.
 */
#include "game/family/things/effect_attribute.h"

#include "engine/core/number_text.h"

std::optional<EffectAttribute> AttributeValueStrings(const SkillEffect& effect)
{
    using enum SkillEffectType;
    // Written in the format that belongs to the type; the cases for healed share and duration do
    // not use it.
    const std::string value = FormatValue(effect.ModValue, SkillEffectKind::Of(effect.Type).format);
    switch (effect.Type)
    {
    case Add_X_Damage_Per_Bullet_For_Y_Bullets:
    case Add_X_Damage_Per_Bullet_For_Y_Seconds:
        return EffectAttribute{"Damage_4l9Ku", value};
    case Raise_Damage_X_Percent_Heal_Y_Percent_Per_Bullet_Z_Seconds:
        // Of the two figures of this effect only the healing is shown: a share of 0.25 becomes
        // "25%".
        return EffectAttribute{"LifeSteal_AGaKxn",
                               FormatValue(effect.HealedShare, ModValueStringFormat::NormalisedPercentage)};
    case Fire_X_Percent_Crit_At_Effect_Target:
        return EffectAttribute{"CriticalBonus_gnwDJg", value};
    case Heal_X_Per_Second_For_Y_Seconds:
        return EffectAttribute{"Health", value};
    case Raise_Damage_X_Percent_For_Y_Seconds:
    case Raise_Energy_Rate_X_Percent_For_Y_Seconds:
    case Raise_Max_HP_X_Percent_For_Y_Seconds:
    case Raise_Max_HP_X_Value_For_Y_Seconds:
        return EffectAttribute{"Duration", ToText(effect.ActiveTime)};
    default:
        return std::nullopt;
    }
}
