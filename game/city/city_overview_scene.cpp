#include "game/city/city_overview_scene.h"

#include "engine/core/value_types.h"
#include "engine/scene/animation_controller.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/ui/texts/loc_manager.h"

DESCRIBE(BusinessLook)
{
    c.Field("wall", &BusinessLook::wall);
    c.Field("awning", &BusinessLook::awning);
    c.Field("sign", &BusinessLook::sign);
    c.Field("floors", &BusinessLook::floors);
}

DESCRIBE(CityOverviewScene)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    c.Field("places", &CityOverviewScene::places);
    c.Field("looks", &CityOverviewScene::looks);
    c.Field("widgets", &CityOverviewScene::widgets);
    c.Field("cityWidth", &CityOverviewScene::cityWidth);
    c.Field("cityLength", &CityOverviewScene::cityLength);
    c.Field("introCameraAnimatorController", &CityOverviewScene::introCameraAnimatorController);
}

void CityOverviewScene::Init(const CitySettings& city, bool isNew)
{
    for (const BuildingMetadata& row : city.Buildings)
    {
        if (row.PayoutInterval <= 0 || buildings.size() >= places.size())
            continue;
        const BusinessLook look = UvUtils::GetOrDefault(looks, row.Type);
        SceneObject& house = Instantiate("city/business",
                                         {{"position", ToJson(places[buildings.size()])},
                                          {"wall", look.wall},
                                          {"awning", look.awning},
                                          {"sign", look.sign},
                                          {"floors", look.floors},
                                          {"blankFloors", look.floors + 1}},
                                         &GetObject());
        const float height = 6 + 2.5f * float(look.floors);
        house.FindChild("Roof")->SetLocalPosition({0, height, 0});
        auto& box = house.Need<BoxCollider>();
        box.center.y = height / 2;
        box.size.y = height;
        auto& building = house.Need<CityBuilding_Block>();
        building.Init(row);
        buildings.push_back(&building);
        Instantiate("city/income_widget", widgets.Get()).Need<UICityOverviewIncomeGenerator>().Init(building);
    }
    for (size_t i = buildings.size(); i < places.size(); ++i)
        Instantiate("buildings/blank", {{"position", ToJson(places[i])}, {"floors", 1 + int(i) % 3}}, &GetObject());
    EventManager::Fire(Au_StopCarLoops{}, this);
    InitCamera(city, isNew);
}

void CityOverviewScene::InitCamera(const CitySettings& city, bool isNew)
{
    cityCamera = World::Current().Find<CameraController>();
    if (!cityCamera)
        throw GameException("The city has no CameraController");
    widgets->Need<Canvas>().camera = cityCamera->WorldSpaceUICamera();
    cityCamera->InitialiseCamera_City(*this);
    CityBuilding_Block* next = isNew ? buildings.front().Get() : GetNextBuilding();
    cityCamera->LookAtObject((next ? next : buildings.back().Get())->GetObject());
    if (!isNew)
        return;
    TellProgress(city, "STARTED");
    // Into the first city nobody flies: he has come to buy.
    const bool isFirst = CityOverviewService::CityIndex() == 0;
    cityCamera->CameraTransition_CityEnter(isFirst ? nullptr : introCameraAnimatorController);
    EventManager::Fire(Au_CityStart{}, this);
}

void CityOverviewScene::TellProgress(const CitySettings& city, const std::string& status) const
{
    const std::string name = LocManager::GetTextViaLocHashID(city.NameLocID, LocLanguages::English);
    EventManager::Fire(LevelProgressionEvent{GetObject().name, name, CityOverviewService::CityIndex(), status}, this);
}

void CityOverviewScene::UpdateScene(double seconds)
{
    CheckForSelection();
    static constexpr double longestFrame = 10;
    for (const Ref<CityBuilding_Block>& building : buildings)
        if (seconds > longestFrame)
            building->RunOfflineCalculations(seconds);
        else
            building->PassTime(seconds);
}

// Finding

CityBuilding_Block* CityOverviewScene::GetBuildingByGUID(int buildingGUID) const
{
    auto* found = UvUtils::Find(buildings, [&](const auto& b) { return b->InstanceGUID() == buildingGUID; });
    return found ? found->Get() : nullptr;
}

CityBuilding_Block* CityOverviewScene::GetNextBuilding() const
{
    auto* found = UvUtils::Find(buildings, [](const auto& b) { return !b->IsOwned(); });
    return found ? found->Get() : nullptr;
}

bool CityOverviewScene::IsRivalBlockRemaining() const
{
    return UvUtils::Exists(buildings, [](const auto& b) { return b->IsRivalOwned(); });
}
