#pragma once

#include "engine/core/object.h"

#include <string>

class CityBuilding_Purchasable;

// Something happened to a business, for the reports.
struct BuildingEvent
{
    int BuildingIndex = 0; // its place in the city
    int BuildingLevel = 0;
    std::string BuildingAction; // "Purchase", "CollectIncome", "AssignedCapos"…
};

// A till was emptied.
struct CollectIncomeEvent
{
    Ref<CityBuilding_Purchasable> building;
    double incomeCollected = 0;
};

// The player wants to see his city.
struct LoadCityEvent
{
};

// The player wants to go to his mansion.
struct LoadMansionEvent
{
};

// A city is complete; the next one follows.
struct LevelCompleteEvent
{
    int CityIndex = 0;
};

// The way through the cities, for the reports.
struct LevelProgressionEvent
{
    std::string LevelID;   // of the scene
    std::string LevelName; // of the city, in English
    int LevelIndex = 0;
    std::string LevelStatus; // "STARTED" or "COMPLETED"
};

// What the city sounds like
struct Au_CityStart
{
};
struct Au_SetBuildingSelected
{
};
struct Au_SetBuildingUnSelected
{
};
struct Au_BuildingSelected
{
};
struct Au_BuildingUnSelected
{
};
struct Au_SetRivalBuildingSelected
{
};
struct Au_SetLockedBuildingSelected
{
};
struct Au_PurchaseBuilding
{
};
struct Au_UpgradeBuilding
{
};
struct Au_UpgradeBuildingMilestone
{
};
struct Au_CantAffordPurchase
{
};
struct Au_CantAffordUpgrade
{
};
struct Au_CollectIncome
{
};
struct Au_ShowCapoSelectCanvas
{
};
struct Au_AssignCapoToBuilding
{
};
struct Au_UnAssignCapoFromBuilding
{
};
struct Au_CityComplete
{
};
struct Au_NextNeighbourhoodBtn
{
};
struct Au_OnCityPurchased
{
};
struct Au_VehiclesPickUpPFX
{
};
struct Au_AssignPolitician
{
};
struct Au_VehiclesAvailablePanelShow
{
};
struct Au_Vehicle_OnAssignedClicked
{
};
struct Au_Vehicle_OnUnassignedClicked
{
};
struct Au_Vehicle_OnUnavailableClicked
{
};
struct Au_UpgradeVehicle
{
    int vehicleLevel = 0;
};
