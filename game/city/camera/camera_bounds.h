#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

// A rectangle on the ground in which the middle of the picture stays. A diamond's sides run along the axes of the
// world, a square's along their diagonals, as the sides of a city's picture do.
class CameraBounds
{
public:
    static CameraBounds Diamond(glm::vec2 center, glm::vec2 reach); // to each side
    static CameraBounds Square(glm::vec2 center, glm::vec2 size);   // in steps along a diagonal: (1, 1)
    static CameraBounds SquareAround(const std::vector<glm::vec3>& points, float margin);
    static CameraBounds Mix(const CameraBounds& a, const CameraBounds& b, float part); // of one shape

    void Include(glm::vec3 point);
    bool Contains(glm::vec3 point) const;
    glm::vec3 NearestPoint(glm::vec3 point) const; // on the ground

private:
    glm::vec2 AlongSides(glm::vec3 point) const;

    bool isDiagonal = false;
    glm::vec2 low{0};
    glm::vec2 high{0};
};
