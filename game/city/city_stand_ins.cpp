/*
 * Gives the player what follows the gain of a business, in one pass: a car for a garage, then
 * levels, then a case. It keeps nothing itself; the results go into the save, the capos and the
 * inventory.
 */
#include "game/city/city_stand_ins.h"

#include "engine/core/random.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"

#include <algorithm>

void CityStandIns::OnBusinessGained(const BuildingMetadata& building)
{
    if (building.Type == BuildingType::Garage)
        SaveGameService::SaveData().collectedCars.push_back(std::make_shared<CarData>());
    std::vector<std::shared_ptr<Capo>> atWork = CapoService::HiredCapos();
    // Shortens only this local list. Its pointers are shared, so the levels added below reach the
    // capos themselves.
    std::erase_if(atWork, [](const auto& capo) { return capo->Job != Capo::JobType::Patrol; });
    // Two levels in the first city, six in the third. The weakest is sought anew each time: 1, 1
    // and 5 become 2, 2 and 5. An empty list has no minimum to raise.
    for (int i = 0; i < 2 * (CityOverviewService::CityIndex() + 1) && !atWork.empty(); ++i)
        ++(*std::ranges::min_element(atWork, {}, &Capo::Level))->Level;

    // The second house needs somebody for it.
    const bool isFirst = SaveGameService::SaveData().briefcasesTotal.empty();
    BundleRevealData poppy;
    poppy.capoCards = {CapoCardReward{{{20}, false}, "CapoData_003"}};
    constexpr EBriefcaseType silver = EBriefcaseType::Silver;
    Service::Get<InventoryService>().AddBriefcase({isFirst ? RewardService::GetFixedReward_BriefCase(poppy, silver)
                                                           : RewardService::GetShootoutReward_BriefCase(silver)});
}
