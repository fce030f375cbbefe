#pragma once

#include "engine/draw/view.h"

// The light of all lamps in the seen part of the world, summed up in coarse cells: whatever their number, a surface
// looks it up once.
class LightGrid
{
public:
    static constexpr glm::ivec3 size{96, 12, 96};

    void Build(const Lens& lens, std::span<const glm::vec3> corners, std::span<const PointLight> lights);

    glm::mat4 worldToGrid{1};         // to 0..1 in all directions
    std::vector<std::uint32_t> cells; // red, green and blue up to 3, in 10 bits each

private:
    void Add(const PointLight& light);

    glm::vec3 cell{1}; // its size in the world
};
