/*
 * Turns game events into sounds. InitEssentials ties each cue type to one sound item and
 * subscribes OnUISound to UISoundType, whose bits stand for items of their own. From then on the
 * event manager drives everything, and the service keeps no state.
 */
#include "game/audio_hud/audio_service.h"

#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "game/city/city_events.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/records/capo_events.h"

DESCRIBE(AudioService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Audio");
}

// The type of the cue alone picks the sound; what the event carries isn't looked at. The lambda
// keeps the bare pointer and no copy of the text, so item must outlive the subscription, as the
// string literals below do.
template <class Cue>
static void PlayOnEvent(const char* item)
{
    EventManager::Listen<Cue>([item] { Sound::Play(item); });
}

void AudioService::InitEssentials()
{
    EventManager::Listen<UISoundType>({this, &AudioService::OnUISound});

    // Money
    PlayOnEvent<Au_AddSoftCurrency>("CURRENCY_AddSoftCurrency");
    PlayOnEvent<Au_RemoveSoftCurrency>("CURRENCY_RemoveSoftCurrency");
    PlayOnEvent<Au_RemoveHardCurrency>("CURRENCY_RemoveHardCurrency");
    PlayOnEvent<Au_RemoveUpgradeCurrency>("CURRENCY_RemoveUpgradeCurrency");
    PlayOnEvent<Au_AddHardCurrency>("CURRENCY_AddHardCurrency");
    PlayOnEvent<Au_AddCapoCurrency>("CURRENCY_AddCapoCurrency");
    // The text is what gets played, so it has to match the sound item and not the cue: here one
    // says Chest and the other Store.
    PlayOnEvent<Au_AddStoreCurrency>("CURRENCY_AddChestCurrency");
    PlayOnEvent<Au_AddWeaponHittingHud>("CURRENCY_WeaponHitsHud");
    PlayOnEvent<Au_CollectIncome>("CURRENCY_CollectIncome");
    PlayOnEvent<Au_CantAffordUpgrade>("CURRENCY_CantAffordUpgrade");
    PlayOnEvent<Au_CantAffordPurchase>("CURRENCY_CantAffordPurchase");

    // The city
    PlayOnEvent<Au_CityStart>("BUILDING_CityStart");
    PlayOnEvent<Au_SetBuildingSelected>("BUILDING_SetBuildingSelected");
    PlayOnEvent<Au_SetBuildingUnSelected>("BUILDING_SetBuildingUnSelected");
    PlayOnEvent<Au_BuildingSelected>("BUILDING_BuildingSelected");
    PlayOnEvent<Au_BuildingUnSelected>("BUILDING_BuildingUnselected");
    PlayOnEvent<Au_SetRivalBuildingSelected>("BUILDING_SetRivalBuildingSelected");
    PlayOnEvent<Au_PurchaseBuilding>("BUILDING_PurchaseBuilding");
    PlayOnEvent<Au_UpgradeBuilding>("BUILDING_UpgradeBuilding");
    PlayOnEvent<Au_UpgradeBuildingMilestone>("BUILDING_UpgradeBuildingMilestone");
    PlayOnEvent<Au_CityComplete>("BUILDING_CityComplete");
    PlayOnEvent<Au_NextNeighbourhoodBtn>("MISSION_NextNeighbourhoodBtn");
    PlayOnEvent<Au_VehiclesAvailablePanelShow>("VEHICLES_VehiclesAvailablePanelShow");
    PlayOnEvent<Au_Vehicle_OnAssignedClicked>("VEHICLES_Vehicle_OnAssignedClicked");
    PlayOnEvent<Au_Vehicle_OnUnassignedClicked>("VEHICLES_Vehicle_OnUnassignedClicked");
    PlayOnEvent<Au_Vehicle_OnUnavailableClicked>("VEHICLES_Vehicle_OnUnavailableClicked");
    PlayOnEvent<Au_UpgradeVehicle>("VEHICLES_UpgradeVehicle");
    PlayOnEvent<Au_AssignPolitician>("POLICEPOL_AssignPolitician");
    PlayOnEvent<Au_OnCityPurchased>("BUILDING_OnCityPurchased");
    PlayOnEvent<Au_VehiclesPickUpPFX>("VEHICLES_PickUpPFX");

    // People
    PlayOnEvent<Au_ShowCapoSelectCanvas>("UI_In");
    PlayOnEvent<Au_AssignCapoToBuilding>("CAPO_AssignCapoToBuilding");
    PlayOnEvent<Au_UnAssignCapoFromBuilding>("CAPO_UnAssignCapoFromBuilding");
    PlayOnEvent<Au_SelectCapo>("CAPO_SelectCapo");
    PlayOnEvent<Au_HireCapo>("CAPO_HireCapo");
}

void AudioService::OnUISound(const AnyValue&, const UISoundType& sounds)
{
    // The value is a set of bits, so one event can start several sounds: 5 plays the members with
    // the values 1 and 4, in the order of the table. A member with the value 0 never matches, and
    // one that combines bits plays as soon as one of them is set. Renaming a member changes which
    // item is asked for.
    for (const EnumTable::Member& kind : EnumTableOf(UISoundType()).Members())
        if (int(sounds) & kind.value)
            Sound::Play(kind.name);
}
