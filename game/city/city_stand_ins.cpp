#include "game/city/city_stand_ins.h"

#include "engine/core/random.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"

#include <algorithm>

void CityStandIns::OnBusinessGained(const BuildingMetadata& building)
{
    if (building.Type == BuildingType::Garage)
        SaveGameService::SaveData().collectedCars.push_back(std::make_shared<CarData>());
    std::vector<std::shared_ptr<Capo>> atWork = CapoService::HiredCapos();
    std::erase_if(atWork, [](const auto& capo) { return capo->Job != Capo::JobType::Patrol; });
    for (int i = 0; i < 2 * (CityOverviewService::CityIndex() + 1) && !atWork.empty(); ++i)
        ++(*std::ranges::min_element(atWork, {}, &Capo::Level))->Level;
    auto& capos = Service::Get<CapoService>();
    const int owned = CapoService::NumHiredCapos();
    capos.HireCapo(capos.MakeCapo(owned < 6 ? Rarity::Common : owned < 13 ? Rarity::Rare : Rarity::Epic));
}

void CityStandIns::OnCityCompleted(const CitySettings& city)
{
    for (const CityRewardCard& card : city.CityReward)
        if (!card.capoId.empty())
            Service::Get<InventoryService>().AddCards<CharacterData>(card.capoId, card.count);
}
