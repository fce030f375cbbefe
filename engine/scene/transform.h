#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

// Where an object stands among its parent's.
struct Transform
{
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 scale{1};

    glm::mat4 Matrix() const;
};

glm::quat FromEuler(glm::vec3 degrees); // around z, then x, then y
glm::vec3 ToEuler(const glm::quat& rotation);
