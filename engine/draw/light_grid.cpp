/*
 * Sums point lights into a box of cells around the given corners. Build places the box and sets
 * worldToGrid and the cell size, which Add then needs to find the cells that a light reaches.
 * Without lights the cells are zero and the matrix stays as it was.
 */
#include "engine/draw/light_grid.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

void LightGrid::Build(const Lens& lens, std::span<const glm::vec3> corners, std::span<const PointLight> lights)
{
    cells.assign(std::size_t(size.x) * size.y * size.z, 0);
    if (lights.empty())
        return;

    // Its sides follow the camera's, so that few cells lie outside of the picture.
    glm::vec3 right = lens.Right();
    // The tiny addition avoids normalizing a zero vector when the camera's right points straight
    // up or down.
    glm::vec2 side = glm::normalize(glm::vec2(right.x, right.z) + glm::vec2(1e-6f, 0));
    glm::mat4 turned(1);
    turned[0] = {side.x, 0, -side.y, 0};
    turned[2] = {side.y, 0, side.x, 0};
    Bounds region;
    for (const glm::vec3& corner : corners)
        region.Add(turned * glm::vec4(corner, 1));

    // Moves by whole cells, so that the light stands still when the camera doesn't.
    glm::vec3 extent = glm::exp2(glm::ceil(glm::log2(region.high - region.low + 0.1f) * 4.0f) / 4.0f);
    // Extents are rounded up to quarter powers of two, so 20 becomes about 22.6 and the cell size
    // holds while the region changes a little. The two cells left over take up the snapping below,
    // with at least half a cell to spare at both ends.
    cell = extent / glm::vec3(size - 2);
    glm::vec3 low = (glm::floor(region.low / cell) - 0.5f) * cell;
    worldToGrid =
        glm::scale(glm::mat4(1), 1.0f / (cell * glm::vec3(size))) * glm::translate(glm::mat4(1), -low) * turned;
    for (const PointLight& light : lights)
        Add(light);
}

void LightGrid::Add(const PointLight& light)
{
    // In cells: where its middle lies and how far it reaches.
    glm::vec3 middle = glm::vec3(worldToGrid * glm::vec4(light.position, 1)) * glm::vec3(size) - 0.5f;
    glm::vec3 reach = light.radius / cell;
    glm::ivec3 from = glm::max(glm::ivec3(glm::ceil(middle - reach)), 0);
    glm::ivec3 to = glm::min(glm::ivec3(glm::floor(middle + reach)), size - 1);
    // A sum of 3 fills the 10 bits, so a strength of 1 in white adds 341 at the middle.
    glm::vec3 color = light.color * light.strength * (1023 / 3.0f);
    for (int z = from.z; z <= to.z; z++)
    {
        for (int y = from.y; y <= to.y; y++)
        {
            std::uint32_t* row = &cells[(std::size_t(z) * size.y + y) * size.x];
            for (int x = from.x; x <= to.x; x++)
            {
                glm::vec3 away = (glm::vec3(x, y, z) - middle) / reach;
                // Falls smoothly to 0 at the radius: halfway out, 1 - 0.25 = 0.75, squared 0.5625.
                float left = 1 - glm::dot(away, away);
                if (left <= 0)
                    continue;
                left *= left;
                std::uint32_t sum = 0;
                // Stopping at 1023 keeps a bright channel from running over into the next one's
                // bits.
                for (int i = 0; i < 3; i++)
                    sum |= std::min(1023u, (row[x] >> i * 10 & 1023) + std::uint32_t(color[i] * left + 0.5f)) << i * 10;
                row[x] = sum;
            }
        }
    }
}
