#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"

// Cash is Soft, gold is Hard; Capo, Weapon, Perk and Mansion are the tokens of their kind.
ENUM(CurrencyTypes, Invalid = -1, Soft, Other, Hard, Capo, Weapon, Perk, Mansion);

// What a reward on the HUD flies to.
ENUM(FlyoutTargets, Invalid = -1, Soft, Hard, Capo, Mansion, Store, Inventory, Weapon, Perk);
FlyoutTargets GetCurrencyFlyoutTarget(CurrencyTypes currencyType);

ENUM(BuildingStates, Invalid = -1, Unowned, Owned, Challenged, Rival);
ENUM(BuildingType, Cafe, Casino, Garage, Gas_Station, Gentlemans_Club, Inn, Motel, Nightclub, Pasta, Pharmacy, Theatre,
     Vinyl_Store);
ENUM(BuildingCategory, Entertainment, Hospitality, Lodgings, Nightlife, Retail, Utility);
ENUM(TimeOfDay, None, Morning, Afternoon, Midday, Dusk, Night, Rain);
ENUM(BuildingSize, Single, Wide, LShape, Large);
ENUM(CityTheme, Restaurant, Warehouse, Alleyway);

ENUM(EReleaseEnvironment, None, Development, Staging, Production);

// What the tutorial points the camera at.
ENUM(FTUECameraFocusID, Mansion_Intro, Mansion_Garden, Mansion_Office, Mansion_WarRoom, Mansion_Armory,
     City_Level_2_FirstShootout, City_Level_1_SecondBuilding);

// What missions ask for and what they pay, as their tables name it.
ENUM(MissionCondition, Collect_X_Currency_Y, Unlock_Room_X, Unlock_Building_X, Assign_X_Capos_To_Building_Y,
     Upgrade_Building_X_To_Level_Y, Total_Level_Of_Buildings, Total_X_Level_Y_Weapon, Spend_X_Currency_Y,
     Total_X_Level_Y_Perk, Win_Shootout, Open_Briefcase, Total_X_Level_Y_Capo, Assign_X_Capos_To_Buildings, Own_X_Items,
     Hire_X_Capos, Collect_X_From_Building_Y, Equip_X_Weapons, Equip_X_Perks, Own_X_Buildings,
     Upgrade_Garage_To_Level_X, Total_X_Star_Y_Capo, Own_X_Weapons, Own_X_Perks);
ENUM(MissionReward, Currency, Briefcase, FixedBriefcase, CapoToken, CapoCard, WeaponCard, PerkCard);

// Which screen chooses first among the lines of a story.
ENUM(UINarrativeConsts, DialogueScreenHandlerOrder_Narrarator, DialogueScreenHandlerOrder_Conversation);

ENUM(MansionRoomType, Foyer, Lounge, Kitchen, Armory, DiningRoom, WineCellar, Garage, Office, Gym, Library, GamingRoom,
     Garden, ArtRoom, WarRoom);

// What the loading screen shows.
ENUM(ScreenType, None = -1, Default, Mansion, CityBrooklyn, CityVegas, DebtCollection, LittleItaly);

// What an offer may hold besides things: better terms, for good.
ENUM(MiscRewards, None, NoInterstitials, BuildingIncomeMultiplier, OfflineEarningsCapMultiplier, FreeRewardedAds);

// Where in the game an ad is shown. Daily limits and watch counts go by it.
ENUM(PlacementId, NONE, STORE_SILVER_BRIEFCASE, EOR_REWARD_MULTIPLIER, IDLE_EARNINGS_MULTIPLIER, STORE_OFFERWALL,
     CITY_COMPLETE, CITY_REWARDED_TRAFFIC, CITY_TRANSITION_SHOOTOUT_WIN, CITY_TRANSITION_INVENTORY,
     CITY_TRANSITION_CITY_MAP, CITY_TRANSITION_PRE_SHOOTOUT, CITY_FREE_CASH, CITY_INCOME_BOOST, MANSION_FREE_ROSES,
     MANSION_FREE_COFFEE, MANSION_FREE_TOOLS, MANSION_OPERATION_SKIP, DEBT_COLLECTOR_INSTANT_FIGHT,
     EQUIPMENT_CASE_PERKS, EQUIPMENT_CASE_WEAPONS, EQUIPMENT_CASE_GEAR, EQUIPMENT_CASE_GIFTS);

// The parts of the HUD. A panel that asks for IGNORE leaves the HUD as it is.
ENUM(HUDElements, NONE = 0, Currency = 1, Settings = 2, CityOverview = 4, Mansion = 8, Shootout = 16,
     Shootout_Demo = 32, Missions = 64, Navigation = 128, IGNORE = 256);
FLAGS(HUDElements);

// What the interface sounds like. Fired as an event, it is heard.
ENUM(UISoundType, UI_In = 1, UI_Confirm = 2, UI_Out = 4, UI_UpgradeBtn = 8, UI_PanelUp = 16, UI_PanelDown = 32,
     UI_CurrencyTick = 64, UI_Purchase = 128, UI_Claim = 256, UI_NextCapo = 512, UI_Scroll = 1024);
FLAGS(UISoundType);

// Tutorials as old saves know them. Panels still name by it the tutorial whose HUD they take over.
ENUM(FTUE_ID, NONE = -1, CITY_LEVEL_1, CITY_LEVEL_2_1, SHOOTOUT_INTRO, CITY_LEVEL_2_2, CITY_LEVEL_3_1, CITY_LEVEL_4_1,
     CITY_LEVEL_4_2, CITY_LEVEL_5_1, CITY_LEVEL_5_2, CITY_LEVEL_5_3, CITY_LEVEL_5_4, HOSPITAL_INTRO, ASSIGN_WEAPON,
     ASSIGN_PERK, MANSION_INTRO, SHOOTOUT_COVER);

ENUM(FTUEFlags, freeMansionOperationSkip = 1);
FLAGS(FTUEFlags);

// The lowest and the highest value of a range.
struct MinMaxAttribute
{
    float MinLimit = 0;
    float MaxLimit = 1;
};
