#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

// The angle of a direction around the vertical axis, in degrees: 0 is along z, 90 along x.
float SideAngle(glm::vec3 direction);

// Turned around the vertical axis towards a direction, by so many degrees at most.
glm::quat TurnedToward(const glm::quat& rotation, glm::vec3 direction, float degrees);
