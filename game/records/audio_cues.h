#pragma once

#include "engine/core/enum_names.h"
#include "game/records/item_kinds.h"

#include <string>

// Fired so that something is heard. A cue's name says what has happened. Cues that only one subsystem knows stand with
// its other events.

// Money
struct Au_AddSoftCurrency // any currency came in
{
};
struct Au_RemoveSoftCurrency
{
};
struct Au_RemoveHardCurrency
{
};
struct Au_RemoveUpgradeCurrency // roses
{
};

// An icon sets off for its counter.
struct Au_AddSoftCurrencyTick
{
};
struct Au_AddHardCurrency
{
};
struct Au_AddCapoCurrency
{
};
struct Au_AddStoreCurrency
{
};
struct Au_AddWeaponHittingHud
{
};

// Cues that say nothing but their name.
#define AUDIO_CUE(Name)                                                                                                \
    struct Name                                                                                                        \
    {                                                                                                                  \
    }

// Money that arrives
AUDIO_CUE(Au_SoftCurrencyHitsHud);
AUDIO_CUE(Au_HardCurrencyHitsHud);
AUDIO_CUE(Au_AddUpgradeCurrency);
AUDIO_CUE(Au_TextCashPopUp);
AUDIO_CUE(Au_TextCashPopUpFly);
AUDIO_CUE(Au_TextCashPopUpFlyEnd);
AUDIO_CUE(Au_RosesPopUp);
AUDIO_CUE(Au_RosesPopUpFly);
AUDIO_CUE(Au_RosesPopUpFlyEnd);
AUDIO_CUE(Au_TextCashTick);

// Screens, and the way to them
AUDIO_CUE(Au_UiIn);
AUDIO_CUE(Au_Refusal); // the player presses what is grey or locked
AUDIO_CUE(Au_CloseCanvas);
AUDIO_CUE(Au_PnlClaimReward);
AUDIO_CUE(Au_TimedAdPanel);
AUDIO_CUE(Au_FamilyPanelOpen);
AUDIO_CUE(Au_StorePanelOpen);
AUDIO_CUE(Au_NavigateToCity);
AUDIO_CUE(Au_NavigateToMansion);
AUDIO_CUE(Au_BriefcaseItemReveal);

// The city
AUDIO_CUE(Au_NextCityClick);
AUDIO_CUE(Au_SetBlockSelected);
AUDIO_CUE(Au_SetBlockUnSelected);
AUDIO_CUE(Au_SetPoliceSelected);
AUDIO_CUE(Au_SetPoliticianSelected);
AUDIO_CUE(Au_BuildingUpgradeMilestone);
AUDIO_CUE(Au_SelectOnDutyPolice);
AUDIO_CUE(Au_SelectBribedPolice);
AUDIO_CUE(Au_BribeOfficer);
AUDIO_CUE(Au_UnBribeOfficer);
AUDIO_CUE(Au_ShowVehicleCanvas);
AUDIO_CUE(Au_ShowVehicleSelectCanvas);

// The map of all cities
AUDIO_CUE(Au_CityMap_Next);
AUDIO_CUE(Au_CityMap_Previous);
AUDIO_CUE(Au_CityMap_Open);
AUDIO_CUE(Au_CityMap_Close);
AUDIO_CUE(Au_MapNode_Selected);
AUDIO_CUE(Au_MapNode_Loop_Play);
AUDIO_CUE(Au_MapNode_Loop_Stop);

// The mansion
AUDIO_CUE(Au_OnEnterMansion);
AUDIO_CUE(Au_OnExitMansion);
AUDIO_CUE(Au_MansionDoorOpen);
AUDIO_CUE(Au_RoomSelected);
AUDIO_CUE(Au_RoomUnSelected);
AUDIO_CUE(Au_MansionClick);
AUDIO_CUE(Au_MansionClickRelease);
AUDIO_CUE(Au_UpgradeRoom);
AUDIO_CUE(Au_MansionRoomUnlock);
AUDIO_CUE(Au_EnterShootoutFromMansion);

