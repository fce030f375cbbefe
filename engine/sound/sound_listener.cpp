/*
 * Turns a position in the world into a volume for each ear, from its distance and how far to the
 * side it lies.
 */
#include "engine/sound/sound_listener.h"

#include <algorithm>
#include <glm/geometric.hpp>

DESCRIBE(SoundListener)
{
    c.Extends<Component>();
}

SoundListener* SoundListener::Current()
{
    return All().empty() ? nullptr : All().back();
}

glm::vec2 SoundListener::Volumes(glm::vec3 position, float maxDistance) const
{
    const glm::vec3 way = position - GetObject().Position();
    const float distance = glm::length(way);
    const float nearness = std::max(0.0f, 1 - distance / maxDistance);
    // What is close by is in both ears.
    const float side = glm::dot(way, GetObject().Rotation() * glm::vec3(1, 0, 0)) / (distance + 0.1f * maxDistance);
    // A sound 5 units straight to the right, with maxDistance 10, has nearness 0.5 and side 0.83:
    // 0.25 on the right, 0.08 on the left.
    return nearness * nearness * glm::min(glm::vec2(1 - 0.8f * side, 1 + 0.8f * side), 1.0f);
}
