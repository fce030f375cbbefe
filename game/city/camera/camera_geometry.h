#pragma once

#include "engine/core/object.h"
#include "engine/scene/bounds.h"
#include "engine/ui/paint.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <vector>

class Camera;
class CameraSettings;
class SceneObject;

// Which ground lies where in the picture of an overview camera, and where its rig has to stand to show something. The
// rig stands on the ground in the middle of the picture; a level is how far away the camera looks from.
class CameraGeometry
{
public:
    CameraGeometry() = default;
    CameraGeometry(Ref<CameraSettings> settings, Ref<Camera> camera);

    static Bounds BoundsOf(const SceneObject& object); // of the first box that it has, or that is below it

    // As the camera stands now
    glm::vec3 Middle() const;
    glm::vec3 GroundAt(glm::vec2 pixel) const;
    // Where the rig has to stand at this level so that the point lies below that pixel.
    glm::vec3 PlaceToHold(glm::vec2 pixel, glm::vec3 point, float level) const;

    // What follows is about a camera that looks at nothing in particular.

    glm::vec3 GroundBehind(glm::vec3 point) const; // seen at the same place in the picture

    // No farther from a place than needed to free a house and its badge from counters, missions and tabs.
    glm::vec3 PlaceToSee(const SceneObject& house, glm::vec3 from, float level) const;
    // Where there isn't room for all houses, the badges are seen, and above all the last one. What stands above the
    // badges has room of its own, in parts of the picture's height.
    glm::vec3 PlaceToSee(const std::vector<const SceneObject*>& houses, float roomAbove, glm::vec3 from,
                         float level) const;

    // Where its badge is in the picture, in pixels, once the rig stands there.
    Area BadgeOnScreen(const SceneObject& house, glm::vec3 from, float level) const;

    struct View
    {
        glm::vec3 place{0};
        float level = 0;
    };
    View NearestViewOf(const std::vector<glm::vec3>& points) const; // all are in the free part of the picture

private:
    SceneObject& Rig() const;
    glm::quat Rotation() const;
    glm::vec4 CoveredEdges() const;                                // in parts of the picture's height
    glm::vec2 InPicture(glm::vec3 way) const;                      // how far to the right and up it leads
    Bounds InPicture(const SceneObject& house, float level) const; // with its badge
    Bounds BadgeInPicture(const SceneObject& house, float level) const;
    glm::vec3 PlaceToSee(const Bounds& seen, glm::vec3 from, float level) const;
    glm::vec3 GroundBeside(glm::vec3 point, glm::vec2 way) const;

    Ref<CameraSettings> settings;
    Ref<Camera> camera;
};
