#pragma once

#include "game/city/city_building.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"

#include <algorithm>

// Sends the strongest free people of the right class to a business: one, or as many as it takes to run by itself.
inline void SendCapos(CityBuilding_Purchasable& building)
{
    const BuildingMetadata& row = building.Metadata();
    std::vector<std::shared_ptr<Capo>> free;
    for (const std::shared_ptr<Capo>& capo : CapoService::HiredCapos())
        if (capo->Job == Capo::JobType::None && capo->UnitClass() == row.TargetStats)
            free.push_back(capo);
    std::ranges::stable_sort(free, std::greater(), [](const auto& capo) { return capo->Level; });

    std::vector<std::shared_ptr<Capo>> chosen = building.AssignedCapos();
    int levels = building.TotalCapoLevel();
    for (size_t i = 0; i < free.size() && chosen.size() < CityBuilding_Block::AssignableCapos; ++i)
    {
        if (i > 0 && levels >= row.AutomationLevelRequirement)
            break;
        chosen.push_back(free[i]);
        levels += free[i]->Level;
    }
    Service::Get<CityOverviewService>().AssignCapos(building, chosen);
}
