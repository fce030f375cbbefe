/*
 * Tests rays against boxes that may be turned and scaled, by taking the ray into the space of the
 * box, and picks the nearest hit among the colliders.
 */
#include "engine/scene/box_collider.h"

#include "engine/scene/scene_value_types.h"

#include <algorithm>

DESCRIBE(BoxCollider)
{
    c.Extends<Component>();
    FIELDS(center, size);
}

Bounds BoxCollider::WorldBounds() const
{
    return Bounds{center - size * 0.5f, center + size * 0.5f}.Transformed(GetObject().WorldMatrix());
}

std::optional<float> BoxCollider::Intersect(const Ray& ray) const
{
    // Seen from the box the ray may be longer or shorter, but it passes each point at the same distance.
    const glm::mat4 toBox = glm::inverse(GetObject().WorldMatrix());
    glm::vec3 start = glm::vec3(toBox * glm::vec4(ray.origin, 1)) - center;
    // The 0 keeps the direction from being moved. It isn't normalized, or distances would no
    // longer be those along the given ray.
    glm::vec3 way = toBox * glm::vec4(ray.direction, 0);
    glm::vec3 one = (size * -0.5f - start) / way;
    glm::vec3 other = (size * 0.5f - start) / way;
    glm::vec3 enters = glm::min(one, other), leaves = glm::max(one, other);
    float enter = std::max({enters.x, enters.y, enters.z});
    float leave = std::min({leaves.x, leaves.y, leaves.z});
    // The ray is inside once it has entered on all three axes and left on none. For a box of size
    // 2 around the origin, a ray from z = -5 along z enters at 4 and leaves at 6. A negative enter
    // means that it starts inside or past the box.
    return enter >= 0 && enter <= leave ? std::optional(enter) : std::nullopt;
}

std::optional<RayHit> Raycast(const Ray& ray, int layerMask)
{
    std::optional<RayHit> nearest;
    for (BoxCollider* collider : BoxCollider::All())
        if (layerMask & 1 << collider->GetObject().Layer())
            if (std::optional<float> distance = collider->Intersect(ray);
                distance && (!nearest || *distance < nearest->distance))
                nearest = RayHit{collider, &collider->GetObject(), ray.At(*distance), *distance};
    return nearest;
}
