#pragma once

#include "engine/core/enum_names.h"

// Cash is Soft, gold is Hard; Capo, Weapon, Perk and Mansion are the tokens of their kind.
ENUM(CurrencyTypes, Invalid = -1, Soft, Other, Hard, Capo, Weapon, Perk, Mansion);

// What a reward on the HUD flies to.
ENUM(FlyoutTargets, Invalid = -1, Soft, Hard, Capo, Mansion, Store, Inventory, Weapon, Perk);
FlyoutTargets GetCurrencyFlyoutTarget(CurrencyTypes currencyType);

ENUM(BuildingStates, Invalid = -1, Unowned, Owned, Challenged, Rival);
ENUM(BuildingSize, Single, Wide, LShape, Large);
ENUM(CityTheme, Restaurant, Warehouse, Alleyway);

ENUM(EReleaseEnvironment, None, Development, Staging, Production);

// What the tutorial points the camera at.
ENUM(FTUECameraFocusID, Mansion_Intro, Mansion_Garden, Mansion_Office, Mansion_WarRoom, Mansion_Armory,
     City_Level_2_FirstShootout, City_Level_1_SecondBuilding);

// Which screen chooses first among the lines of a story.
ENUM(UINarrativeConsts, DialogueScreenHandlerOrder_Narrarator, DialogueScreenHandlerOrder_Conversation);
