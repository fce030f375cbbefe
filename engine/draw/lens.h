#pragma once

#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>

// What a camera sees. Worlds have x to the right, y up and z away from the camera.
struct Lens
{
    glm::mat4 view{1};
    glm::mat4 projection{1};

    // The field of view is the whole height in degrees, the size half of the height.
    static Lens Perspective(glm::vec3 position, glm::quat rotation, float fieldOfView, float aspect, float near,
                            float far);
    static Lens Orthographic(glm::vec3 position, glm::quat rotation, float size, float aspect, float near, float far);
    static Lens Canvas(glm::vec2 size); // flat, from (0, 0) at the lower left to size

    glm::mat4 ToScreen() const { return projection * view; }
    glm::vec3 Position() const;
    glm::vec3 Right() const;
    glm::vec3 Up() const;
    glm::vec3 Forward() const;
    bool IsFlat() const { return projection[3][3] == 1; } // all rays are parallel
};

struct Bounds3
{
    glm::vec3 low{1e30f};
    glm::vec3 high{-1e30f};

    bool IsEmpty() const { return low.x > high.x; }
    void Add(glm::vec3 point);
    void Add(const Bounds3& other);
    Bounds3 Transformed(const glm::mat4& transform) const; // of a flat transform
};

// The corners of what a lens sees between two heights and up to a distance: the part of a world that matters for light.
std::array<glm::vec3, 8> SeenCorners(const Lens& lens, float lowest, float highest, float distance);
