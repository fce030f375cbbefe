#pragma once

#include "engine/scene/polyline.h"
#include "engine/scene/scene_object.h"
#include "game/city/travel/ui_city_saga_map_node.h"

class Line;

// A map: a sheet on the don's desk with the cities that lie on it. A dashed road leads past all of them, from the map
// before and to the next one. As far as he has come it is red, and his car stands where the red ends.
class UI_CitySagaMapCityHandler : public Component
{
public:
    static void Describe(Class<UI_CitySagaMapCityHandler>& c);

    void AddCity(UI_CitySagaMapNode& node);
    void LayRoad(bool comesFromOtherMap, bool leadsToOtherMap); // past the cities that were added

    int StartDistrictIndex() const { return nodes.front()->LevelIndex(); }
    int FinalDistrictIndex() const { return nodes.back()->LevelIndex(); }
    UI_CitySagaMapNode* GetMapNode(int districtIndex) const; // null for a city of another map

    void SetVisible(bool visible);
    void Refresh(int activeDistrict); // by the city that the player is in

    // The journey: he leaves the city behind, for the next one or for the next map, and arrives in one.
    Task<> LeaveFor(int nextDistrict);
    Task<> ArriveIn(int district);

private:
    float RoadTo(int district) const; // up to where he stops before it
    float Travelled() const { return travelled; }
    void ShowTravelled(float way);
    Task<> DriveTo(float way, float seconds);

    glm::vec3 entrance{0}; // where the road comes from another map,
    glm::vec3 exit{0};     // and where it leaves for the next one
    Ref<Model> waypointLine;
    Ref<Line> traversedLineRenderer;
    Ref<SceneObject> car;

    std::vector<Ref<UI_CitySagaMapNode>> nodes;
    Polyline road;
    float travelled = 0;
    bool isDriving = false;
};
