#pragma once

#include <glm/vec2.hpp>

class ShapedText;
struct TextFormat;
struct TextInfo;

// Breaks a text into the lines of a box and makes the meshes of its letters. The corner is the bottom-left one.
void PlaceGlyphs(TextInfo& info, const ShapedText& text, const TextFormat& format, glm::vec2 corner, glm::vec2 box);

// Gives each character the colour that its tags or the format ask for.
void ColorGlyphs(TextInfo& info, const ShapedText& text, const TextFormat& format);
