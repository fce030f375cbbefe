/*
 * Lends out line objects for the paths of businesses, rival businesses and police, one per id in
 * each set. Each set pairs a pool with a map from id to the line now shown; Show and Remove keep
 * the two in step. InitEssentials makes the pools, so it has to run before anything is shown, and
 * it has every path cleared when the scene changes.
 */
#include "game/city/roads/city_path_service.h"

#include "engine/core/value_types.h"
#include "engine/draw/line.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"

DESCRIBE(CityPathService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Dunmarrow.City");
    FIELDS(buildingPathLine, rivalBuildingPathLine, policePathLine);
}

void CityPathService::InitEssentials()
{
    buildingPaths.pool = SceneObjectRecycler(buildingPathLine, GetObject());
    rivalBuildingPaths.pool = SceneObjectRecycler(rivalBuildingPathLine, GetObject());
    policePaths.pool = SceneObjectRecycler(policePathLine, GetObject());
    EventManager::Listen<ChangeSceneEvent>({this, &CityPathService::CleanAllPaths});
}

void CityPathService::Paths::Show(int id, const Points& points)
{
    // emplace keeps an entry that is already there, so the old line has to go first. Empty points
    // thus just remove it.
    Remove(id);
    if (points.empty())
        return;
    Ref<SceneObject> line = pool.GetNew();
    line->Need<Line>().points = points;
    lines.emplace(id, std::move(line));
}

bool CityPathService::Paths::Remove(int id)
{
    auto found = lines.find(id);
    if (found == lines.end())
        return false;
    // Released before the erase, which drops the entry that found points to.
    pool.Release(*found->second);
    lines.erase(found);
    return true;
}

void CityPathService::ShowBuildingPath(int buildingGUID, const Points& pathPoints, bool rivalOwned)
{
    (rivalOwned ? rivalBuildingPaths : buildingPaths).Show(buildingGUID, pathPoints);
}

void CityPathService::RemoveBuildingPath(int buildingGUID)
{
    if (!buildingPaths.Remove(buildingGUID))
        rivalBuildingPaths.Remove(buildingGUID);
}

void CityPathService::ShowPolicePath(int policeGUID, const Points& pathPoints)
{
    policePaths.Show(policeGUID, pathPoints);
}

void CityPathService::RemovePolicePath(int policeGUID)
{
    policePaths.Remove(policeGUID);
}

void CityPathService::CleanAllPaths()
{
    for (Paths* paths : {&buildingPaths, &rivalBuildingPaths, &policePaths})
    {
        paths->pool.ReleaseAll();
        paths->lines.clear();
    }
}
