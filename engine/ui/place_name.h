#pragma once

#include "engine/core/value_type.h"

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <optional>

// "top right", "left", "center" or two numbers: a point of a rectangle, 0 to 1 from its lower left corner.
std::optional<glm::vec2> ReadPlaceName(const Json& json);

// One number, [sides, top and bottom] or [left, top, right, bottom].
std::optional<glm::vec4> ReadMargin(const Json& json);

// For fields that are written so.
extern const ValueType& placeName;
extern const ValueType& marginType;
