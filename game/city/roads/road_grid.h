#pragma once

#include "game/city/roads/road_tile.h"

// The streets of a city: all tiles below its object.
class RoadGrid : public Component
{
public:
    static void Describe(Class<RoadGrid>& c);

    using Path = std::vector<RoadTile*>;

    int CityWidth() const; // in tiles
    int CityLength() const;
    const Path& RoadTiles() const { return roadTiles; }
    const Path& EdgeRoadTiles() const { return edgeRoadTiles; }

    Path GetAdjacentRoadTiles(const RoadTile& tile) const; // to which cars can drive from this one
    RoadTile& GetNearestRoadTile(glm::vec3 place) const;

    // The shortest way, with both ends; empty when there is none. Cars don't turn round, so one that is on its way
    // avoids the tile from which it comes.
    Path FindPath(RoadTile& from, RoadTile& to, const RoadTile* avoided = nullptr) const;
    // What a car drives on it: in by the far side of the first tile, out by that of the last.
    Polyline GetDrive(const Path& path) const;

protected:
    void OnCreate() override;

private:
    Path roadTiles;
    Path edgeRoadTiles;
};
