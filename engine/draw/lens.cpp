/*
 * Builds the view and projection matrices of cameras, and reads the camera's place and axes back
 * out of them. The projections are left-handed with depths from -1 to 1, and FrustumCorners relies
 * on that range when it takes the frustum's ends back into the world.
 */
#include "engine/draw/lens.h"

#include <glm/gtc/matrix_transform.hpp>

static glm::mat4 ViewFrom(glm::vec3 position, glm::quat rotation)
{
    // The inverse of placing the camera: first its position is taken away, then its turn. The
    // conjugate is the inverse only for a rotation of length 1.
    return glm::mat4_cast(glm::conjugate(rotation)) * glm::translate(glm::mat4(1), -position);
}

Lens Lens::Perspective(glm::vec3 position, glm::quat rotation, float fieldOfView, float aspect, float near, float far)
{
    return {ViewFrom(position, rotation), glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, near, far)};
}

Lens Lens::Orthographic(glm::vec3 position, glm::quat rotation, float size, float aspect, float near, float far)
{
    return {ViewFrom(position, rotation), glm::orthoLH_NO(-size * aspect, size * aspect, -size, size, near, far)};
}

Lens Lens::Canvas(glm::vec2 size)
{
    return {glm::mat4(1), glm::orthoLH_NO(0.0f, size.x, 0.0f, size.y, -1000.0f, 1000.0f)};
}

Lens Lens::Part(const Area& part) const
{
    const glm::mat4 larger = glm::scale(glm::mat4(1), {1.0f / part.Size(), 1});
    // Moves the part's middle to 0, then enlarges. For the left half, with middle 0.25 and width
    // 0.5, x = -0.5 moves to 0, and the edges -1 and 0 become -1 and 1.
    return {view, larger * glm::translate(glm::mat4(1), {1.0f - part.Middle() * 2.0f, 0}) * projection};
}

glm::vec3 Lens::Position() const
{
    return glm::inverse(view)[3];
}

glm::vec3 Lens::Right() const
{
    // The camera's axes are the rows of the view's rotation, as its inverse is its transpose; glm
    // indexes columns first.
    return {view[0][0], view[1][0], view[2][0]};
}

glm::vec3 Lens::Up() const
{
    return {view[0][1], view[1][1], view[2][1]};
}

glm::vec3 Lens::Forward() const
{
    return {view[0][2], view[1][2], view[2][2]};
}

std::array<glm::vec3, 8> FrustumCorners(const Lens& lens, float lowest, float highest, float distance)
{
    glm::mat4 toWorld = glm::inverse(lens.ViewProjection());
    std::array<glm::vec3, 8> corners;
    for (int i = 0; i < 4; i++)
    {
        glm::vec2 at(i % 2 ? 1 : -1, i / 2 ? 1 : -1);
        glm::vec4 start = toWorld * glm::vec4(at, -1, 1);
        glm::vec4 end = toWorld * glm::vec4(at, 1, 1);
        glm::vec3 near = glm::vec3(start) / start.w;
        glm::vec3 ray = glm::vec3(end) / end.w - near;
        float length = glm::length(ray);
        float first = 0;
        // The distance counts along each ray from the near plane: 50 on a ray of 200 gives 0.25.
        // Parallel rays keep their full length.
        float last = lens.IsOrthographic() ? 1 : std::min(1.0f, distance / length);
        if (std::abs(ray.y) > 1e-6f)
        {
            // Cut the ray where it enters and leaves the heights; one that misses them keeps its ends.
            float a = (lowest - near.y) / ray.y;
            float b = (highest - near.y) / ray.y;
            // For a ray from height 10 down to -10 and heights 0 to 5, a is 0.5 and b is 0.25, so
            // it is kept from 0.25 to 0.5.
            float enter = std::max(first, std::min(a, b));
            float leave = std::min(last, std::max(a, b));
            if (enter < leave)
                first = enter, last = leave;
        }
        corners[i * 2] = near + ray * first;
        corners[i * 2 + 1] = near + ray * last;
    }
    return corners;
}
