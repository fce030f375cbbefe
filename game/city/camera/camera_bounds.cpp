/*
 * Keeps a rectangle on the ground as a low and a high corner, measured along its own sides.
 * AlongSides turns a world point into those measures, so that growing, testing and clamping are
 * the same simple steps for both shapes. NearestPoint turns the result back into the world.
 */
#include "game/city/camera/camera_bounds.h"

#include <glm/common.hpp>
#include <glm/vector_relational.hpp>

static glm::vec2 AlongDiagonals(glm::vec2 point)
{
    // A quarter of the way round, halved twice over: (3, 1) becomes (2, -1), and a step of (1, 1)
    // becomes (1, 0). NearestPoint undoes it with x = 2 + 1 and z = 2 - 1.
    return glm::vec2(point.y + point.x, point.y - point.x) * 0.5f;
}

glm::vec2 CameraBounds::AlongSides(glm::vec3 point) const
{
    const glm::vec2 onGround(point.x, point.z);
    return isDiagonal ? AlongDiagonals(onGround) : onGround;
}

CameraBounds CameraBounds::Diamond(glm::vec2 center, glm::vec2 reach)
{
    CameraBounds bounds;
    bounds.low = center - reach;
    bounds.high = center + reach;
    return bounds;
}

CameraBounds CameraBounds::Square(glm::vec2 center, glm::vec2 size)
{
    // The center has to be turned too, since low and high are kept along the diagonals.
    CameraBounds bounds = Diamond(AlongDiagonals(center), size * 0.5f);
    bounds.isDiagonal = true;
    return bounds;
}

void CameraBounds::Include(glm::vec3 point)
{
    const glm::vec2 at = AlongSides(point);
    low = glm::min(low, at);
    high = glm::max(high, at);
}

CameraBounds CameraBounds::SquareAround(const std::vector<glm::vec3>& points, float margin)
{
    if (points.empty())
        return Square({0, 0}, glm::vec2(2 * margin));
    // Starting at the first point keeps the world's origin out, which the default corners would
    // bring in. Points at x = 0 and x = 4 with z = 0 give low (0, -2) and high (2, 0); a margin of
    // 1 widens that to (-1, -3) and (3, 1).
    CameraBounds bounds = Square({points[0].x, points[0].z}, {0, 0});
    for (const glm::vec3& point : points)
        bounds.Include(point);
    bounds.low -= margin;
    bounds.high += margin;
    return bounds;
}

CameraBounds CameraBounds::Mix(const CameraBounds& a, const CameraBounds& b, float part)
{
    // The shape comes from a alone, so the corners of b must be measured along the same sides.
    CameraBounds bounds = a;
    bounds.low = glm::mix(a.low, b.low, part);
    bounds.high = glm::mix(a.high, b.high, part);
    return bounds;
}

bool CameraBounds::Contains(glm::vec3 point) const
{
    constexpr float slack = 0.001f; // whatever NearestPoint returns is inside, however it was rounded
    const glm::vec2 at = AlongSides(point);
    return glm::all(glm::lessThanEqual(low - slack, at)) && glm::all(glm::lessThanEqual(at, high + slack));
}

glm::vec3 CameraBounds::NearestPoint(glm::vec3 point) const
{
    // Both measures keep angles and scale evenly, so clamping finds the truly nearest point. In a
    // square of size (2, 2) around the origin, (3, 0, 1) is (2, -1), is clamped to (1, -1) and
    // comes back as (2, 0, 0).
    const glm::vec2 at = glm::clamp(AlongSides(point), low, high);
    return isDiagonal ? glm::vec3(at.x - at.y, 0, at.x + at.y) : glm::vec3(at.x, 0, at.y);
}
