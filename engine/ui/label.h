#pragma once

#include "engine/text/text_layout.h"
#include "engine/ui/graphic.h"

// A text in a rectangle.
//     "Label": { "text": "Level up", "font": "heading", "size": 28, "align": "Center" }
// It has all fields of a TextFormat: call OnFieldsChanged after a change to one of them.
// Effects read Info() and write into Meshes(), each frame anew; what they write is drawn until the text is laid out
// again.
class Label final : public Graphic, public TextFormat
{
public:
    static void Describe(Class<Label>& c);
    Label();

    using Graphic::color; // of letters without a tag that gives them their own
    GlyphStyle style;     // outline and shadow
    bool capitals = false;

    const std::string& Text() const { return text; }
    void SetText(std::string newText);
    const std::string& Font() const { return fontName; }
    void SetFont(std::string name); // of content/theme.json: "heading", "heading:zh-Hant"
    float FontSize() const { return size; }
    void SetFontSize(float newSize);

    // Laid out when asked, also where it is switched off.
    const TextInfo& Info() const { return LaidOut(GetRect().LocalArea()).Info(); }
    std::vector<TextMesh>& Meshes() { return LaidOut(GetRect().LocalArea()).Meshes(); }
    void ResetMeshes() { layout.ResetMeshes(); } // takes back what effects wrote
    glm::vec2 Caret(int character) const { return LaidOut(GetRect().LocalArea()).Caret(character); }
    glm::vec2 PreferredSize(float width) const; // in lines of at most this width

    TextLayout& LaidOut(const Area& area) const;

    LayoutSize Measure(int axis, float width) const override;
    Area DrawnArea(const Area& area) const override;
    void Draw(GraphicPainter& painter, const Area& area) const override { painter.Draw(*this, area); }
    void OnFieldsChanged() override;

private:
    using TextFormat::font; // goes by its name
    TextLayout& Shaped() const;
    std::shared_ptr<const ::Font> LoadFont() const;

    std::string text;
    std::string fontName;
    mutable TextLayout layout;
    mutable bool isShaped = false;
    mutable glm::u8vec4 shapedColor{0};
};
