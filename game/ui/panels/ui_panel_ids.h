/*
 * Gives code compile-time constants for the panel ids it passes to UIPanelService, so that a
 * misspelt name fails to compile, where a misspelt string would fail only at the lookup. When its
 * settings list no panels, the service takes each id from the path of a template without the
 * extension, and GetPanel throws for an id that no loaded panel has. If a template moves or gets
 * another name, its string here must follow, while the constant may keep its name.
 */
#pragma once

#include "game/ui/panels/panel_id.h"

// Names for code: each is where the panel lies below content/templates/panels.
namespace UIPanelIds
{
// All over the game
inline constexpr PanelID Loading = "Loading";
// Being inline, each constant is one object for all sources that include the header; being
// constexpr, it has its value before any static initialiser runs.
inline constexpr PanelID Darkenator = "Darkenator";
inline constexpr PanelID Splash = "Splash";
inline constexpr PanelID LoadingOverlay = "LoadingOverlay";
inline constexpr PanelID HUD = "HUD";
inline constexpr PanelID CapoSelect = "CapoSelect";
// Constant and path differ here: this finds "Jail", not "CapoJail". The next one is shortened in
// the same way.
inline constexpr PanelID CapoJail = "Jail";
inline constexpr PanelID CapoHospital = "Hospital";
inline constexpr PanelID VehicleSelect = "VehicleSelect";
inline constexpr PanelID Narrative = "Narrative";
inline constexpr PanelID Vignette = "Vignette";
inline constexpr PanelID OfflineEarnings = "OfflineEarnings";
inline constexpr PanelID LoginRewards = "LoginRewards";
inline constexpr PanelID LoginRewardsFirstWeek = "LoginRewardsFirstWeek";
inline constexpr PanelID GameComplete = "GameComplete";
inline constexpr PanelID Fade = "Fade";

// City
inline constexpr PanelID CityOverview_Settings = "City/Settings";
// The prefix CityOverview_ stands for the folder City in these paths.
inline constexpr PanelID CityOverview_BuildingSelect = "City/BuildingSelect";
inline constexpr PanelID CityOverview_PreShootout = "City/PreShootout";
inline constexpr PanelID CityOverview_Gunsmith = "City/Gunsmith";
inline constexpr PanelID CityOverview_Politician = "City/Politician";
inline constexpr PanelID CityOverview_CitySelect = "City/CitySelect";
inline constexpr PanelID CityOverview_NextArea = "City/NextArea";
inline constexpr PanelID CityOverview_SagaMap = "City/SagaMap";

// Mansion
inline constexpr PanelID Mansion_Main = "Mansion/Main";
inline constexpr PanelID Mansion_Room = "Mansion/Room";
// The spaces are part of the id, here and in the next one. "Mansion/RoomAssignment" would be
// another id.
inline constexpr PanelID Mansion_RoomAssignment = "Mansion/Room Assignment";
inline constexpr PanelID Mansion_RoomCapoSelect = "Mansion/Room Capo Select";
inline constexpr PanelID Mansion_NewCapo = "Mansion/NewCapo";
inline constexpr PanelID Mansion_CapoDetails = "Mansion/CapoDetails";
inline constexpr PanelID Mansion_Dossier = "Mansion/Dossier";
inline constexpr PanelID Mansion_NewRooms = "Mansion/NewRooms";
inline constexpr PanelID Mansion_AvailableCapos = "Mansion/AvailableCapos";
inline constexpr PanelID Mansion_CapoHired = "Mansion/CapoHired";
inline constexpr PanelID Mansion_RoomsList = "Mansion/RoomsList";
inline constexpr PanelID Mansion_RoomCurrency = "Mansion/RoomCurrency";
inline constexpr PanelID Mansion_DonsOffice = "Mansion/DonsOffice";
inline constexpr PanelID Mansion_Operations = "Mansion/Operations";
inline constexpr PanelID Mansion_OperationsList = "Mansion/OperationsList";
inline constexpr PanelID Mansion_DebtCollectors = "Mansion/DebtCollectors";
// The path has no underscore before FTUE, unlike the constant.
inline constexpr PanelID Mansion_DebtCollectors_FTUE = "Mansion/DebtCollectorsFTUE";
// DebtCollectors is both a panel and a folder: "Mansion/DebtCollectors" comes from a template of
// that name, and this id from one in the folder beside it.
inline constexpr PanelID Mansion_DebtCollectors_InstantFight = "Mansion/DebtCollectors/InstantFight";
inline constexpr PanelID Mansion_DebtCollectors_InstantFightRewards = "Mansion/DebtCollectors/InstantFightRewards";
// Here the underscore does belong to the path. "City/PreShootout" is a separate panel with its own
// constant.
inline constexpr PanelID Mansion_PreShootout_DC = "Mansion/PreShootout_DC";

// Inventory
inline constexpr PanelID Inventory = "Inventory/MainInventory";
// These constants carry no folder prefix, so their names must be unique in the whole namespace.
inline constexpr PanelID ItemSelectWithUpgrade = "Inventory/ItemSelectWithUpgrade";
inline constexpr PanelID ItemOverview = "Inventory/ItemOverview";
inline constexpr PanelID ItemUpgrade = "Inventory/ItemUpgrade";
inline constexpr PanelID ClaimReward = "Inventory/ClaimReward";
inline constexpr PanelID ItemEquip = "Inventory/ItemEquip";
inline constexpr PanelID CardCraftMoment = "Inventory/CardCraftMoment";
// Lies under Inventory, although the other CapoDetails panels are under Mansion and Shootout.
inline constexpr PanelID CapoDetailsLocked = "Inventory/CapoDetailsLocked";
inline constexpr PanelID ItemsMergeSummary = "Inventory/ItemsMergeSummary";

// Store
inline constexpr PanelID Store = "Store/Store";
inline constexpr PanelID ItemOpening = "Store/ItemOpening";
inline constexpr PanelID ItemOpening_Equipment = "Store/ItemOpening_Equipment";
inline constexpr PanelID TimedAdProduct = "Store/TimedAdProduct";
inline constexpr PanelID ItemDetails = "Store/ItemDetails";
inline constexpr PanelID PackContents = "Store/PackContents";
inline constexpr PanelID StarterPackContents = "Store/StarterPackContents";
inline constexpr PanelID MiniStore = "Store/MiniStore";
inline constexpr PanelID EquipmentLevelInfo = "Store/EquipmentLevelInfo";
inline constexpr PanelID EquipmentLevelUp = "Store/EquipmentLevelUp";

// Missions
inline constexpr PanelID Missions = "Missions/Missions";
inline constexpr PanelID MissionInfo = "Missions/MissionInfo";

// Offers to watch an ad
inline constexpr PanelID WatchAd_BoostCityIncome = "Notifications/WatchAd_BoostCityIncome";
// The folder is Notifications; the grouping in this list has no effect on the lookup.
inline constexpr PanelID WatchAd_BoostHealthRegen = "Notifications/WatchAd_BoostHealthRegen";
inline constexpr PanelID WatchAd_FreeCash = "Notifications/WatchAd_FreeCash";
inline constexpr PanelID WatchAd_RewardedTraffic = "Notifications/WatchAd_RewardedTraffic";

// Developers
inline constexpr PanelID DebugMenu = "Debug/Menu";
inline constexpr PanelID DebugSettings = "Debug/Settings";
// Not the same as "Debug/Settings" or "City/Settings": the whole path counts, not its last part.
inline constexpr PanelID CityOverview_DebugSettings = "Debug/City/Settings";

// Account
inline constexpr PanelID Account_AddEmail = "Account/AddEmail";
inline constexpr PanelID Account_Login = "Account/Login";
inline constexpr PanelID Account_Result = "Account/Result";
inline constexpr PanelID Account_Disconnect = "Account/Disconnect";
inline constexpr PanelID Account_Reconnect = "Account/Reconnect";
inline constexpr PanelID Account_Debug = "Account/Debug";
// With this one, four panels end in Settings, told apart by their folders alone.
inline constexpr PanelID Account_Settings = "Account/Settings";

// Fights
inline constexpr PanelID Shootout_Defeat = "Shootout/Defeat";
inline constexpr PanelID Shootout_PostCombatResults = "Shootout/PostCombatResults";
inline constexpr PanelID Shootout_PostCombatResults_DC = "Shootout/PostCombatResults_DC";
inline constexpr PanelID Shootout_BossEncounter = "Shootout/BossEncounter";
inline constexpr PanelID Shootout_CapoDetails = "Shootout/CapoDetails";
// Needs its prefix, because plain Inventory already names "Inventory/MainInventory".
inline constexpr PanelID Shootout_Inventory = "Shootout/Inventory";

// Popups
inline constexpr PanelID Info = "Popups/Info";
// The folder Popups doesn't make a panel a UIPanel_Popup. GetPopup goes by the class and throws if
// the panel with this id has another.
inline constexpr PanelID Default = "Popups/Default";
inline constexpr PanelID YesNo = "Popups/YesNo";
inline constexpr PanelID Purchase = "Popups/Purchase";
inline constexpr PanelID Offer_StarterPack = "Popups/Offer_StarterPack";
inline constexpr PanelID Offer_CityPack = "Popups/Offer_CityPack";
inline constexpr PanelID Offer_MiscPack = "Popups/Offer_MiscPack";
inline constexpr PanelID Tutorial = "Popups/Tutorial";
inline constexpr PanelID TutorialImages = "Popups/TutorialImages";
inline constexpr PanelID NewItem = "Popups/NewItem";
inline constexpr PanelID FreeRoses = "Popups/FreeRoses";
inline constexpr PanelID FreeCoffee = "Popups/FreeCoffee";
inline constexpr PanelID FreeTools = "Popups/FreeTools";
inline constexpr PanelID Survey = "Popups/Survey";
inline constexpr PanelID CapoInfo = "Popups/CapoInfo";
inline constexpr PanelID CapoSkill = "Popups/CapoSkill";
inline constexpr PanelID CapoRankUp = "Popups/CapoRankUp";
inline constexpr PanelID WhatsNew = "Popups/WhatsNew";
// The order of the constants is free, so this one need not stand with the other offers.
inline constexpr PanelID Offer_NoAds = "Popups/Offer_NoAds";
} // namespace UIPanelIds
