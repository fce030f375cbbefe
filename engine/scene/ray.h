#pragma once

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>

struct Ray
{
    glm::vec3 origin{0};
    glm::vec3 direction{0, 0, 1}; // of length 1

    // What a camera sees at a point of its picture, 0 to 1 from the lower left corner. The matrix leads from the world
    // to the picture: projection × view.
    static Ray Through(const glm::mat4& toPicture, glm::vec2 point);

    glm::vec3 At(float distance) const { return origin + direction * distance; }
    // Where it meets the plane at this height, if it ever does.
    std::optional<glm::vec3> IntersectGround(float height = 0) const;
};
