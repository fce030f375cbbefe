/*
 * Works out from CarSettings what a car costs to upgrade, what it adds to income and how it looks
 * at its level, and raises the level against payment in soft currency.
 */
#include "game/city/garage_service.h"

#include "engine/core/value_types.h"
#include "game/city/city_events.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/texts/loc_struct.h"

#include <algorithm>

DESCRIBE(CarModel)
{
    FIELDS(nameLocId, iconAddress);
}

DESCRIBE(CarSettings)
{
    c.Namespace("Dunmarrow.City");
    FIELDS(maxCarLevel, upgradeCostBase, upgradeMinutesPerLevel, incomeBoostPctBase, incomeBoostPctIncrease, carModels);
}

DESCRIBE(GarageService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Dunmarrow.City");
    FIELDS(settings);
}

const CarModel& GarageService::FindModel(int level) const
{
    // Levels 1 to 9 take the first model and 10 to 19 the second; with five models, level 50 would
    // give index 5 and is held at 4.
    return settings->carModels.at(std::min(size_t(level / 10), settings->carModels.size() - 1));
}

// Whoever begins late pays no more than others.
double GarageService::GetCarUpgradeCost(const CarData& car) const
{
    // At 1 minute per level, a car of level 3 costs 1500 with an income of 500 a minute, but the
    // base of 200 with an income of 20.
    return std::max(settings->upgradeCostBase,
                    CityIncome::CurrencyPerMinute_NonZero * car.Level * settings->upgradeMinutesPerLevel);
}

float GarageService::GetIncomeBoostPct(int level) const
{
    return settings->incomeBoostPctBase + settings->incomeBoostPctIncrease * float(level - 1);
}

bool GarageService::Upgrade(CarData& car)
{
    // The level is tested before Spend, so a car at the top isn't charged.
    if (car.Level >= MaxCarLevel() ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Soft, GetCarUpgradeCost(car), "car_upgrade"))
        return false;
    ++car.Level;
    EventManager::FireGuarded(Au_UpgradeVehicle{car.Level}, this);
    SaveGameService::SaveGame();
    return true;
}

std::shared_ptr<CarData> GarageService::GetCarOf(int buildingGUID)
{
    for (const std::shared_ptr<CarData>& car : SaveGameService::SaveData().collectedCars)
        if (car->AssignedBuildingGUID == buildingGUID)
            return car;
    return nullptr;
}
