#pragma once

#include "engine/core/enum_names.h"

// Names a perk everywhere: in tables, rewards and saves. The first twenty have the numbers of their PerkType.
ENUM(PerkId, None = -1, Perk_Common_Regenerate, Perk_Common_Rage, Perk_Common_Overdrive, Perk_Rare_Recovery,
     Perk_Rare_EagleEye, Perk_Rare_GoldenEye, Perk_Rare_Unstoppable, Perk_Rare_SpraynPray, Perk_Rare_Taunt,
     Perk_Epic_SecondChance, Perk_Epic_Headshot, Perk_Epic_Vendetta, Perk_Epic_Adrenaline, Perk_Legendary_Execute,
     Perk_Legendary_WarCry, Perk_Legendary_Energize, Perk_Legendary_Leadership, Perk_Rare_Rampage, Perk_Epic_Momentum,
     Perk_Legendary_AllForOne, Perk_Rare_Regenerate, Perk_Epic_Regenerate, Perk_Legendary_Regenerate, Perk_Rare_Rage,
     Perk_Epic_Rage, Perk_Legendary_Rage, Perk_Legendary_Headshot, Perk_Epic_Energize, Perk_Epic_Rampage,
     Perk_Legendary_Rampage, Perk_Epic_Taunt, Perk_Legendary_Taunt);
