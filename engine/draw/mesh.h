#pragma once

#include <cstdint>
#include <glm/gtc/type_precision.hpp>
#include <glm/mat4x4.hpp>
#include <vector>

struct MeshVertex
{
    glm::vec3 position{0};
    glm::vec3 normal{0, 1, 0};
    glm::u8vec3 color{255};
    float glow = 0;         // 0 is lit like paper, 1 shines by itself
    std::uint8_t paint = 0; // 0 keeps its colour; others are multiplied with that paint of the material
};

// Triangles in memory. The renderer copies them as it draws: a mesh may change or go at any time.
struct Mesh
{
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices; // three a triangle; (b - a) × (c - a) points along the normal
    glm::vec3 low{0};
    glm::vec3 high{0};

    bool IsEmpty() const { return indices.empty(); }
    void Add(const Mesh& other, const glm::mat4& transform);
    void UpdateBounds();
};
