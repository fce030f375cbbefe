#pragma once

#include "engine/text/glyph_page.h"

#include <cstddef>
#include <glm/vec2.hpp>
#include <span>

class FontFile;

// One glyph of a font file. Marks are parts of the letter they belong to: each has its place, in the file's units.
struct GlyphPart
{
    std::uint32_t glyph;
    int x;
    int y;

    bool operator==(const GlyphPart&) const = default;
};

// The picture of a letter.
struct Glyph
{
    GlyphPage* page = nullptr; // none when there is nothing to see: a space
    glm::vec2 low{0};          // corners in ems, seen from where the letter starts on its line
    glm::vec2 high{0};
    glm::vec2 uvLow{0};
    glm::vec2 uvHigh{0};
};

// Draws letters onto pages when they are first asked for.
namespace GlyphAtlas
{
// A page stays as it is while a text holds it.
Glyph Find(const FontFile& file, std::span<const GlyphPart> parts);

std::size_t PageCount();
} // namespace GlyphAtlas
