/*
 * Places tiles on a grid of 70 by 70 cells and tells cars how to cross them. Sides are reckoned on
 * x and z alone. Lanes are kept around a tile's middle and handed out as points in the world.
 */
#include "game/city/roads/road_tile.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "game/framework/helpers/collections.h"

#include <cmath>

RoadDirections Opposite(RoadDirections side)
{
    switch (side)
    {
    case RoadDirections::Left:
        return RoadDirections::Right;
    case RoadDirections::Right:
        return RoadDirections::Left;
    case RoadDirections::Up:
        return RoadDirections::Down;
    case RoadDirections::Down:
        return RoadDirections::Up;
    default:
        return side;
    }
}

RoadDirections SideTowards(glm::vec3 from, glm::vec3 to)
{
    const glm::vec3 way = to - from;
    // Equal distances count as z: (70, 0, 70) is Up. The same place gives None.
    if (std::abs(way.x) > std::abs(way.z))
        return way.x < 0 ? RoadDirections::Left : RoadDirections::Right;
    return way.z > 0 ? RoadDirections::Up : way.z < 0 ? RoadDirections::Down : RoadDirections::None;
}

DESCRIBE(RoadTileLanes)
{
    FIELDS(from, to, points, corner);
}

DESCRIBE(RoadTile)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(isEdge, lanes, paperPFX);
}

int RoadTile::Cell(float place)
{
    // Rounded, not cut off: -69 is cell -1, where a plain cast would give 0.
    return int(std::nearbyint(place / size));
}

void RoadTile::OnCreate()
{
    // Moves a tile that stands a little off to the middle of its cell; its height stays.
    const glm::vec3 inGrid(float(TileX()) * size, GetObject().Local().position.y, float(TileY()) * size);
    if (inGrid != GetObject().Local().position)
        GetObject().SetLocalPosition(inGrid);
}

std::vector<glm::vec3> RoadTile::GetLane(RoadDirections from, RoadDirections to) const
{
    const auto* lane = UvUtils::Find(lanes, [&](const auto& l) { return l.from == from && l.to == to; });
    if (!lane)
        return {};
    // Rounded before it is moved to the world, so corner is measured in the tile's own units.
    std::vector<glm::vec3> path = Polyline::Rounded(lane->points, lane->corner).Points();
    for (glm::vec3& point : path)
        point = glm::vec3(GetObject().WorldMatrix() * glm::vec4(point, 1));
    return path;
}

bool RoadTile::HasLaneConnection(RoadDirections side) const
{
    return UvUtils::Exists(lanes, [&](const auto& lane) { return lane.from == side; });
}

void RoadTile::SetPaperPFXActive(bool active)
{
    if (paperPFX)
        paperPFX->SetActive(active);
}
