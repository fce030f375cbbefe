#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <vector>

struct hb_font_t;

// The outline of one or more glyphs, as short straight lines in pixels; y goes up.
class GlyphOutline
{
public:
    explicit GlyphOutline(float pixelsPerUnit) : scale(pixelsPerUnit) {}

    // Adds a letter with its origin at a place given in the font's units.
    void Add(hb_font_t* font, std::uint32_t glyph, glm::vec2 origin);

    bool IsEmpty() const { return lines.empty(); }
    glm::vec2 Low() const { return low; }
    glm::vec2 High() const { return high; }

    // Draws it as a signed distance field, upper row first: 255 `spread` pixels inside, 0 as many outside.
    // Its lower left corner lies at `corner`.
    void RenderDistanceField(std::uint8_t* pixels, int rowBytes, glm::ivec2 size, glm::vec2 corner, float spread) const;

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
