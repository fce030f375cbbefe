#pragma once

#include "engine/text/glyph_page.h"

#include <cstddef>
#include <glm/vec2.hpp>
#include <span>

class FontFile;

// A glyph of a font file and its place beside the others of its letter, in the file's units: an accent is a glyph of
// its own.
struct PositionedGlyph
{
    std::uint32_t index; // in the font file
    int x;
    int y;

    bool operator==(const PositionedGlyph&) const = default;
};

// The picture of a letter on an atlas page.
struct Glyph
{
    GlyphPage* page = nullptr; // none when there is nothing to see: a space
    glm::vec2 low{0};          // corners in ems, seen from where the letter starts on its line
    glm::vec2 high{0};
    glm::vec2 uvLow{0};
    glm::vec2 uvHigh{0};
};

// Caches the pictures of letters: each is drawn onto a page when it is first asked for.
namespace GlyphAtlas
{
// A page stays as it is while a text holds it.
Glyph Find(const FontFile& file, std::span<const PositionedGlyph> glyphs);
} // namespace GlyphAtlas
