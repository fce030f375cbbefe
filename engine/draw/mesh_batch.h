#pragma once

#include "engine/draw/view.h"

struct BatchVertex
{
    glm::vec3 position;
    glm::i8vec4 normal;
    glm::u8vec4 color;
    glm::u8vec4 surface; // glow, takes shadows
};

// The meshes of one view as one list of triangles in the world, ready to be sent: few large meshes, many small ones and
// moving figures all cost the same few draw calls.
class MeshBatch
{
public:
    // Solid triangles are sorted by the lights that can reach them: the others are never looked up.
    enum LitBy
    {
        Sun = 1,   // turned to the sun: may lie in a shadow
        Lamps = 2, // near a lamp
        AllLights = 3,
        Wet = 4 // ground that mirrors
    };
    struct Range
    {
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };
    struct Transparent // farthest first
    {
        Range range;
        bool isBody;
    };

    void Build(const WorldView& view);

    std::vector<BatchVertex> vertices;
    std::vector<std::uint32_t> indices;
    std::array<Range, 8> solid; // by LitBy
    Range casters;
    Range mirrored; // what glows above wet ground
    std::vector<Transparent> transparent;

    glm::mat4 worldToShadow{1};       // to 0..1 in all directions
    std::array<glm::vec3, 8> corners; // of the part of the world that is seen

private:
    struct Item
    {
        const MeshDraw* draw;
        Bounds bounds;
        float farthest;
        float middle;
        bool isSeen;
        bool isTransparent;
        bool isNearLamp;
        bool casts;
    };

    void Collect(const WorldView& view);
    void FitShadowMap(const WorldView& view);
    std::uint32_t AppendVertices(const MeshDraw& draw);
    void AppendSolid(const Item& item);
    void AppendTransparent();
    void MirrorLights(const WorldView& view);
    Range Append(const std::vector<std::uint32_t>& list);

    std::vector<Item> items;
    std::array<std::vector<std::uint32_t>, 8> solidLists;
    std::vector<std::uint32_t> casterList;
    std::vector<std::uint32_t> mirroredList;
    glm::vec3 toSun;
    float lamps;        // see Daylight
    float groundHeight; // of wet ground; below all that is seen where it is dry
};
