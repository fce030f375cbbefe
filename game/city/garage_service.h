#pragma once

#include "engine/scene/component.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/city_data.h"
#include "game/records/loc_id.h"

// How a car looks in the garage.
struct CarModel
{
    static void Describe(Class<CarModel>& c);

    LocID nameLocId;
    std::string iconAddress;
};

class CarSettings : public Object
{
public:
    static void Describe(Class<CarSettings>& c);

    int maxCarLevel = 50;
    double upgradeCostBase = 200;      // at least
    double upgradeMinutesPerLevel = 1; // of income, for each level that the car has
    float incomeBoostPctBase = 0.05f;  // at level 1: 0.05 is 5%
    float incomeBoostPctIncrease = 0.05f;
    std::vector<CarModel> carModels; // one for each ten levels
};

// The player's cars. Each may serve a business, which then brings in more.
class GarageService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<GarageService>& c);

    int MaxCarLevel() const { return settings->maxCarLevel; }
    const CarModel& FindModel(int level) const; // beyond the last one it stays
    double GetCarUpgradeCost(const CarData& car) const;
    float GetIncomeBoostPct(int level) const; // of a car: 0.05 is 5%

    bool Upgrade(CarData& car); // false when the player can't pay

    static std::shared_ptr<CarData> GetCarOf(int buildingGUID); // null when none serves it

    void InitEssentials() override {}
    void InitFinal() override {}

private:
    Ref<CarSettings> settings;
};
