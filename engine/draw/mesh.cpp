/*
 * Joins transformed meshes into one and keeps the bounds around its vertices. Code that changes
 * vertices directly has to call UpdateBounds itself.
 */
#include "engine/draw/mesh.h"

#include <glm/mat3x3.hpp>

void Mesh::Add(const Mesh& other, const glm::mat4& transform)
{
    auto first = std::uint32_t(vertices.size());
    glm::mat3 turn(transform);
    // A mirroring transform turns triangles inside out, so two corners of each are swapped to keep
    // the order that the normals expect.
    bool mirrored = glm::determinant(turn) < 0;
    // The inverse transpose keeps normals upright on their faces under uneven scale. It needs a
    // transform that can be inverted, so no scale of 0.
    glm::mat3 normals = glm::transpose(glm::inverse(turn));
    for (MeshVertex vertex : other.vertices)
    {
        vertex.position = transform * glm::vec4(vertex.position, 1);
        vertex.normal = glm::normalize(normals * vertex.normal);
        vertices.push_back(vertex);
    }
    for (std::size_t i = 0; i + 2 < other.indices.size(); i += 3)
    {
        indices.push_back(first + other.indices[i]);
        indices.push_back(first + other.indices[i + (mirrored ? 2 : 1)]);
        indices.push_back(first + other.indices[i + (mirrored ? 1 : 2)]);
    }
    UpdateBounds();
}

void Mesh::UpdateBounds()
{
    if (vertices.empty())
    {
        low = high = glm::vec3(0);
        return;
    }
    low = high = vertices.front().position;
    for (const MeshVertex& vertex : vertices)
    {
        low = glm::min(low, vertex.position);
        high = glm::max(high, vertex.position);
    }
}
