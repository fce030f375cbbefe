/*
 * Measures and limits turns around the vertical axis.
 */
#include "engine/scene/turn.h"

#include <algorithm>
#include <cmath>

float SideAngle(glm::vec3 direction)
{
    return glm::degrees(std::atan2(direction.x, direction.z));
}

glm::quat TurnedToward(const glm::quat& rotation, glm::vec3 direction, float degrees)
{
    const float now = SideAngle(rotation * glm::vec3(0, 0, 1));
    // The shorter way: from 170 to -170, -340 becomes 20.
    const float left = std::remainder(SideAngle(direction) - now, 360.0f);
    const float angle = now + std::clamp(left, -degrees, degrees);
    // Any tilt of the old rotation is dropped.
    return glm::angleAxis(glm::radians(angle), glm::vec3(0, 1, 0));
}
