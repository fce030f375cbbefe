/*
 * Draws straight lines by walking from start to end in equal steps and writing one pixel of four
 * bytes at each. The public forms convert their places to pixels and share one routine, which
 * first narrows the walk to the part that can touch the picture.
 */
#include "game/framework/helpers/line_drawing.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>

namespace TextureHelper
{
static void DrawPixelLine(Pixels& grid, glm::dvec2 start, glm::dvec2 end, glm::vec4 startColour, glm::vec4 endColour)
{
    glm::dvec2 size = grid.size;
    // Rounding up keeps each step at one pixel or less, so the line has no gaps: from (0, 0) to
    // (3, 4) there are 5 steps and 6 places.
    double steps = std::ceil(glm::distance(start, end));
    bool beside = glm::any(glm::lessThan(glm::max(start, end), glm::dvec2(0))) ||
                  glm::any(glm::greaterThanEqual(glm::min(start, end), size));
    // Written as a negation so that NaN is turned away, too.
    if (beside || !(steps < 1e15))
        return;

    // Only the steps inside count: a steep curve runs very far outside.
    glm::dvec2 step = (end - start) / std::max(steps, 1.0);
    // These are the step counts at which each axis crosses the picture's borders. From x = -1000
    // to 1000 at a width of 100, only steps 999 to 1100 remain. An axis that doesn't move divides
    // by zero and gets infinite bounds, which limit nothing.
    glm::dvec2 left = (glm::dvec2(-1) - start) / step, right = (size - start) / step;
    glm::dvec2 enter = glm::min(left, right), leave = glm::max(left, right);
    double first = std::max({0.0, std::floor(enter.x), std::floor(enter.y)});
    double last = std::min({steps, std::ceil(leave.x), std::ceil(leave.y)});
    for (double i = first; i <= last; ++i)
    {
        glm::dvec2 place = glm::roundEven(start + step * i);
        // The bounds are a little wide, so places just outside still turn up and must not be
        // written.
        if (glm::any(glm::lessThan(place, glm::dvec2(0))) || glm::any(glm::greaterThanEqual(place, size)))
            continue;
        // The share is taken of the whole line, so cutting off its outer parts doesn't shift the
        // colours.
        glm::vec4 colour = glm::mix(startColour, endColour, float(i / std::max(steps, 1.0)));
        glm::vec4 bytes = glm::roundEven(glm::clamp(colour, 0.0f, 1.0f) * 255.0f);
        std::uint8_t* pixel = grid.At(int(place.x), int(place.y));
        for (int channel = 0; channel < 4; ++channel)
            pixel[channel] = std::uint8_t(bytes[channel]);
    }
}

void DrawLine(Pixels& grid, glm::ivec2 start, glm::ivec2 end, glm::vec4 startColour, glm::vec4 endColour)
{
    DrawPixelLine(grid, start, end, startColour, endColour);
}

void DrawLine(Pixels& grid, glm::ivec2 start, glm::ivec2 end, glm::vec4 colour)
{
    DrawPixelLine(grid, start, end, colour, colour);
}

void DrawLine(Pixels& grid, glm::vec2 start, glm::vec2 end, glm::vec4 startColour, glm::vec4 endColour)
{
    DrawPixelLine(grid, start * glm::vec2(grid.size), end * glm::vec2(grid.size), startColour, endColour);
}

void DrawLine(Pixels& grid, glm::vec2 start, glm::vec2 end, glm::vec4 colour)
{
    DrawLine(grid, start, end, colour, colour);
}
} // namespace TextureHelper
