#pragma once

#include "engine/text/text_layout.h"
#include "engine/ui/graphic.h"

// A text in a rectangle.
//     "Label": { "text": "Level up", "font": "heading", "size": 28, "align": "Center" }
// Effects read Info() and write into Meshes(), each frame anew; what they write is drawn until the text is laid out
// again.
class Label final : public Graphic
{
public:
    static void Describe(Class<Label>& c);

    const std::string& Text() const { return text; }
    void SetText(std::string newText);
    const std::string& Font() const { return font; }
    void SetFont(std::string name); // "text", "heading", "text:zh-Hant"
    float FontSize() const { return size; }
    void SetFontSize(float newSize);

    // After a change to one of these: OnFieldsChanged.
    float smallestSize = 0; // a text that doesn't fit shrinks down to this; 0 keeps the size
    bool bold = false;
    bool italic = false;
    bool markup = true; // <b> <i> <color=#RRGGBBAA> <size=40>
    bool wrap = true;
    TextOverflow overflow = TextOverflow::Overflow;
    TextAlign align = TextAlign::Start; // right for those who read from there
    TextVerticalAlign verticalAlign = TextVerticalAlign::Middle;
    TextDirection direction = TextDirection::Automatic;
    float characterSpacing = 0; // all four in hundredths of an em
    float wordSpacing = 0;
    float lineSpacing = 0;
    float paragraphSpacing = 0;

    GlyphStyle style; // outline and shadow

    // Laid out when asked, also where it is switched off.
    const TextInfo& Info() const { return LaidOut(GetRect().LocalArea()).Info(); }
    std::vector<TextMesh>& Meshes() { return LaidOut(GetRect().LocalArea()).Meshes(); }
    void ResetMeshes() { layout.ResetMeshes(); } // takes back what effects wrote
    glm::vec2 Caret(int character) const { return LaidOut(GetRect().LocalArea()).Caret(character); }
    glm::vec2 PreferredSize(float width) const; // in lines of at most this width

    TextLayout& LaidOut(const Area& area) const;

    SizeWish Wish(int axis, float width) const override;
    void Show(GraphicPainter& painter, const Area& area) const override { painter.Draw(*this, area); }
    void OnFieldsChanged() override;

private:
    TextLayout& Shaped() const;
    void LoadFont() const;

    std::string text;
    std::string font = "text";
    float size = 24;
    mutable TextLayout layout;
    mutable TextFormat format;
    mutable std::string loadedFont;
    mutable bool formatKnown = false;
};
