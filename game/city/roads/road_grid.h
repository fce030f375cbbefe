#pragma once

#include "game/city/roads/road_tile.h"

// The streets of a city: all tiles below its object.
class RoadGrid : public Component
{
public:
    static void Describe(Class<RoadGrid>& c);

    using Path = std::vector<RoadTile*>;

    int maxTrafficCars = 3; // that drive about at a time

    static RoadGrid* Current() { return current.Get(); } // of the loaded city

    int CityWidth() const; // in tiles
    int CityLength() const;
    const Path& RoadTiles() const { return roadTiles; }
    const Path& EdgeRoadTiles() const { return edgeRoadTiles; }
    RoadTile& GetNearestRoadTile(glm::vec3 place) const;

    // The shortest way, with both ends; empty when there is none. Cars don't turn round: one that is on its way says
    // from which tile it comes, and one that goes on to another tile afterwards doesn't come from there.
    static Path FindPath(RoadTile& from, RoadTile& to, const RoadTile* comesFrom = nullptr,
                         const RoadTile* goesOnTo = nullptr);
    // A way that passes a door, which looks to its street. Cars have it at their right.
    Path FindPathPast(RoadTile& from, RoadTile& to, const SceneObject& door) const;

    // What a car drives on its way from one edge tile to another, and where nobody sees it before and after.
    static Polyline GetDrive(const Path& path);

protected:
    void OnCreate() override;

private:
    void FindAdjacentRoadTiles(RoadTile& tile) const;

    Path roadTiles;
    Path edgeRoadTiles;
    static inline Ref<RoadGrid> current;
};
