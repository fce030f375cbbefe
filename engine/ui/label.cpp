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
    c.Field("font", &Label::fontName);
    c.Field("size", &TextFormat::size);
    c.Field("smallestSize", &TextFormat::smallestSize);
    c.Field("bold", &TextFormat::bold);
    c.Field("italic", &TextFormat::italic);
    c.Field("markup", &TextFormat::markup);
    c.Field("wrap", &TextFormat::wrap);
    c.Field("overflow", &TextFormat::overflow);
    c.Field("align", &TextFormat::align);
    c.Field("verticalAlign", &TextFormat::verticalAlign);
    c.Field("direction", &TextFormat::direction);
    c.Field("characterSpacing", &TextFormat::characterSpacing);
    c.Field("equalDigits", &TextFormat::equalDigits);
    c.Field("wordSpacing", &TextFormat::wordSpacing);
    c.Field("lineSpacing", &TextFormat::lineSpacing);
    c.Field("paragraphSpacing", &TextFormat::paragraphSpacing);
    c.Field("style", &Label::style);
    c.Field("capitals", &Label::capitals);
}

Label::Label()
{
    size = 24;
    align = TextAlign::Start;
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
    const glm::u8vec4 letterColor(glm::round(glm::clamp(glm::vec3(color), 0.0f, 1.0f) * 255.0f), 255);
    if (isShaped && letterColor == shapedColor)
        return layout;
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
    float wanted = PreferredSize(width).y;
    return {wanted, wanted, 0};
}
