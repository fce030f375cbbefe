#pragma once

#include "engine/core/value_type.h"

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <optional>

// "top right", "left", "center" or two numbers: a point of a rectangle, 0 to 1 from its lower left corner.
std::optional<glm::vec2> ReadAlignment(const Json& json);

// One number, [sides, top and bottom] or [left, top, right, bottom].
std::optional<glm::vec4> ReadMargin(const Json& json);

// For fields that are written so.
extern const ValueType& alignmentType;
extern const ValueType& marginType;

// Short forms in which content writes a RectPlace. Each belongs to the place's first field, and writes them all.
namespace RectShorthand
{
extern const ValueType& at;     // "top right" or [1, 1]
extern const ValueType& size;   // [300, 64], ["100%", "50%-20"]
extern const ValueType& margin; // 12, [sides, top and bottom], [left, top, right, bottom]
} // namespace RectShorthand
