#pragma once

#include "engine/core/enum_names.h"
#include "game/records/capo.h"
#include "game/records/loc_id.h"

ENUM(BuildingType, Cafe, Casino, Garage, Gas_Station, Gentlemans_Club, Inn, Motel, Nightclub, Pasta, Pharmacy, Theatre,
     Vinyl_Store);

ENUM(BuildingCategory, Entertainment, Hospitality, Lodgings, Nightlife, Retail, Utility);

// A row of a city's table: one business, with all that balances it. A cell that can't be read is 0 here.
struct BuildingMetadata
{
    int Guid = 0;  // the building's identity in saves: made of its name and its city's
    int Index = 0; // in the table
    LocID NameLocId;
    std::string ArtAddress; // its house, for whoever reads the table: the city's template has it already
    std::string BuildingTypeIconAddress;
    std::string BuildingCategoryIconAddress;
    Capo::Stats TargetStats = Capo::Stats::None; // the class of capos that it takes
    BuildingType Type = BuildingType::Cafe;
    BuildingCategory Category = BuildingCategory::Entertainment;
    int AutomationLevelRequirement = 0; // levels of capos that let it run by itself
    float PayoutInterval = 0;           // seconds
    double PayoutBase = 0;              // of one interval, at level 1
    int LevelMilestone = 0;             // the payout doubles every so many levels; 0: never
    float LevelMilestoneMultiplier = 0;
    double PurchaseCost = 0;
    double UpgradeCostBase = 0;
    float UpgradeCostCoefficient = 0;
    float UpgradeCostOffset = 0;
    float UpgradeCostMultiplier = 0;
    float UpgradeCostDropOff = 0;
    std::string ShootoutCsvId; // the fight that takes it from its rival; "N/A" where there is none
    int TotalAssignableShootoutCapos = 0;
    double ShootoutRoseReward = 0;

    bool HasShootout() const { return !ShootoutCsvId.empty() && ShootoutCsvId != "N/A"; }
};
