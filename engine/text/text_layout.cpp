/*
 * Keeps a text shaped and laid out, and redoes only what a change calls for. Set shapes the text
 * and marks the arrangement as stale; Arrange then places the glyphs for a box and leaves the
 * result in info. Characters keep the laid-out corners and colours, while the meshes hold copies
 * that effects may write, which is how ResetMeshes can restore them.
 */
#include "engine/text/text_layout.h"

#include "engine/core/errors.h"
#include "engine/text/glyph_placer.h"
#include "engine/text/shaped_text.h"
#include "engine/text/text_lines.h"

#include <algorithm>

// These stand here because unique_ptr needs the whole ShapedText to destroy it, and the header
// only declares it.
TextLayout::TextLayout() = default;
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

bool TextLayout::Set(std::string_view newText, const TextFormat& newFormat)
{
    if (!newFormat.font)
        throw ArgumentError("A text needs a font");
    if (shaped && newText == text && newFormat == format)
        return false;

    TextFormat recolored = format;
    recolored.color = newFormat.color;
    // Shaping doesn't depend on the colour, so the shaped text is kept. Without an arrangement
    // there is nothing to recolour yet, and the stored format takes the colour to the next
    // Arrange.
    bool onlyColor = shaped && newText == text && newFormat == recolored;
    format = newFormat;
    if (onlyColor && isArranged)
    {
        ColorGlyphs(info, *shaped, format);
        ResetColors();
    }
    if (onlyColor)
        return true;
    text = newText;
    shaped = std::make_unique<ShapedText>(text, format);
    isArranged = false;
    return true;
}

glm::vec2 TextLayout::PreferredSize(float width) const
{
    if (!shaped || shaped->Clusters().empty())
        return glm::vec2(0);
    constexpr float unlimited = std::numeric_limits<float>::infinity();
    // BreakLines works in ems: 360 wide at size 36 is 10.
    TextLines lines = BreakLines(*shaped, format, format.wrap ? width / format.size : unlimited);
    return glm::vec2(lines.width, lines.height) * format.size;
}

void TextLayout::ResetMeshes()
{
    for (const TextCharacter& character : info.characters)
        if (character.visible)
            std::ranges::copy(character.corners, &info.meshes[character.mesh].positions[character.firstVertex]);
    ResetColors();
}

void TextLayout::ResetColors()
{
    for (const TextCharacter& character : info.characters)
        if (character.visible)
            std::fill_n(&info.meshes[character.mesh].colors[character.firstVertex], 4, character.color);
}

glm::vec2 TextLayout::Caret(int character) const
{
    if (info.lines.empty())
        return boxCorner;
    if (character < int(info.characters.size()))
        return {info.characters[character].start, info.lines[info.characters[character].line].baseline};
    // After a final line break the caret belongs on the empty last line, not behind the break.
    bool onNewLine = info.characters.empty() || info.characters.back().code == u'\n';
    return {onNewLine ? info.lines.back().left : info.characters.back().end, info.lines.back().baseline};
}

bool TextLayout::Arrange(glm::vec2 corner, glm::vec2 size)
{
    if (!shaped || (isArranged && corner == boxCorner && size == boxSize))
        return false;
    boxCorner = corner;
    boxSize = size;
    isArranged = true;
    PlaceGlyphs(info, *shaped, format, corner, size);
    return true;
}
