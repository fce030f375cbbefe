/*
 * Names whom a combat effect can reach and what it does there, and joins the two in
 * SkillEffectDefinition. SkillService::GetTarget turns the target into fighters, and
 * SkillEffect::Apply carries out the type.
 */
#pragma once

#include "game/inventory/effect_definition.h"

// What combat skills, perks and gear do in a fight, and to whom.
ENUM(SkillTarget, Self, Enemy, SelfTeam_Inclusive, SelfTeam_Exclusive, EnemyTeam,
     SelfTeam_LowestHealthPercent_Inclusive, EnemyTeam_Random, TriggerTarget, SelfTeam_Random_Exclusive,
     SelfTeam_Random_Dead, EnemyTeam_Strongest);

// The order matters: the table kinds in skill_effect.cpp has its rows in the same one and is read
// by position, so a new type needs its row at the same place. X, Y and Z in a name stand for the
// first, second and third value in the table.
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

using SkillEffectDefinition = EffectDefinition<SkillEffectType, SkillTarget>;
