/*
 * Makes matrices of transforms and converts rotations between quaternions and degrees. ToEuler
 * takes apart the order in which FromEuler multiplies, so the two must change together.
 */
#include "engine/scene/transform.h"

#include <glm/gtc/matrix_transform.hpp>

glm::mat4 Transform::Matrix() const
{
    glm::mat4 matrix = glm::mat4_cast(rotation);
    // Scaling the columns scales along the object's own axes, before the rotation.
    matrix[0] *= scale.x;
    matrix[1] *= scale.y;
    matrix[2] *= scale.z;
    matrix[3] = glm::vec4(position, 1);
    return matrix;
}

glm::quat FromEuler(glm::vec3 degrees)
{
    glm::vec3 radians = glm::radians(degrees);
    return glm::angleAxis(radians.y, glm::vec3(0, 1, 0)) * glm::angleAxis(radians.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(radians.z, glm::vec3(0, 0, 1));
}

glm::vec3 ToEuler(const glm::quat& rotation)
{
    glm::mat3 m = glm::mat3_cast(rotation);
    // Rounding can push the entry past 1, where asin gives NaN.
    float x = std::asin(glm::clamp(-m[2][1], -1.0f, 1.0f));
    if (std::abs(m[2][1]) > 0.99999f) // looking straight up or down: y and z turn the same way
        return glm::degrees(glm::vec3(x, std::atan2(-m[0][2], m[0][0]), 0));
    return glm::degrees(glm::vec3(x, std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])));
}
