#pragma once

#include <glm/vec3.hpp>
#include <vector>

// A path through points, for all that follows one: cars, people, lines. Places on it are told by their distance from
// its start, measured along it.
class Polyline
{
public:
    Polyline() = default;
    explicit Polyline(std::vector<glm::vec3> points, bool closed = false); // a closed one leads back to its start
    // Passes the corners in curves that begin so far from each.
    static Polyline Rounded(const std::vector<glm::vec3>& corners, float radius, bool closed = false);

    const std::vector<glm::vec3>& Points() const { return points; } // a closed one ends with its first
    float Length() const { return distances.empty() ? 0 : distances.back(); }

    // Past its ends an open path goes no further, a closed one goes round again.
    glm::vec3 PointAt(float distance) const;
    glm::vec3 DirectionAt(float distance) const; // of length 1; at a corner that of the way on
    float NextPoint(float distance) const;       // the distance of the first point after that place
    float Nearest(glm::vec3 place) const;        // the distance at which the path comes nearest to it

private:
    float Limit(float distance) const;
    size_t SegmentAt(float distance) const; // its first point; only where there is a length

    std::vector<glm::vec3> points;
    std::vector<float> distances; // of each point
    bool closed = false;
};
