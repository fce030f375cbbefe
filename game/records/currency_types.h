#pragma once

#include "engine/core/enum_names.h"

// Cash is Soft, gold is Hard; Capo, Weapon, Perk and Mansion are the tokens of their kind.
ENUM(CurrencyTypes, Invalid = -1, Soft, Other, Hard, Capo, Weapon, Perk, Mansion);

// What a reward on the HUD flies to.
ENUM(FlyoutTargets, Invalid = -1, Soft, Hard, Capo, Mansion, Store, Inventory, Weapon, Perk);
FlyoutTargets GetCurrencyFlyoutTarget(CurrencyTypes currencyType);
