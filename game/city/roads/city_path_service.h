#pragma once

#include "game/framework/helpers/scene_object_recycler.h"
#include "game/framework/services/service_kinds.h"

#include <map>

// Draws lines through the city: one for each business, rival business and police patrol. They go with the scene.
class CityPathService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<CityPathService>& c);

    using Points = std::vector<glm::vec3>; // in the world
    void ShowBuildingPath(int buildingGUID, const Points& pathPoints, bool rivalOwned);
    void RemoveBuildingPath(int buildingGUID); // the player's own, or else the rival's
    void ShowPolicePath(int policeGUID, const Points& pathPoints);
    void RemovePolicePath(int policeGUID);
    void CleanAllPaths();

    void InitEssentials() override;
    void InitFinal() override {}

private:
    struct Paths
    {
        void Show(int id, const Points& points); // in place of the one that it has
        bool Remove(int id);                     // false when it has none

        SceneObjectRecycler pool;
        std::map<int, Ref<SceneObject>> lines;
    };

    Ref<SceneObject> buildingPathLine;
    Ref<SceneObject> rivalBuildingPathLine;
    Ref<SceneObject> policePathLine;

    Paths buildingPaths;
    Paths rivalBuildingPaths;
    Paths policePaths;
};
