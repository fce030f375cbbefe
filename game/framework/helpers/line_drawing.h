#pragma once

#include "engine/ui/picture.h"

// Lines of one pixel's width into a picture in memory. What lies outside of it is left out.
namespace TextureHelper
{
// From pixel to pixel, both included; the colour runs from one end to the other.
void DrawLine(Pixels& grid, glm::ivec2 start, glm::ivec2 end, glm::vec4 startColour, glm::vec4 endColour);
void DrawLine(Pixels& grid, glm::ivec2 start, glm::ivec2 end, glm::vec4 colour);

// The same with places from 0 to 1 of the picture's width and height.
void DrawLine(Pixels& grid, glm::vec2 start, glm::vec2 end, glm::vec4 startColour, glm::vec4 endColour);
void DrawLine(Pixels& grid, glm::vec2 start, glm::vec2 end, glm::vec4 colour);
} // namespace TextureHelper
