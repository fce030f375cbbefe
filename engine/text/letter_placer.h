#pragma once

#include <glm/vec2.hpp>

class ShapedText;
struct MarkupStyle;
struct TextFormat;
struct TextInfo;

// Fills a box with the letters of a text. The box is given by its bottom-left corner.
void PlaceLetters(TextInfo& info, const ShapedText& text, const TextFormat& format, glm::vec2 corner, glm::vec2 box);

// Gives each character the colour that its tags or the format ask for.
void ColorLetters(TextInfo& info, const ShapedText& text, const TextFormat& format);
