#pragma once

#include "engine/core/enum_names.h"
#include "game/records/capo.h"
#include "game/records/game_constants.h"
#include "game/records/loc_id.h"

// A row of a city's table: one business, with all that balances it. A cell that can't be read is 0 here.
struct BuildingMetadata
{
    int Guid = 0;  // the building's identity in saves: made of its name and its city's
    int Index = 0; // in the table
    LocID NameLocId;
    std::string ArtAddress;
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

// What completing a city gives.
struct CityRewardCard
{
    std::string capoId; // cards of him,
    int count = 0;
    CurrencyTypes currency = CurrencyTypes::Invalid; // or money
    double amount = 0;
};

// A row of "City_List" and the businesses of its own table.
struct CitySettings
{
    std::string Id;
    LocID NameLocID;
    ScreenType LoadingScreenTheme = ScreenType::Default;
    std::string TemplateAddress;
    std::string CameraSettingsAddress;
    std::string NarrativeAddress;
    double StartingCash = 0;
    float CashMultiplier = 1; // what its first business earns against the last one of the city before
    ::TimeOfDay TimeOfDay = ::TimeOfDay::None;
    std::string RainPFXAddress;
    std::string BossId;
    std::vector<BuildingMetadata> Buildings;
    std::vector<CityRewardCard> CityReward;

    std::string TimeOfDayAddress() const; // "City_Night_World"
    bool HasBossData() const;             // the first city has none
    bool HasRain() const;
};

namespace CityTables
{
// All cities in their order. A downloaded list with a bad row is not taken: players would wake up in another city.
std::vector<CitySettings> Load();
} // namespace CityTables
