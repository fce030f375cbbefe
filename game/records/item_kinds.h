#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"

// Shared by capos, cards, items and cases.
ENUM(Rarity, Common, Rare, Epic, Legendary);

// The grade of a case that the player owns.
ENUM(EBriefcaseType, Common, Silver, Gold, Diamond);

// What is inside of a case: the items it can hold, and its make.
ENUM(EBriefcaseTypes, None = 0, Capo = 1, Perk = 2, Weapon = 4, Gift = 8, Gear = 16, Leather = 32, Gold = 64,
     Platinum = 128, Generic = 225, Equipment = 30);
FLAGS(EBriefcaseTypes);

ENUM(BriefcasePurchaseMethod, Ads, SilverCoins);

ENUM(PerkType, None = -1, Regenerate, Rage, Overdrive, Recovery, EagleEye, GoldenEye, Unstoppable, SprayNPray, Taunt,
     SecondChance, Headshot, Vendetta, Adrenaline, Execute, WarCry, Energize, Leadership, Rampage, Momentum, AllForOne);

// Names a perk everywhere: in tables, rewards and saves. The first twenty have the numbers of their PerkType.
ENUM(PerkId, None = -1, Perk_Common_Regenerate, Perk_Common_Rage, Perk_Common_Overdrive, Perk_Rare_Recovery,
     Perk_Rare_EagleEye, Perk_Rare_GoldenEye, Perk_Rare_Unstoppable, Perk_Rare_SpraynPray, Perk_Rare_Taunt,
     Perk_Epic_SecondChance, Perk_Epic_Headshot, Perk_Epic_Vendetta, Perk_Epic_Adrenaline, Perk_Legendary_Execute,
     Perk_Legendary_WarCry, Perk_Legendary_Energize, Perk_Legendary_Leadership, Perk_Rare_Rampage, Perk_Epic_Momentum,
     Perk_Legendary_AllForOne, Perk_Rare_Regenerate, Perk_Epic_Regenerate, Perk_Legendary_Regenerate, Perk_Rare_Rage,
     Perk_Epic_Rage, Perk_Legendary_Rage, Perk_Legendary_Headshot, Perk_Epic_Energize, Perk_Epic_Rampage,
     Perk_Legendary_Rampage, Perk_Epic_Taunt, Perk_Legendary_Taunt);
