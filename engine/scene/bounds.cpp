/*
 * Finds the box around a turned box from its center and half size, without moving its eight
 * corners.
 */
#include "engine/scene/bounds.h"

Bounds Bounds::Transformed(const glm::mat4& transform) const
{
    if (IsEmpty())
        return *this;
    glm::vec3 center = transform * glm::vec4(Center(), 1);
    glm::vec3 half = Size() * 0.5f;
    // A cube of size 1 turned by 45 degrees about z reaches 0.35 + 0.35, about 0.71, along x and
    // y.
    glm::vec3 reach = glm::abs(glm::vec3(transform[0])) * half.x + glm::abs(glm::vec3(transform[1])) * half.y +
                      glm::abs(glm::vec3(transform[2])) * half.z;
    return {center - reach, center + reach};
}
