#include "game/city/city_overview_scene.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/screen.h"
#include "game/city/city_events.h"
#include "game/city/fsm_city_overview.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"

#include <cmath>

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
    c.Field("camera", &CityOverviewScene::camera);
    c.Field("zoom", &CityOverviewScene::zoom);
    c.Field("glideSeconds", &CityOverviewScene::glideSeconds);
}

void CityOverviewScene::Init(const CitySettings& city)
{
    overview = camera->GetObject().Position();
    overviewSize = camera->size;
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
        house.FindChild("Roof")->SetLocalPosition({0, 6 + 2.5f * float(look.floors), 0});
        auto& building = house.Need<CityBuilding_Block>();
        building.Init(row);
        buildings.push_back(&building);
        Instantiate("city/income_widget", widgets.Get()).Need<UICityOverviewIncomeGenerator>().Init(building);
    }
    for (size_t i = buildings.size(); i < places.size(); ++i)
        Instantiate("buildings/blank", {{"position", ToJson(places[i])}, {"floors", 1 + int(i) % 3}}, &GetObject());
}

void CityOverviewScene::UpdateScene(double seconds)
{
    static constexpr double longestFrame = 10;
    for (const Ref<CityBuilding_Block>& building : buildings)
        if (seconds > longestFrame)
            building->RunOfflineCalculations(seconds);
        else
            building->PassTime(seconds);
    GlideCamera(Time::UnscaledDelta());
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

// Selection

bool CityOverviewScene::SelectBuilding(CityBuilding_Block& building)
{
    if (ClearSelection() || !building.IsInteractable())
        return false;
    selected = &building;
    building.OnSelected();
    return true;
}

bool CityOverviewScene::ClearSelection()
{
    if (!selected)
        return false;
    std::exchange(selected, nullptr)->OnUnselected();
    FSM_CityOverview::FSM().ChangeState("Overview");
    return true;
}

void CityOverviewScene::GlideCamera(float seconds)
{
    SceneObject& eye = camera->GetObject();
    glm::vec3 target = overview;
    float size = overviewSize;
    if (selected)
    {
        size *= zoom;
        const glm::vec3 forward = eye.Forward();
        const glm::vec3 right = eye.Rotation() * glm::vec3(1, 0, 0);
        const glm::vec3 middle = overview - forward * (overview.y / forward.y);
        const float width = 2 * size * Screen::Size().x / Screen::Size().y;
        target += selected->GetObject().Position() - middle + right * (width * 0.19f);
    }
    const float part = 1 - std::exp(-seconds / glideSeconds);
    eye.SetPosition(glm::mix(eye.Position(), target, part));
    camera->size = std::lerp(camera->size, size, part);
}
