#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <vector>

struct hb_font_t;

// The edge of one or more letters, as short straight lines in pixels; y goes up.
class GlyphOutline
{
public:
    explicit GlyphOutline(float pixelsAUnit) : scale(pixelsAUnit) {}

    // Adds a letter with its origin at a place given in the font's units.
    void Add(hb_font_t* font, std::uint32_t glyph, glm::vec2 origin);

    bool IsEmpty() const { return lines.empty(); }
    glm::vec2 Low() const { return low; }
    glm::vec2 High() const { return high; }

    // Fills a picture, upper row first, with the distances to the edge: 255 `reach` pixels inside, 0 as many outside.
    // Its lower left corner lies at `corner`.
    void DrawDistances(std::uint8_t* pixels, int rowBytes, glm::ivec2 size, glm::vec2 corner, float reach) const;

private:
    struct Line
    {
        glm::vec2 from;
        glm::vec2 to;
    };
    struct Pen;

    std::vector<Line> lines;
    glm::vec2 low{1e9f};
    glm::vec2 high{-1e9f};
    float scale;
};