// Missions
AUDIO_CUE(Au_MissionComplete);
AUDIO_CUE(Au_RemoveMission);
AUDIO_CUE(Au_RewardMission);
AUDIO_CUE(Au_MissionPanelOn);
AUDIO_CUE(Au_MissionPanelOff);
AUDIO_CUE(Au_MissionPanelAdd);
AUDIO_CUE(Au_MissionPanelRemove);
AUDIO_CUE(Au_MissionPanelComplete);
AUDIO_CUE(Au_MissionInfo);
AUDIO_CUE(Au_MissionCompleteClaim);

// People and what they carry
AUDIO_CUE(Au_NextCapo);
AUDIO_CUE(Au_SendCapoToJail);
AUDIO_CUE(Au_SendCapoToHospital);
AUDIO_CUE(Au_ReleaseCapoFromHospital);
AUDIO_CUE(Au_UpgradeCapo);
AUDIO_CUE(Au_AssignCapoToShootout);
AUDIO_CUE(Au_AutoAssignCapoToShootout);
AUDIO_CUE(Au_RemoveCapoFromShootout);
AUDIO_CUE(Au_ShowCapoCanvas);
AUDIO_CUE(Au_HighlightCapo);
AUDIO_CUE(Au_NoCaposAssigned);
AUDIO_CUE(Au_AssignCaposToVehicle);
AUDIO_CUE(Au_CapoLoyaltyUp);
AUDIO_CUE(Au_CapoLoyaltyDown);
AUDIO_CUE(Au_PerkActivation);
AUDIO_CUE(Au_WeaponClicked);
AUDIO_CUE(Au_PerkClicked);
AUDIO_CUE(Au_GearClicked);
AUDIO_CUE(Au_GiftClicked);

// Conversations
AUDIO_CUE(Au_Narrative_Panel_Up);
AUDIO_CUE(Au_Narrative_Panel_Down);
AUDIO_CUE(Au_Narrative_Text_Blip_Start);
AUDIO_CUE(Au_Narrative_Text_Blip_Stop);
AUDIO_CUE(Au_Narrative_Skip_Text);
AUDIO_CUE(Au_Narrative_CharacterArrives);
AUDIO_CUE(Au_Narrative_CharacterLeaves);

// Fights
AUDIO_CUE(Au_StartShootout);
AUDIO_CUE(Au_LoadShootoutScene);
AUDIO_CUE(Au_BossSequence);
AUDIO_CUE(Au_EnterCover);
AUDIO_CUE(Au_ExitCover);
AUDIO_CUE(Au_Ricochet);
AUDIO_CUE(Au_ShootoutCapoRun);
AUDIO_CUE(Au_ShootoutAutoPerk);
AUDIO_CUE(Au_ShootoutReviveCapo);
AUDIO_CUE(Au_ShootoutPauseIn);
AUDIO_CUE(Au_ShootoutPauseOut);
AUDIO_CUE(Au_ShootoutComplete);
AUDIO_CUE(Au_ShootoutEorPing);
AUDIO_CUE(Au_PanelDefeatUp);
AUDIO_CUE(Au_ShootoutResultsWin);
AUDIO_CUE(Au_ShootoutResultsLose);

#undef AUDIO_CUE

// Cues that say more, for whoever wants to know
struct Au_BuildingSelect
{
    std::string buildingName;
};
struct Au_UpgradeGarage
{
    int garageLevel = 0;
    int numCars = 0;
};
struct Au_PerkDeactivation
{
    PerkId perk = PerkId::None;
};
struct Au_ShootoutSpeedChanged
{
    int nextSpeedMultiplierIndex = 0;
};

// Something about an offer. Its sound is named by all three: "BUILDING_Store_Show".
ENUM(PopupAction, Show, Hide, In, Purchase);
ENUM(AudioCategory, Building, Music, Amb, Currency, Ui, Briefcase, Policepol, Vehicles, Mansion, Perks, Shootout, Capo,
     Narrative, Setting);
struct Au_PopupDetail
{
    AudioCategory audioCategory{};
    PopupAction action{};
    std::string pupName;
};
