#pragma once

#include "engine/draw/camera.h"
#include "game/city/city_building.h"

// How the house of a trade looks.
struct BusinessLook
{
    static void Describe(Class<BusinessLook>& c);

    std::string wall = "brick";
    std::string awning = "teal";
    std::string sign;
    int floors = 1;
};

// The city that is loaded: its businesses stand at its places, in the order of the city's table.
class CityOverviewScene : public Component
{
public:
    static void Describe(Class<CityOverviewScene>& c);

    void Init(const CitySettings& city);
    void UpdateScene(double seconds);

    const std::vector<Ref<CityBuilding_Block>>& PurchasableBuildings() const { return buildings; }
    CityBuilding_Block* GetBuildingByGUID(int buildingGUID) const; // null when there is none
    CityBuilding_Block* GetNextBuilding() const;                   // the first that isn't the player's; null: all are
    bool IsRivalBlockRemaining() const;

    CityBuilding_Block* SelectedBuilding() const { return selected.Get(); }
    // False for one whose turn has not come. While one is selected, a tap on another only lets go of it.
    bool SelectBuilding(CityBuilding_Block& building);
    bool ClearSelection(); // false when there was none

private:
    void GlideCamera(float seconds);

    std::vector<glm::vec3> places;
    OrderedMap<BuildingType, BusinessLook> looks;
    Ref<SceneObject> widgets; // their canvas
    Ref<Camera> camera;
    float zoom = 0.7f; // while a business is selected: it stands at the left, beside its panel
    float glideSeconds = 0.16f;

    std::vector<Ref<CityBuilding_Block>> buildings;
    Ref<CityBuilding_Block> selected;
    glm::vec3 overview{0}; // where the camera stands when nothing is selected
    float overviewSize = 0;
};
