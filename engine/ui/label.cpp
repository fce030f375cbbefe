#include "engine/ui/label.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"

#include <limits>

DESCRIBE(GlyphStyle)
{
    c.Field("weight", &GlyphStyle::weight);
    c.Field("outline", &GlyphStyle::outline);
    c.Field("outlineColor", &GlyphStyle::outlineColor);
    c.Field("shadow", &GlyphStyle::shadow);
    c.Field("shadowSoftness", &GlyphStyle::shadowSoftness);
    c.Field("shadowColor", &GlyphStyle::shadowColor);
}

DESCRIBE(Label)
{
    c.Extends<Graphic>();
    c.Field("text", &Label::text);
    c.Field("font", &Label::font);
    c.Field("size", &Label::size);
    c.Field("smallestSize", &Label::smallestSize);
    c.Field("bold", &Label::bold);
    c.Field("italic", &Label::italic);
    c.Field("markup", &Label::markup);
    c.Field("wrap", &Label::wrap);
    c.Field("overflow", &Label::overflow);
    c.Field("align", &Label::align);
    c.Field("verticalAlign", &Label::verticalAlign);
    c.Field("direction", &Label::direction);
    c.Field("characterSpacing", &Label::characterSpacing);
    c.Field("wordSpacing", &Label::wordSpacing);
    c.Field("lineSpacing", &Label::lineSpacing);
    c.Field("paragraphSpacing", &Label::paragraphSpacing);
    c.Field("style", &Label::style);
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
    if (font == name)
        return;
    font = std::move(name);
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
    formatKnown = false;
    Graphic::OnFieldsChanged();
}

void Label::LoadFont() const
{
    loadedFont = font;
    try
    {
        format.font = Fonts::Load(font);
    }
    catch (const Error& error)
    {
        Log::Error(Format("'{0}': {1}", GetObject().Path(), error.what()));
        format.font = Fonts::Load("text");
    }
}

TextLayout& Label::Shaped() const
{
    if (formatKnown)
        return layout;
    if (!format.font || loadedFont != font)
        LoadFont();
    format.size = size;
    format.smallestSize = smallestSize;
    format.bold = bold;
    format.italic = italic;
    format.markup = markup;
    format.wrap = wrap;
    format.overflow = overflow;
    format.align = align;
    format.verticalAlign = verticalAlign;
    format.direction = direction;
    format.characterSpacing = characterSpacing;
    format.wordSpacing = wordSpacing;
    format.lineSpacing = lineSpacing;
    format.paragraphSpacing = paragraphSpacing;
    layout.Set(text, format);
    formatKnown = true;
    return layout;
}

TextLayout& Label::LaidOut(const Area& area) const
{
    TextLayout& shaped = Shaped();
    shaped.Arrange(area.low, area.Size());
    return shaped;
}

glm::vec2 Label::PreferredSize(float width) const
{
    return Shaped().PreferredSize(width);
}

SizeWish Label::Wish(int axis, float width) const
{
    // As wide as its longest line; in a narrower place it breaks lines, shrinks or is cut.
    if (axis == 0)
    {
        float wanted = PreferredSize(std::numeric_limits<float>::infinity()).x;
        return {wrap || smallestSize > 0 || overflow != TextOverflow::Overflow ? 0 : wanted, wanted, 0};
    }
    float wanted = PreferredSize(width).y;
    return {wanted, wanted, 0};
}
