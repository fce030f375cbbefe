/*
 * Ties game events to the sounds they set off. RegisterCues calls PlayOnEvent once for each
 * pairing, and each call leaves a listener with EventManager that remembers the item, the phase
 * from which it may sound and a delay. When the event is fired, the listener checks the phase
 * against the audio state machine and hands the item to Sound::Play, together with the class name
 * of the sender. The type of the event alone picks the sound; its contents are not looked at.
 */
#include "engine/core/class_info.h"
#include "engine/sound/sound.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/records/capo_events.h"
#include "game/records/card_events.h"
#include "game/records/game_events.h"
#include "game/ui/music/audio_service.h"

// The earliest phase in which a cue may sound. Loading sets no condition at all, so such a cue is
// heard during play as well; only Playing is tested.
enum class While
{
    Playing, // a new player is given all sorts of things before he sees anything: that would be noise
    Loading
};

// What a deed brings about may be heard a little later than the deed.
template <class Cue>
static void PlayOnEvent(const char* item, While from = While::Playing, double delay = 0)
{
    // The listener keeps the bare pointer to the item name, not a copy of the text. The name must
    // therefore live as long as the listener does, as the string literals below do.
    EventManager::Listen<Cue>(
        [item, from, delay](const AnyValue& sender, const Cue&)
        {
            // Until the audio machine has a current state, a Playing cue is dropped, not put off:
            // it isn't made up for later. The test is made when the event is fired, not when the
            // delay has run out.
            if (from == While::Playing && !AudioService::FSM().CurrentState())
                return;
            // A sender that is no Object gives null here, and the requester is then left empty.
            const Object* who = sender.As<Object>();
            Sound::Play(item, {.delay = delay, .requester = who ? who->GetClass().FullName() : ""});
        });
}

