#pragma once

#include "engine/draw/view.h"

struct StreamVertex
{
    glm::vec3 position;
    glm::i8vec4 normal;
    glm::u8vec4 color;
    glm::u8vec4 surface; // glow, takes shadows
};

// The meshes of one view as one list of triangles in the world, ready to be sent: few large meshes, many small ones and
// moving figures all cost one draw call.
class MeshStream
{
public:
    struct Range
    {
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };
    struct SeeThrough // farthest first
    {
        Range range;
        bool isBody;
    };

    void Build(const WorldView& view);

    std::vector<StreamVertex> vertices;
    std::vector<std::uint32_t> indices;
    Range solid;
    Range casters;
    std::vector<SeeThrough> seeThrough;

    glm::mat4 worldToShadow{1};       // to 0..1 in all directions
    std::array<glm::vec3, 8> corners; // of the part of the world that is seen

private:
    struct Item
    {
        const MeshDraw* draw;
        Bounds3 bounds;
        float farthest;
        float middle;
        bool isSeen;
        bool isSeeThrough;
        bool casts;
    };

    void Collect(const WorldView& view);
    void FitShadow(const Daylight& daylight);
    void Append(const MeshDraw& draw);
    std::uint32_t End() const { return std::uint32_t(indices.size()); }

    std::vector<Item> items;
};
