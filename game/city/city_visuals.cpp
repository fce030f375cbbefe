#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/draw/lights.h"
#include "engine/draw/model.h"
#include "engine/scene/templates.h"
#include "game/city/city_overview_scene.h"
#include "game/city/roads/road_grid.h"
#include "game/framework/helpers/random_picks.h"
#include "game/ui/motion/shader_data.h"

#include <algorithm>
#include <cmath>

// The town that goes on around a city, for nobody to buy. Its windows are lit at night.
class GroupedBackgroundBuildings : public Component
{
public:
    static void Describe(Class<GroupedBackgroundBuildings>& c);

    void SetTimeOfDay(TimeOfDay time)
    {
        const bool isLit = time == TimeOfDay::Dusk || time == TimeOfDay::Night;
        for (Model* house : GetObject().FindAll<Model>())
            ShaderData{.TargetMesh = house, .Property = "_GP1EmissiveStrength01", .FloatValue = isLit ? 1.0f : 0.0f}
                .RefreshShader();
    }
};

DESCRIBE(GroupedBackgroundBuildings)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
}

// A sky that is missing darkens nothing but itself.
static const SceneObject* Dress(SceneObject& city, const std::string& address)
{
    if (Templates::Exists(address))
        return &Instantiate(address, &city);
    Log::Warning(Format("[CityOverviewScene] {0} goes without {1}", city.name, address));
    return nullptr;
}

void CityOverviewScene::InitCityVisuals(const CitySettings& city)
{
    Dress(GetObject(), "city/" + city.TimeOfDayAddress());
    const SceneObject* weather = city.HasWeather() ? Dress(GetObject(), city.RainPFXAddress) : nullptr;
    const bool isWet = weather && weather->FindInChildren<WetGround>();
    InitRoadVignette();
    // As in the picture that is seen while the city loads
    if (auto* town = GetObject().FindInChildren<GroupedBackgroundBuildings>())
        town->SetTimeOfDay(city.LoadingScreenTheme == ScreenType::CityVegas ? TimeOfDay::Dusk : TimeOfDay::Midday);
    if (const auto* roads = GetObject().FindInChildren<RoadGrid>())
        ScatterPaper(*roads, isWet ? 0 : paperIntensity);
}

// The larger a city is, the farther one sees until the mist takes the roads.
void CityOverviewScene::InitRoadVignette()
{
    for (Atmosphere* light : GetObject().FindAll<Atmosphere>())
        light->fogEnd = light->fogStart + float(std::max(cityWidth, cityLength) - 1) * RoadTile::size;
}

// The wind drives litter over some of the crossings, each time over others; wet paper stays where it is.
void CityOverviewScene::ScatterPaper(const RoadGrid& roads, float share)
{
    RoadGrid::Path windy;
    for (RoadTile* tile : roads.RoadTiles())
        if (tile->HasPaperPFX())
            windy.push_back(tile);
    UvUtils::Shuffle(windy);
    const auto count = size_t(std::nearbyint(share * float(windy.size())));
    for (size_t i = 0; i < windy.size(); ++i)
        windy[i]->SetPaperPFXActive(i < count);
    for (RoadTile* tile : roads.EdgeRoadTiles())
        tile->SetPaperPFXActive(false);
}