// Whose record nobody fires yet sounds as soon as somebody does.
void AudioService::RegisterCues()
{
    // Must be marked Loading, or it would be lost if the event comes before the audio machine has
    // entered its first state.
    PlayOnEvent<GameStartupCompleteEvent>("SC_Dunmarrow_MainTitle", While::Loading);

    // Money
    PlayOnEvent<CityOverviewService::Au_UserLoggedIn>("Au_UserLoggedIn", While::Loading);
    // From here on a cue without a phase waits for Playing. HapticsService listens to this record
    // too, so firing it once is both heard and felt.
    PlayOnEvent<Au_CollectIncome>("CURRENCY_CollectIncome");
    PlayOnEvent<Au_SoftCurrencyHitsHud>("CURRENCY_SoftCurrencyHitsHud");
    PlayOnEvent<Au_HardCurrencyHitsHud>("CURRENCY_HardCurrencyHitsHud");
    PlayOnEvent<Au_AddSoftCurrency>("CURRENCY_AddSoftCurrency");
    PlayOnEvent<Au_RemoveSoftCurrency>("CURRENCY_RemoveSoftCurrency");
    PlayOnEvent<Au_AddHardCurrency>("CURRENCY_AddHardCurrency");
    PlayOnEvent<Au_RemoveHardCurrency>("CURRENCY_RemoveHardCurrency");
    PlayOnEvent<Au_RemoveUpgradeCurrency>("CURRENCY_RemoveUpgradeCurrency");
    PlayOnEvent<Au_AddCapoCurrency>("CURRENCY_AddCapoCurrency");
    // The record says Store and the item says Chest. The string is what Sound::Play is given, so
    // renaming the record must not change it.
    PlayOnEvent<Au_AddStoreCurrency>("CURRENCY_AddChestCurrency");
    PlayOnEvent<Au_AddUpgradeCurrency>("CURRENCY_AddUpgradeCurrency");
    PlayOnEvent<Au_CantAffordUpgrade>("CURRENCY_CantAffordUpgrade");
    PlayOnEvent<Au_CantAffordPurchase>("CURRENCY_CantAffordPurchase");
    PlayOnEvent<Au_TextCashPopUp>("CURRENCY_TextCashPopUp");
    PlayOnEvent<Au_TextCashPopUpFly>("CURRENCY_TextCashPopUpFly");
    // Showing, flying and arriving are three records with a sound each; the roses below follow the
    // same pattern with items of their own.
    PlayOnEvent<Au_TextCashPopUpFlyEnd>("CURRENCY_Ready_To_Receive");
    PlayOnEvent<Au_RosesPopUp>("CURRENCY_RosesPopUp");
    PlayOnEvent<Au_RosesPopUpFly>("CURRENCY_RosesPopUpFly");
    PlayOnEvent<Au_RosesPopUpFlyEnd>("CURRENCY_Roses_Ready_To_Receive");
    // The table only starts items and stops none, whatever their names say.
    PlayOnEvent<Au_TextCashTick>("CURRENCY_LOOP");
    // Shares its item with Au_MissionCompleteClaim, so a change to that sound is heard in both
    // places.
    PlayOnEvent<Au_TimedAdPanel>("UI_Claim");
    PlayOnEvent<Au_BriefcaseAdd>("BRIEFCASE_BriefcaseAdd");
    PlayOnEvent<Au_BriefcaseItemReveal>("BRIEFCASE_BriefcaseItemReveal");
    // An ordinary game event instead of an Au_ record: whoever opens a briefcase this way needs no
    // extra cue for the sound.
    PlayOnEvent<BriefcaseOpenEvent>("BRIEFCASE_OpenBriefCase");

    // Screens
    PlayOnEvent<Au_FamilyPanelOpen>("PNL_FamilyPanelOpen");
    PlayOnEvent<Au_StorePanelOpen>("PNL_StorePanelOpen");
    PlayOnEvent<Au_NavigateToCity>("PNL_NavigateToCity");
    // Stands among the screens but uses a CURRENCY_ item; the prefix of an item doesn't have to
    // match its group here.
    PlayOnEvent<Au_AddWeaponHittingHud>("CURRENCY_WeaponHitsHud");
    PlayOnEvent<Au_NavigateToMansion>("PNL_NavigateToMansion");
    PlayOnEvent<Au_PnlClaimReward>("PNL_PnlClaimReward");
    PlayOnEvent<Au_UiIn>("UI_In");
    PlayOnEvent<Au_Refusal>("UI_Refusal", While::Loading); // the login has buttons, too

    // The city
    PlayOnEvent<Au_UpgradeBuilding>("BUILDING_UpgradeBuilding");
    // Not the same record as Au_BuildingUpgradeMilestone further down, which has an item of its
    // own. Firing both for one upgrade plays both sounds.
    PlayOnEvent<Au_UpgradeBuildingMilestone>("BUILDING_UpgradeBuildingMilestone");
    PlayOnEvent<Au_BuildingSelect>("BUILDING_BuildingSelect");
    // Select, Selected and SetBuildingSelected are separate records with separate items. Code that
    // fires more than one of them for a single tap is heard more than once.
    PlayOnEvent<Au_BuildingSelected>("BUILDING_BuildingSelected");
    PlayOnEvent<Au_BuildingUnSelected>("BUILDING_BuildingUnselected");
    PlayOnEvent<Au_PurchaseBuilding>("BUILDING_PurchaseBuilding");
    PlayOnEvent<Au_NextCityClick>("BUILDING_NextCityClick");
    PlayOnEvent<Au_SetBuildingSelected>("BUILDING_SetBuildingSelected");
    PlayOnEvent<Au_SetRivalBuildingSelected>("BUILDING_SetRivalBuildingSelected");
    PlayOnEvent<Au_SetLockedBuildingSelected>("BUILDING_SetLockedBuildingSelected");
    PlayOnEvent<Au_SetBuildingUnSelected>("BUILDING_SetBuildingUnSelected");
    PlayOnEvent<Au_SetBlockSelected>("BUILDING_SetBlockSelected");
    PlayOnEvent<Au_SetBlockUnSelected>("BUILDING_SetBlockUnSelected");
    PlayOnEvent<Au_SetPoliceSelected>("BUILDING_SetPoliceSelected");
    PlayOnEvent<Au_SetPoliticianSelected>("BUILDING_SetPoliticianSelected");
    PlayOnEvent<Au_OnCityPurchased>("BUILDING_OnCityPurchased");
    PlayOnEvent<Au_CityComplete>("BUILDING_CityComplete");
    PlayOnEvent<Au_BuildingUpgradeMilestone>("BUILDING_UpgradeMilestone");
    PlayOnEvent<Au_CityStart>("BUILDING_CityStart");
    PlayOnEvent<Au_CityMap_Next>("BUILDING_CityMap_Next");
    PlayOnEvent<Au_CityMap_Previous>("BUILDING_CityMap_Previous");
    PlayOnEvent<Au_CityMap_Open>("BUILDING_CityMap_Open");
    PlayOnEvent<Au_CityMap_Close>("BUILDING_CityMap_Close");
    PlayOnEvent<Au_MapNode_Selected>("BUILDING_CityMap_Node_Selected");
    PlayOnEvent<Au_MapNode_Loop_Play>("BUILDING_CityMap_Loop");

    // Police, politicians and cars
    PlayOnEvent<Au_AssignPolitician>("POLICEPOL_AssignPolitician");
    PlayOnEvent<Au_SelectOnDutyPolice>("POLICEPOL_SelectOnDutyPolice");
    PlayOnEvent<Au_SelectBribedPolice>("POLICEPOL_SelectBribedPolice");
    PlayOnEvent<Au_BribeOfficer>("POLICEPOL_BribeOfficer");
    PlayOnEvent<Au_UnBribeOfficer>("POLICEPOL_UnBribeOfficer");
    PlayOnEvent<Au_UpgradeGarage>("VEHICLES_UpgradeGarage");
    PlayOnEvent<Au_UpgradeVehicle>("VEHICLES_UpgradeVehicle");
    PlayOnEvent<Au_ShowVehicleCanvas>("VEHICLES_ShowVehicleCanvas");
    PlayOnEvent<Au_ShowVehicleSelectCanvas>("VEHICLES_ShowVehicleSelectCanvas");
    // Three records for one kind of click: the caller decides whether the vehicle is assigned,
    // unassigned or unavailable, as nothing is checked here.
    PlayOnEvent<Au_Vehicle_OnAssignedClicked>("VEHICLES_Vehicle_OnAssignedClicked");
    PlayOnEvent<Au_Vehicle_OnUnassignedClicked>("VEHICLES_Vehicle_OnUnassignedClicked");
    PlayOnEvent<Au_Vehicle_OnUnavailableClicked>("VEHICLES_Vehicle_OnUnavailableClicked");
    PlayOnEvent<Au_VehiclesAvailablePanelShow>("VEHICLES_VehiclesAvailablePanelShow");
    PlayOnEvent<Au_VehiclesPickUpPFX>("VEHICLES_PickUpPFX");

    // The mansion
    PlayOnEvent<Au_OnEnterMansion>("MANSION_OnEnterMansion");
    PlayOnEvent<Au_OnExitMansion>("MANSION_OnExitMansion");
    PlayOnEvent<Au_MansionDoorOpen>("MANSION_MansionDoorOpen");
    PlayOnEvent<Au_RoomSelected>("MANSION_RoomSelected");
    PlayOnEvent<Au_RoomUnSelected>("MANSION_RoomUnSelected");
    PlayOnEvent<Au_MansionClick>("MANSION_MansionClick");
    // Press and release are heard separately, so a click that fires both records gives two sounds.
    PlayOnEvent<Au_MansionClickRelease>("MANSION_MansionClickRelease");
    PlayOnEvent<Au_UpgradeRoom>("MANSION_UpgradeRoom");
    PlayOnEvent<Au_MansionRoomUnlock>("MANSION_MansionRoomUnlock");
    PlayOnEvent<Au_EnterShootoutFromMansion>("MANSION_EnterShootoutFromMansion");

    // Missions
    static constexpr double afterTheDeed = 0.4; // that completed it, and has a sound of its own
    // The phase has to be written out here, because the delay is the parameter after it.
    PlayOnEvent<Au_MissionComplete>("MISSION_MissionComplete", While::Playing, afterTheDeed);
    PlayOnEvent<Au_RemoveMission>("MISSION_RemoveMission");
    PlayOnEvent<Au_RewardMission>("MISSION_RewardMission");
    PlayOnEvent<Au_MissionPanelOn>("MISSION_MissionPanelOn");
    // Uses the general UI_Out, as Au_NoCaposAssigned does, while opening the panel has a sound of
    // its own.
    PlayOnEvent<Au_MissionPanelOff>("UI_Out");
    PlayOnEvent<Au_MissionPanelAdd>("MISSION_MissionPanelAdd");
    PlayOnEvent<Au_MissionPanelRemove>("MISSION_MissionPanelRemove");
    // Has the same delay as Au_MissionComplete, so the two stay together when they are fired
    // together.
    PlayOnEvent<Au_MissionPanelComplete>("MISSION_MissionPanelComplete", While::Playing, afterTheDeed);
    PlayOnEvent<Au_NextNeighbourhoodBtn>("MISSION_NextNeighbourhoodBtn");
    // Sounds like a mission being added to the panel, since both records share the item.
    PlayOnEvent<Au_MissionInfo>("MISSION_MissionPanelAdd");
    PlayOnEvent<Au_MissionCompleteClaim>("UI_Claim");

    // Perks, guns and cards
    PlayOnEvent<Au_PerkActivation>("PERKS_PerkActivation");
    PlayOnEvent<Au_PerkDeactivation>("PERKS_PerkDeactivation");
    PlayOnEvent<Au_RemoveWeaponCard>("PERKS_RemoveWeaponCard");
    PlayOnEvent<Au_AddWeaponCard>("PERKS_AddWeaponCard");
    PlayOnEvent<Au_UpgradeWeaponCard>("PERKS_UpgradeWeaponCard");
    // A second listener for the same record: one upgrade makes two calls to Sound::Play, and the
    // underlayer sounds along with the main item. Both lines belong together.
    PlayOnEvent<Au_UpgradeWeaponCard>("PERKS_UpgradeWeaponCard_Underlayer");
    PlayOnEvent<Au_AddCharacterCard>("PERKS_AddCharacterCard");
    PlayOnEvent<Au_RemoveCharacterCard>("PERKS_RemoveCharacterCard");
    PlayOnEvent<Au_AddPerkCard>("PERKS_AddPerkCard");
    PlayOnEvent<Au_RemovePerkCard>("PERKS_RemovePerkCard");
    PlayOnEvent<Au_UpgradePerkCard>("PERKS_UpgradePerkCard");
    // Layered like the weapon card above.
    PlayOnEvent<Au_UpgradePerkCard>("PERKS_UpgradePerkCard_Underlayer");
    // Gear and gifts borrow the main item of the perk card, but not its underlayer, so their
    // upgrade is a single sound.
    PlayOnEvent<Au_UpgradeGearCard>("PERKS_UpgradePerkCard");
    PlayOnEvent<Au_UpgradeGiftCard>("PERKS_UpgradePerkCard");
    PlayOnEvent<Au_WeaponClicked>("PERKS_WeaponClicked");
    PlayOnEvent<Au_PerkClicked>("PERKS_PerkClicked");

    // Fights
    PlayOnEvent<Au_EnterCover>("SHOOTOUT_Enter_Cover");
    // Only fight sounds with a fixed item are listed here. Shots and wounds need the weapon, the
    // fighter and his health to choose theirs, which AudioService::ListenToFights takes care of.
    PlayOnEvent<Au_ExitCover>("SHOOTOUT_Exit_Cover");

    // People
    PlayOnEvent<Au_SelectCapo>("CAPO_SelectCapo");
    PlayOnEvent<Au_HireCapo>("CAPO_HireCapo");
    PlayOnEvent<Au_NextCapo>("UI_NextCapo");
    PlayOnEvent<Au_SpawnUnhiredCapo>("CAPO_SpawnUnhiredCapo");
    PlayOnEvent<Au_DespawnUnhiredCapo>("CAPO_DespawnUnhiredCapo");
    PlayOnEvent<Au_SendCapoToJail>("CAPO_SendCapoToJail");
    PlayOnEvent<Au_SendCapoToHospital>("CAPO_SendCapoToHospital");
    PlayOnEvent<Au_UpgradeCapo>("CAPO_UpgradeCapo");
    PlayOnEvent<Au_AssignCapoToShootout>("CAPO_AssignCapoToShootout");
    PlayOnEvent<Au_RemoveCapoFromShootout>("CAPO_RemoveCapoFromShootout");
    PlayOnEvent<Au_ShowCapoCanvas>("CAPO_ShowCapoCanvas");
    // Opens with the general UI_In, unlike Au_ShowCapoCanvas just above, which has its own item.
    PlayOnEvent<Au_ShowCapoSelectCanvas>("UI_In");
    PlayOnEvent<Au_AssignCapoToBuilding>("CAPO_AssignCapoToBuilding");
    PlayOnEvent<Au_HighlightCapo>("CAPO_HighlightCapo");
    PlayOnEvent<Au_NoCaposAssigned>("UI_Out");
    PlayOnEvent<Au_UnAssignCapoFromBuilding>("CAPO_UnAssignCapoFromBuilding");
    PlayOnEvent<Au_AssignCaposToVehicle>("CAPO_AssignCaposToVehicle");
    // Assigned automatically or by hand, a capo sounds the same: the item is that of
    // Au_AssignCapoToShootout.
    PlayOnEvent<Au_AutoAssignCapoToShootout>("CAPO_AssignCapoToShootout");
    PlayOnEvent<Au_CapoLoyaltyUp>("CAPO_CapoLoyaltyUp");
    // Up and down are two records because a listener here never sees by how much a value has
    // changed.
    PlayOnEvent<Au_CapoLoyaltyDown>("CAPO_CapoLoyaltyDown");

    // The inventory
    PlayOnEvent<Au_CloseCanvas>("CANVAS_CloseCanvas");
    // The tabs of the inventory have no items of their own; they borrow those of the weapon,
    // character and perk cards.
    PlayOnEvent<Au_Inventory_ShowWeaponsTab>("PERKS_WeaponClicked");
    PlayOnEvent<Au_Inventory_ShowCapoTab>("PERKS_AddCharacterCard");
    PlayOnEvent<Au_Inventory_ShowPerksTab>("PERKS_AddPerkCard");
    PlayOnEvent<Au_Inventory_UIClick>("UI_In");

    // Conversations
    PlayOnEvent<Au_Narrative_Panel_Up>("NARRATIVE_Panel_Up");
    PlayOnEvent<Au_Narrative_Panel_Down>("NARRATIVE_Panel_Down");
    // One blip for each time the record is fired; nothing here repeats it while the text runs.
    PlayOnEvent<Au_Narrative_Text_Blip_Start>("NARRATIVE_Text_Blip");
    PlayOnEvent<Au_Narrative_Skip_Text>("NARRATIVE_Text_Skip");
    PlayOnEvent<Au_Narrative_CharacterArrives>("NARRATIVE_CharacterArrives");
    PlayOnEvent<Au_Narrative_CharacterLeaves>("NARRATIVE_CharacterLeaves");

    // The course of a fight
    PlayOnEvent<Au_StartShootout>("SHOOTOUT_StartShootout");
    PlayOnEvent<Au_PanelDefeatUp>("SHOOTOUT_PanelDefeatUp");
    // Victory and defeat wait equally long, so the pause doesn't give the outcome away.
    PlayOnEvent<Au_ShootoutResultsWin>("SHOOTOUT_ShootoutResultsWin", While::Playing, silenceBeforeFanfare);
    PlayOnEvent<Au_ShootoutResultsLose>("SHOOTOUT_ShootoutResultsLose", While::Playing, silenceBeforeFanfare);
    PlayOnEvent<Au_ShootoutReviveCapo>("SHOOTOUT_ReviveCapo");
    PlayOnEvent<Au_LoadShootoutScene>("SHOOTOUT_LoadShootoutScene");
    PlayOnEvent<Au_ShootoutPauseIn>("SHOOTOUT_ShootoutPauseIn");
    PlayOnEvent<Au_ShootoutPauseOut>("SHOOTOUT_ShootoutPauseOut");
    PlayOnEvent<Au_ShootoutComplete>("SHOOTOUT_ShootoutComplete");
    PlayOnEvent<Au_ShootoutEorPing>("SHOOTOUT_EORPing");
    PlayOnEvent<Au_BossSequence>("SHOOTOUT_BossSequence");
    PlayOnEvent<Au_Ricochet>("SHOOTOUT_Ricochet");
    PlayOnEvent<Au_Crit>("SHOOTOUT_Crit");
    PlayOnEvent<Au_Strong>("SHOOTOUT_Strong");
    PlayOnEvent<Au_ShootoutCapoRun>("SHOOTOUT_CapoRun");
    PlayOnEvent<Au_ShootoutAutoPerk>("SHOOTOUT_AutoPerk");
    // The camera's own request, not an audio cue: each shake asked for by this event is heard
    // without a second record.
    PlayOnEvent<CameraController::Event_RequestCameraShake>("SHOOTOUT_CameraShake");
}
