/*
 * Links the tiles of a city into a graph and finds ways for cars through it. OnCreate sorts the
 * tiles into inner and edge ones and joins neighbours. After that FindPath searches the links,
 * FindPathPast joins two such searches at a door, and GetDrive turns the tiles of a path into the
 * points that a car follows. An empty path means that there is no way, and gives an empty drive.
 */
#include "game/city/roads/road_grid.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"

#include <algorithm>
#include <limits>

DESCRIBE(RoadGrid)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(maxTrafficCars);
}

void RoadGrid::OnCreate()
{
    current = this;
    for (RoadTile* tile : GetObject().FindAll<RoadTile>())
        (tile->IsEdge() ? edgeRoadTiles : roadTiles).push_back(tile);
    // Only now, when both lists are full: a tile looks for neighbours in both. Links are appended,
    // so this may run just once for each tile.
    for (const Path* tiles : {&roadTiles, &edgeRoadTiles})
        for (RoadTile* tile : *tiles)
            FindAdjacentRoadTiles(*tile);
}

void RoadGrid::FindAdjacentRoadTiles(RoadTile& tile) const
{
    // A little more than the 70 of a tile: the next one in a row is in reach, a diagonal one, 99
    // away, is not.
    static constexpr float farthest = 75;
    const glm::vec3 own = tile.GetObject().Position();
    for (const Path* tiles : {&roadTiles, &edgeRoadTiles})
        for (RoadTile* other : *tiles)
        {
            const glm::vec3 place = other->GetObject().Position();
            const RoadDirections side = SideTowards(own, place);
            // Both must have a lane in from the other, so links come in pairs.
            if (other != &tile && glm::distance(own, place) <= farthest && tile.HasLaneConnection(side) &&
                other->HasLaneConnection(Opposite(side)))
                tile.adjacentRoadTiles.push_back(other);
        }
}

int RoadGrid::CityWidth() const
{
    return int(std::ranges::count(roadTiles, 0, &RoadTile::TileY));
}

int RoadGrid::CityLength() const
{
    return int(std::ranges::count(roadTiles, 0, &RoadTile::TileX));
}

RoadTile& RoadGrid::GetNearestRoadTile(glm::vec3 place) const
{
    if (roadTiles.empty())
        throw GameException("The city has no streets");
    return **std::ranges::min_element(
        roadTiles, {}, [&](const RoadTile* tile) { return glm::distance(tile->GetObject().Position(), place); });
}

RoadGrid::Path RoadGrid::FindPath(RoadTile& from, RoadTile& to, const RoadTile* comesFrom, const RoadTile* goesOnTo)
{
    // A tile may be passed twice, by other streets each time: around a block, for a door at the other side.
    struct Step
    {
        RoadTile* tile;
        const RoadTile* comesFrom;
        size_t previous;
    };
    std::vector<Step> steps{{&from, comesFrom, 0}};
    // Breadth first: steps is queue and record at once, so the first match is a shortest way. A
    // pair of tile and predecessor is entered just once, which brings the search to an end.
    for (size_t i = 0; i < steps.size(); ++i)
    {
        // A copy, since push_back below may move the steps.
        const Step step = steps[i];
        if (step.tile == &to && (!goesOnTo || step.comesFrom != goesOnTo))
        {
            Path path{step.tile};
            for (size_t k = i; k > 0; path.push_back(steps[k].tile))
                k = steps[k].previous;
            std::ranges::reverse(path);
            return path;
        }
        // Edge tiles lead out of the city, so they are only entered as the goal.
        for (RoadTile* next : step.tile->adjacentRoadTiles)
            if (next != step.comesFrom && (!next->IsEdge() || next == &to) &&
                !UvUtils::Exists(steps, [&](const Step& s) { return s.tile == next && s.comesFrom == step.tile; }))
                steps.push_back({next, step.tile, i});
    }
    return {};
}

RoadGrid::Path RoadGrid::FindPathPast(RoadTile& from, RoadTile& to, const SceneObject& door) const
{
    const glm::vec3 out = door.Forward();
    // Half a tile along the street, in driving direction: a door that looks to +z gives (35, 0,
    // 0), so cars pass it towards +x.
    const glm::vec3 along = glm::vec3(out.z, 0, -out.x) * (RoadTile::size / 2);
    RoadTile& before = GetNearestRoadTile(door.Position() - along);
    RoadTile& after = GetNearestRoadTile(door.Position() + along);
    Path path = FindPath(from, before, nullptr, &after);
    const Path onwards = FindPath(after, to, &before);
    if (path.empty() || onwards.empty())
        return {};
    path.insert(path.end(), onwards.begin(), onwards.end());
    return path;
}

Polyline RoadGrid::GetDrive(const Path& path)
{
    std::vector<glm::vec3> drive;
    for (size_t i = 0; i < path.size() && path.size() > 1; ++i)
    {
        auto side = [&](size_t other)
        { return SideTowards(path[i]->GetObject().Position(), path[other]->GetObject().Position()); };
        // The first and last tiles have one neighbour in the path, so cars cross them straight.
        // With tiles at x = 0, 70 and 140, each is driven from Left to Right.
        const RoadDirections from = i > 0 ? side(i - 1) : Opposite(side(1));
        const RoadDirections to = i + 1 < path.size() ? side(i + 1) : Opposite(from);
        const std::vector<glm::vec3> lane = path[i]->GetLane(from, to);
        if (lane.empty())
            Log::Error(Format("{0} has no lane from {1} to {2}", path[i]->GetObject().Path(), from, to));
        drive.insert(drive.end(), lane.begin(), lane.end());
    }
    if (drive.size() < 2)
        return {};
    // They come from further away than the player sees.
    static constexpr float approach = 100;
    const glm::vec3 start = drive[0] + glm::normalize(drive[0] - drive[1]) * approach;
    const glm::vec3 end = drive.back() + glm::normalize(drive.back() - drive[drive.size() - 2]) * approach;
    drive.insert(drive.begin(), start);
    drive.push_back(end);
    return Polyline(std::move(drive));
}
