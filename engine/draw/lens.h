#pragma once

#include "engine/scene/bounds.h"
#include "engine/ui/paint.h"

#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>

// The matrices of a camera. Worlds have x to the right, y up and z away from the camera.
struct Lens
{
    glm::mat4 view{1};
    glm::mat4 projection{1};

    // The field of view is the whole height in degrees, the size half of the height.
    static Lens Perspective(glm::vec3 position, glm::quat rotation, float fieldOfView, float aspect, float near,
                            float far);
    static Lens Orthographic(glm::vec3 position, glm::quat rotation, float size, float aspect, float near, float far);
    static Lens Canvas(glm::vec2 size); // flat, from (0, 0) at the lower left to size

    Lens Part(const Area& part) const; // of its picture (0 to 1), as large as the whole was

    glm::mat4 ViewProjection() const { return projection * view; }
    glm::vec3 Position() const;
    glm::vec3 Right() const;
    glm::vec3 Up() const;
    glm::vec3 Forward() const;
    bool IsOrthographic() const { return projection[3][3] == 1; } // all rays are parallel
};

// The corners of the view frustum, cut off at two heights and at a distance: the part of a world that matters for
// light.
std::array<glm::vec3, 8> FrustumCorners(const Lens& lens, float lowest, float highest, float distance);
