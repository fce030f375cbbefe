/*
 * Bakes triangles into a mesh for Detour. Recast fills a grid with the solid parts, finds the open
 * floor above them, trims it to where a walker fits and outlines it as polygons, which ToNavMesh
 * packs for Detour. Each stage reads what the one before it made, and a failure anywhere gives
 * null. NavigationMeshOf remembers the results, null included, so the same input is baked once.
 */
#include "engine/scene/navigation_mesh.h"

#include "engine/scene/bounds.h"

#include <DetourNavMeshBuilder.h>
#include <Recast.h>
#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <map>
#include <string_view>
#include <vector>

// Sizes of the grid and of a walker, in units.
static constexpr float cell = 0.1f;
static constexpr float cellHeight = 0.02f;
static constexpr float walkerRadius = 0.3f;
static constexpr float walkerHeight = 1.7f;
static constexpr float highestStep = 0.25f;
static constexpr float steepest = 0.7f;   // how much of its normal points up
static constexpr float smallestFloor = 4; // in square units: nobody gets onto the roof of a car

// Turns one of Recast's free functions into a deleter for unique_ptr, so that early returns in
// Bake release every stage.
template <auto release>
struct Release
{
    template <class T>
    void operator()(T* thing) const
    {
        release(thing);
    }
};

static std::shared_ptr<dtNavMesh> ToNavMesh(const rcPolyMesh& polygons)
{
    // A query filter skips polygons without any flag, so each gets one.
    std::vector<unsigned short> flags(size_t(polygons.npolys), 1);
    dtNavMeshCreateParams params{};
    params.verts = polygons.verts;
    params.vertCount = polygons.nverts;
    params.polys = polygons.polys;
    params.polyAreas = polygons.areas;
    params.polyFlags = flags.data();
    params.polyCount = polygons.npolys;
    params.nvp = polygons.nvp;
    params.walkableHeight = walkerHeight;
    params.walkableRadius = walkerRadius;
    params.walkableClimb = highestStep;
    std::copy_n(polygons.bmin, 3, params.bmin);
    std::copy_n(polygons.bmax, 3, params.bmax);
    params.cs = cell;
    params.ch = cellHeight;
    params.buildBvTree = true;

    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&params, &data, &size))
        return nullptr;
    std::shared_ptr<dtNavMesh> mesh(dtAllocNavMesh(), dtFreeNavMesh);
    // With DT_TILE_FREE_DATA the mesh frees the data itself, but only once init has succeeded.
    // Until then it belongs to this function.
    if (dtStatusFailed(mesh->init(data, size, DT_TILE_FREE_DATA)))
    {
        dtFree(data);
        return nullptr;
    }
    return mesh;
}

static std::shared_ptr<dtNavMesh> Bake(std::span<const glm::vec3> corners)
{
    Bounds bounds;
    for (const glm::vec3& corner : corners)
        bounds.Add(corner);
    std::vector<unsigned char> areas; // of each triangle
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
    {
        const glm::vec3 normal = glm::cross(corners[i + 1] - corners[i], corners[i + 2] - corners[i]);
        // The normal isn't of unit length, so the limit is scaled instead. That avoids a division
        // by zero for triangles without area, which come out as not walkable. A slope of 45
        // degrees points up by 0.707 and passes; one of 46, with 0.695, doesn't.
        areas.push_back(normal.y > steepest * glm::length(normal) ? RC_WALKABLE_AREA : RC_NULL_AREA);
    }
    int width, depth;
    rcCalcGridSize(&bounds.low.x, &bounds.high.x, cell, &width, &depth);

    rcContext context(false);
    std::unique_ptr<rcHeightfield, Release<rcFreeHeightField>> solid(rcAllocHeightfield());
    // Recast counts in cells. Height is rounded up and the step down, from 12.5 to 12, so rounding
    // never lets a walker through where he wouldn't fit.
    const int height = int(std::ceil(walkerHeight / cellHeight));
    const int step = int(highestStep / cellHeight);
    if (!rcCreateHeightfield(&context, *solid, width, depth, &bounds.low.x, &bounds.high.x, cell, cellHeight) ||
        !rcRasterizeTriangles(&context, &corners[0].x, areas.data(), int(areas.size()), *solid, step))
        return nullptr;
    // Takes out floor beside a drop higher than a step, then floor with too little room above it.
    rcFilterLedgeSpans(&context, height, step, *solid);
    rcFilterWalkableLowHeightSpans(&context, height, *solid);

    std::unique_ptr<rcCompactHeightfield, Release<rcFreeCompactHeightfield>> open(rcAllocCompactHeightfield());
    std::unique_ptr<rcContourSet, Release<rcFreeContourSet>> contours(rcAllocContourSet());
    std::unique_ptr<rcPolyMesh, Release<rcFreePolyMesh>> polygons(rcAllocPolyMesh());
    // The walker's radius is eroded before regions are formed: the mesh then holds places for his
    // centre, and the smallest floor, about 400 cells, is measured on what is left.
    const bool isBaked = rcBuildCompactHeightfield(&context, height, step, *solid, *open) &&
                         rcErodeWalkableArea(&context, int(std::ceil(walkerRadius / cell)), *open) &&
                         rcBuildDistanceField(&context, *open) &&
                         rcBuildRegions(&context, *open, 0, int(smallestFloor / (cell * cell)), 400) &&
                         rcBuildContours(&context, *open, 1.3f, 0, *contours) &&
                         rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *polygons);
    return isBaked ? ToNavMesh(*polygons) : nullptr;
}

std::shared_ptr<dtNavMesh> NavigationMeshOf(std::span<const glm::vec3> corners)
{
    // Bake takes the address of the first corner, so there must be one.
    if (corners.empty())
        return nullptr;
    static std::map<size_t, std::shared_ptr<dtNavMesh>> baked;
    const std::string_view bytes(reinterpret_cast<const char*>(corners.data()), corners.size_bytes());
    // The key is a hash of the raw corners, so the same triangles in another order are baked
    // again. Entries stay for as long as the program runs.
    auto [mesh, isNew] = baked.try_emplace(std::hash<std::string_view>()(bytes));
    if (isNew)
        mesh->second = Bake(corners);
    return mesh->second;
}
