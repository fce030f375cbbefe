#pragma once

#include "engine/core/enum_names.h"
#include "game/family/people/capo_attributes.h"
#include "game/family/things/effect_definition.h"
#include "game/records/item_kinds.h"
#include "game/ui/texts/loc_struct.h"

#include <array>
#include <memory>

class Actor_Shootout;
struct SkillDefinition;

// What combat skills, perks and gear do in a fight, and to whom.
ENUM(SkillTarget, Self, Enemy, SelfTeam_Inclusive, SelfTeam_Exclusive, EnemyTeam,
     SelfTeam_LowestHealthPercent_Inclusive, EnemyTeam_Random, TriggerTarget, SelfTeam_Random_Exclusive,
     SelfTeam_Random_Dead, EnemyTeam_Strongest);

ENUM(SkillEffectType, None, Change_Dodge_Chance_X_Percent_For_Y_Seconds, Raise_Crit_Chance_X_Percent_For_Y_Seconds,
     Raise_Fire_Rate_X_Percent_For_Y_Seconds, Grant_Capo_Energy, Reduce_Enemy_Health, Stack_Damage,
     Raise_X_Rarity_Weapon_Damage_Y_Percent_For_Z_Seconds, Raise_Accuracy_X_Percent_For_Y_Seconds,
     Raise_Energy_Rate_X_Percent_For_Y_Seconds, Change_Defense_X_Percent_For_Y_Seconds, Heal_X_Percent,
     Fire_Crit_At_Random_Enemy, Heal_X_Per_Second_For_Y_Seconds, Heal_X_Value, Revive_With_X_Health,
     Add_X_Damage_Per_Bullet_For_Y_Seconds, Add_X_Damage_Per_Bullet_For_Y_Bullets, Fire_X_Percent_Crit_At_Effect_Target,
     Raise_Damage_X_Percent_Heal_Y_Percent_Per_Bullet_Z_Seconds, Raise_Damage_X_Percent_For_Y_Seconds,
     Raise_Max_HP_X_Percent_For_Y_Seconds, Raise_Crit_Damage_X_Percent_For_Y_Seconds,
     Raise_Max_HP_X_Value_For_Y_Seconds, Raise_Dodge_X_Value_For_Y_Seconds, Raise_Accuracy_X_Value_For_Y_Seconds,
     Raise_Defense_X_Value_For_Y_Seconds, Raise_Fire_Rate_X_Value_For_Y_Seconds,
     Raise_Crit_Damage_X_Value_For_Y_Seconds);

// What the tables give for an effect, in this order.
enum class SkillEffectParameter
{
    None,
    Value,
    Seconds,
    Bullets,
    HealedShare,
    WeaponRarity
};

// What an effect of a type is. Most change one figure of the fighter while they last; SkillEffect::Apply has the
// others.
struct SkillEffectKind
{
    SkillEffectType type;
    std::array<SkillEffectParameter, 3> parameters;
    ModValueStringFormat format;
    CapoAttribute_Double CapoAttributes::*attribute = nullptr;
    AttributeOffsetType offset = AttributeOffsetType::Value;

    static const SkillEffectKind& Of(SkillEffectType type);
};

using SkillEffectDefinition = EffectDefinition<SkillEffectType, SkillTarget>;

// Fights define what it does there (game/shootout/skills_in_fight.cpp). One rank of a skill, or a level of a perk or of
// gear: what it does to whom it reaches. It knows nothing of them, so all who have the skill share it. One row in
// skill_effect.cpp says what each type does.
struct SkillEffect : SkillEffectDefinition, std::enable_shared_from_this<SkillEffect>
{
    // Null when the values don't fit the type; the log hears for whom.
    static std::shared_ptr<SkillEffect> Construct(const SkillEffectDefinition& definition,
                                                  const std::vector<std::string>& values, std::string_view owner);

    const SkillDefinition* ParentSkill = nullptr; // none: of a perk or of gear
    float ModValue = 0;
    float HealedShare = 0; // of the damage that he does
    Rarity WeaponRarity = Rarity::Common;
    float ActiveTime = 0;      // seconds; 0: it is over at once, or lasts for the rest of the fight
    int ActionLimitCount = -1; // it ends after so many bullets; -1: it doesn't count them

    // Whom it reached, of those whom its target names.
    std::vector<Actor_Shootout*> Trigger(Actor_Shootout& owner, Actor_Shootout* triggerTarget) const;
    bool MattersToAnybody(Actor_Shootout& owner) const;   // else it would be fired in vain
    void ApplyToBearer(CapoAttributes& attributes) const; // of gear: only what concerns himself

    // For the places in the description of the skill, perk or gear.
    std::vector<LocSubstring> ParameterSubstrings() const;

private:
    bool Matters(const Actor_Shootout& owner, const Actor_Shootout& target) const;
    bool Apply(CapoAttributes& owner, CapoAttributes& target) const;
};
