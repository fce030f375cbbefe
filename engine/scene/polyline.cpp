/*
 * Stores the points together with the distance of each from the start. A question about a distance
 * first goes through Limit, which brings it into the path, and then through SegmentAt, which finds
 * the two points around it. Both need a path with a length, so the public methods answer for an
 * empty one themselves.
 */
#include "engine/scene/polyline.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <limits>

Polyline::Polyline(std::vector<glm::vec3> path, bool closed) : points(std::move(path)), closed(closed)
{
    if (closed && !points.empty())
        points.push_back(points.front());
    // Comes after the closing point was added, so that a list which already ends at its start gets
    // no empty last segment. PointAt would divide by its length.
    points.erase(std::unique(points.begin(), points.end()), points.end()); // between equal ones there is no direction
    // A running sum, in rising order as the search in SegmentAt needs it: sides of 3 and 4 give 0,
    // 3, 7.
    for (size_t i = 0; i < points.size(); ++i)
        distances.push_back(i ? distances.back() + glm::distance(points[i - 1], points[i]) : 0);
}

Polyline Polyline::Rounded(const std::vector<glm::vec3>& corners, float radius, bool closed)
{
    if (radius <= 0 || corners.size() < 3)
        return Polyline(corners, closed);
    constexpr int steps = 8;
    std::vector<glm::vec3> path;
    const size_t count = corners.size();
    for (size_t i = 0; i < count; ++i)
    {
        const glm::vec3 corner = corners[i];
        if (!closed && (i == 0 || i == count - 1))
        {
            path.push_back(corner);
            continue;
        }
        auto towards = [&](glm::vec3 other)
        {
            const float length = glm::distance(corner, other);
            // No curve begins beyond the middle of a side, so the curves at its two ends can't
            // overlap: a radius of 3 on a side of 4 begins at 2.
            return length > 0 ? glm::mix(corner, other, std::min(radius / length, 0.5f)) : corner;
        };
        // Adding count keeps the unsigned index from falling below 0: before corner 0 of 4 comes
        // corner 3.
        const glm::vec3 from = towards(corners[(i + count - 1) % count]), to = towards(corners[(i + 1) % count]);
        for (int step = 0; step <= steps; ++step)
        {
            const float t = float(step) / steps;
            // A quadratic Bézier curve with the corner as its control point. It touches both sides
            // and cuts the corner: its middle is a quarter from, half corner and a quarter to.
            path.push_back(glm::mix(glm::mix(from, corner, t), glm::mix(corner, to, t), t));
        }
    }
    return Polyline(std::move(path), closed);
}

glm::vec3 Polyline::PointAt(float distance) const
{
    if (Length() <= 0)
        return points.empty() ? glm::vec3(0) : points.front();
    distance = Limit(distance);
    const size_t i = SegmentAt(distance);
    return glm::mix(points[i], points[i + 1], (distance - distances[i]) / (distances[i + 1] - distances[i]));
}

glm::vec3 Polyline::DirectionAt(float distance) const
{
    if (Length() <= 0)
        return {0, 0, 1};
    const size_t i = SegmentAt(Limit(distance));
    return glm::normalize(points[i + 1] - points[i]);
}

float Polyline::NextPoint(float distance) const
{
    // On the last segment this is the whole length, also for a closed path, not 0.
    return Length() <= 0 ? 0 : distances[SegmentAt(Limit(distance)) + 1];
}

float Polyline::Nearest(glm::vec3 place) const
{
    float best = 0, least = std::numeric_limits<float>::max();
    for (size_t i = 0; i + 1 < points.size(); ++i)
    {
        const glm::vec3 along = points[i + 1] - points[i];
        // The foot of the perpendicular as a share of the segment, held between its ends.
        const float t = glm::clamp(glm::dot(place - points[i], along) / glm::dot(along, along), 0.0f, 1.0f);
        const float away = glm::distance(place, points[i] + along * t);
        if (away < least)
        {
            least = away;
            best = glm::mix(distances[i], distances[i + 1], t);
        }
    }
    return best;
}

float Polyline::Limit(float distance) const
{
    if (!closed)
        return glm::clamp(distance, 0.0f, Length());
    distance = std::fmod(distance, Length());
    // fmod keeps the sign: on a length of 10, 23 becomes 3, and -3 becomes 7.
    return distance < 0 ? distance + Length() : distance;
}

size_t Polyline::SegmentAt(float distance) const
{
    // With distances 0, 3, 7, a place at 3 belongs to segment 1, the way on. At 7 the search runs
    // past the end, and min brings it back to segment 1.
    const size_t after = std::upper_bound(distances.begin(), distances.end(), distance) - distances.begin();
    return std::min(after, points.size() - 1) - 1;
}
