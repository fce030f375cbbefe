#pragma once

#include "engine/core/enum_names.h"
#include "game/framework/states/load_scene_state.h"
#include "game/records/building_metadata.h"
#include "game/records/bundle_reveal_data.h"

#include <glm/vec3.hpp>
#include <optional>

ENUM(TimeOfDay, None, Morning, Afternoon, Midday, Dusk, Night, Rain);

// Where a city lies on the maps.
struct PlaceOnMap
{
    std::string Map;             // which of them: "OldCoast"
    glm::vec3 Position{0};       // on its sheet, from the middle
    std::string TemplateAddress; // a few of its houses
};

// A row of "City_List" and the businesses of its own table.
struct CitySettings
{
    std::string Id;
    LocID NameLocID;
    ScreenType LoadingScreenTheme = ScreenType::Default;
    std::string TemplateAddress;
    std::string CameraSettingsAddress; // settings of its own; "N/A" where the usual ones hold
    std::string NarrativeAddress;
    double StartingCash = 0;
    float CashMultiplier = 1; // what its first business earns against the last one of the city before
    ::TimeOfDay TimeOfDay = ::TimeOfDay::None;
    std::string RainPFXAddress;
    std::string BossId;
    std::vector<BuildingMetadata> Buildings;
    BundleRevealData Reward;                // for completing it
    std::optional<::PlaceOnMap> PlaceOnMap; // of its own table

    std::string TimeOfDayAddress() const; // "City_Night_World"
    bool HasBossData() const;             // the first city has none
    bool HasWeather() const;              // something falls from its sky: RainPFXAddress
    bool HasCameraSettings() const;
};

namespace CityTables
{
// All cities in their order. A downloaded list with a bad row is not taken: players would wake up in another city.
std::vector<CitySettings> Load();
} // namespace CityTables
