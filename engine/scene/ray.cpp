/*
 * Leads a point of the picture back into the world at depths -1 and 1, which gives a ray's start
 * and direction, and meets rays with level planes.
 */
#include "engine/scene/ray.h"

#include <glm/geometric.hpp>

Ray Ray::Through(const glm::mat4& toPicture, glm::vec2 point)
{
    const glm::mat4 toWorld = glm::inverse(toPicture);
    glm::vec4 near = toWorld * glm::vec4(point * 2.0f - 1.0f, -1, 1);
    glm::vec4 far = toWorld * glm::vec4(point * 2.0f - 1.0f, 1, 1);
    glm::vec3 start = glm::vec3(near) / near.w;
    return {start, glm::normalize(glm::vec3(far) / far.w - start)};
}

std::optional<glm::vec3> Ray::IntersectGround(float height) const
{
    float distance = (height - origin.y) / direction.y;
    // Written as a negation so that NaN, from 0 / 0 on a level ray within the plane, is refused
    // too.
    if (!(distance >= 0) || std::abs(direction.y) < 1e-6f)
        return std::nullopt;
    return At(distance);
}
