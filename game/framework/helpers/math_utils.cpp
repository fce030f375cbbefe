/*
 * Small calculations on numbers, on places in the world and on colours. The functions keep no
 * state and don't call one another. Those for the ground leave out y, while the average and the
 * nearest point use all three axes.
 */
#include "game/framework/helpers/math_utils.h"

#include "engine/core/errors.h"
#include "engine/core/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <glm/geometric.hpp>
#include <limits>
#include <numeric>

namespace UvUtils
{
float Rounded(float f)
{
    return std::nearbyint(f);
}
double LerpDouble(double first, double second, double by)
{
    return (1 - by) * first + by * second;
}
bool IsApprox(double a, double b)
{
    return std::fabs(a - b) <= std::numeric_limits<double>::denorm_min();
}

float InverseLerp(double value, double a, double b)
{
    // Equal ends would divide by zero, so they give 0. The ends may also run downwards: 7 between
    // 10 and 0 is -3 / -10, or 0.3.
    return a == b ? 0 : float(std::clamp((value - a) / (b - a), 0.0, 1.0));
}

glm::vec2 XZ(const glm::vec3& v)
{
    return {v.x, v.z};
}

glm::vec3 Average(std::span<const glm::vec3> l)
{
    // An empty span gives NaN, as 0 is divided by 0.
    return std::accumulate(l.begin(), l.end(), glm::vec3(0)) / float(l.size());
}

bool IsLeftOfPoints(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c)
{
    // The sign of the cross product on the ground decides. Going from (0, 0) to (0, 1) in x and z,
    // a point at (-1, 0) gives 1 and is left; one exactly on the line gives 0 and is not.
    return (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x) > 0;
}

glm::vec3 GetNearestPointOnLine(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c)
{
    float length = glm::length(b - a);
    if (length <= 1e-5f)
        return a;
    glm::vec3 direction = (b - a) / length;
    // The dot product is the distance along the line. On a line of length 10, a point at 12 is
    // clamped to 10 and gives b.
    return a + direction * std::clamp(glm::dot(c - a, direction), 0.0f, length);
}

glm::vec4 SetAlpha(glm::vec4 c, float alpha)
{
    return {glm::vec3(c), alpha};
}

glm::vec4 HexToColor(std::string_view _hex)
{
    std::string_view digits = Trim(_hex);
    if (digits.starts_with('#'))
        digits.remove_prefix(1);
    else if (digits.starts_with("0x"))
        digits.remove_prefix(2);
    std::uint32_t value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    // Parsing stops at the first character that is no hex digit, so the end must be checked as
    // well as the error.
    if (error != std::errc() || end != digits.data() + digits.size())
        throw ArgumentError(Format("\"{0}\" is no colour", _hex));
    return {(value >> 16 & 255) / 255.0f, (value >> 8 & 255) / 255.0f, (value & 255) / 255.0f, 1};
}
} // namespace UvUtils
