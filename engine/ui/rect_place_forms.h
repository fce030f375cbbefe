#pragma once

class ValueType;

// The short ways in which content writes a RectPlace. Each belongs to the place's first field, and writes them all.
namespace RectPlaceForms
{
extern const ValueType& at;     // "top right" or [1, 1]
extern const ValueType& size;   // [300, 64], ["100%", "50%-20"]
extern const ValueType& margin; // 12, [sides, top and bottom], [left, top, right, bottom]
} // namespace RectPlaceForms
