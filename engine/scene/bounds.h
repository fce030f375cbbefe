#pragma once

#include <glm/common.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

// A box along the axes of its space; empty until a point is added.
struct Bounds
{
    glm::vec3 low{1e30f};
    glm::vec3 high{-1e30f};

    bool IsEmpty() const { return low.x > high.x; }
    glm::vec3 Center() const { return (low + high) * 0.5f; }
    glm::vec3 Size() const { return high - low; }

    void Add(glm::vec3 point)
    {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    void Add(const Bounds& other)
    {
        low = glm::min(low, other.low);
        high = glm::max(high, other.high);
    }

    // The box around this one once it is moved and turned.
    Bounds Transformed(const glm::mat4& transform) const;
};
