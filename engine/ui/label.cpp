/*
 * Builds and caches the text layout of a label. Shaped() turns the text and format into a layout,
 * and does so again only after OnFieldsChanged or when the letter color differs. LaidOut() then
 * arranges that layout in an area on each call, and measuring and DrawnArea build on these two.
 * The cache is mutable, so const questions can fill it.
 */
#include "engine/ui/label.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/text/upper_case.h"

#include <glm/common.hpp>
#include <limits>

DESCRIBE(GlyphStyle)
{
    FIELDS(weight, outline, outlineColor, shadow, shadowSoftness, shadowColor);
}

DESCRIBE(Label)
{
    c.Extends<Graphic>();
    FIELDS(text);
    c.Field("font", &Label::fontName);
    FIELDS(size, smallestSize, bold, italic, markup, wrap, overflow, align, verticalAlign, direction, characterSpacing,
           equalDigits, wordSpacing, lineSpacing, paragraphSpacing, style, capitals);
}

Label::Label()
{
    size = 24;
    verticalAlign = TextVerticalAlign::Middle;
}

void Label::SetText(std::string newText)
{
    if (text == newText)
        return;
    text = std::move(newText);
    OnFieldsChanged();
}

void Label::SetFont(std::string name)
{
    if (fontName == name)
        return;
    fontName = std::move(name);
    OnFieldsChanged();
}

void Label::SetFontSize(float newSize)
{
    if (size == newSize)
        return;
    size = newSize;
    OnFieldsChanged();
}

void Label::OnFieldsChanged()
{
    // Comes before the base call, so that a measurement made from there shapes the new fields.
    isShaped = false;
    Graphic::OnFieldsChanged();
}

std::shared_ptr<const Font> Label::LoadFont() const
{
    try
    {
        return Fonts::Load(fontName);
    }
    catch (const Error& error)
    {
        Log::Error(Format("'{0}': {1}", GetObject().Path(), error.what()));
        return Fonts::Load("");
    }
}

TextLayout& Label::Shaped() const
{
    // Alpha stays at 255, so fading color.a alone doesn't shape the text anew.
    const glm::u8vec4 letterColor(glm::round(glm::clamp(glm::vec3(color), 0.0f, 1.0f) * 255.0f), 255);
    if (isShaped && letterColor == shapedColor)
        return layout;
    // Copies just the TextFormat part, so the label's own fields stay untouched.
    TextFormat format = *this;
    format.font = LoadFont();
    format.color = letterColor;
    layout.Set(capitals ? UpperCase(text) : text, format);
    shapedColor = letterColor;
    isShaped = true;
    return layout;
}

TextLayout& Label::LaidOut(const Area& area) const
{
    TextLayout& shaped = Shaped();
    shaped.Arrange(area.low, area.Size());
    return shaped;
}

Area Label::DrawnArea(const Area& area) const
{
    Area drawn = area;
    // Widens sideways only: with x from 0 to 100, a line at -10 that is 120 wide gives -10 to 110.
    for (const TextLine& line : Info().lines)
    {
        drawn.low.x = std::min(drawn.low.x, line.left);
        drawn.high.x = std::max(drawn.high.x, line.left + line.width);
    }
    return drawn;
}

glm::vec2 Label::PreferredSize(float width) const
{
    return Shaped().PreferredSize(width);
}

LayoutSize Label::Measure(int axis, float width) const
{
    // As wide as its longest line; in a narrower place it breaks lines, shrinks or is cut.
    if (axis == 0)
    {
        float wanted = PreferredSize(std::numeric_limits<float>::infinity()).x;
        return {wrap || smallestSize > 0 || overflow != TextOverflow::Overflow ? 0 : wanted, wanted, 0};
    }
    // Minimum and preferred height are equal, so a layout that squeezes its children takes no
    // height from the text.
    float wanted = PreferredSize(width).y;
    return {wanted, wanted, 0};
}
