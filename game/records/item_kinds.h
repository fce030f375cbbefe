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
