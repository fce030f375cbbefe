#pragma once

#include "engine/scene/bounds.h"
#include "engine/scene/layers.h"
#include "engine/scene/live_component.h"
#include "engine/scene/ray.h"

// A box that rays hit: makes an object one that the player can tap.
class BoxCollider : public LiveComponent<BoxCollider>
{
public:
    static void Describe(Class<BoxCollider>& c);

    glm::vec3 center{0}; // among the object's own axes
    glm::vec3 size{1};

    Bounds WorldBounds() const;
    // How far along the ray it enters the box; none when it misses it or starts inside.
    std::optional<float> Intersect(const Ray& ray) const;
};

struct RayHit
{
    Ref<BoxCollider> collider;
    Ref<SceneObject> object;
    glm::vec3 point{0};
    float distance = 0;
};

// The nearest running collider on one of these layers.
std::optional<RayHit> Raycast(const Ray& ray, int layerMask = Layers::everything);
