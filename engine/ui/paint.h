#pragma once

#include "engine/core/enum_names.h"

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

template <class T>
class Class;

// A rectangle; y goes up.
struct Area
{
    glm::vec2 low{0};
    glm::vec2 high{0};

    glm::vec2 Size() const { return high - low; }
    glm::vec2 Middle() const { return (low + high) * 0.5f; }
    bool Contains(glm::vec2 point) const
    {
        return point.x >= low.x && point.y >= low.y && point.x < high.x && point.y < high.y;
    }
    bool Touches(const Area& other) const
    {
        return low.x < other.high.x && low.y < other.high.y && other.low.x < high.x && other.low.y < high.y;
    }
};

// How letters are drawn. Lengths are parts of the widest outline that a font allows, an eighth of an em.
struct GlyphStyle
{
    glm::vec4 tint{1};
    float weight = 0; // above 0 bolder, below thinner
    float outline = 0;
    glm::vec4 outlineColor{0, 0, 0, 1};
    glm::vec2 shadow{0}; // how far it falls, in canvas units
    float shadowSoftness = 0;
    glm::vec4 shadowColor{0};

    static void Describe(Class<GlyphStyle>& c);
};

// Which part of a picture is seen while it fills up. Turning starts at the top.
ENUM(FillFrom, Left, Right, Bottom, Top, Clockwise, CounterClockwise);
