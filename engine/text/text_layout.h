#pragma once

#include "engine/text/font.h"
#include "engine/text/text_analysis.h"

#include <array>
#include <glm/gtc/type_precision.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct GlyphPage;
class ShapedText;

// Overflow shows everything, also outside of the box.
ENUM(TextOverflow, Overflow, Ellipsis, Truncate);

// Left is where reading starts: in Arabic that is the right.
ENUM(TextAlign, Left, Center, Right);

ENUM(TextVerticalAlign, Top, Middle, Bottom);

struct TextFormat
{
    std::shared_ptr<const Font> font;
    float size = 36;
    float smallestSize = 0; // a text that doesn't fit shrinks down to this; 0 keeps the size
    glm::u8vec4 color{255};
    bool bold = false;
    bool italic = false;
    bool markup = true; // <b> <i> <color=#RRGGBBAA> <size=40> <size=80%>, each with its </…>
    bool wrap = true;
    TextOverflow overflow = TextOverflow::Overflow;
    TextAlign align = TextAlign::Left;
    TextVerticalAlign verticalAlign = TextVerticalAlign::Top;
    TextDirection direction = TextDirection::Automatic;
    bool equalDigits = false;   // each as wide as a 0, so that a running number doesn't tremble
    float characterSpacing = 0; // all four in hundredths of an em
    float wordSpacing = 0;
    float lineSpacing = 0;
    float paragraphSpacing = 0;

    bool operator==(const TextFormat&) const = default;
};

// A UTF-16 unit of the text, spaces and line breaks included, tags not. What is drawn as one (a letter with its marks,
// an Arabic ligature) belongs to its first character; the others of it are not visible.
struct TextCharacter
{
    char16_t code = 0;
    bool visible = false;
    int mesh = 0;                       // the mesh that holds its four vertices,
    int firstVertex = 0;                // and the first of them there
    std::array<glm::vec3, 4> corners{}; // as laid out: bottom-left, top-left, top-right, bottom-right
    glm::u8vec4 color{255};
    int line = 0;
    int byte = 0;    // where it starts in the text that was set
    float start = 0; // where reading enters it and leaves it, from left to right or from right to left
    float end = 0;
};

// All letters on one page. Effects may write positions and colours.
struct TextMesh
{
    std::shared_ptr<GlyphPage> page;
    std::vector<glm::vec3> positions;
    std::vector<glm::u8vec4> colors;
    std::vector<glm::vec2> uvs;
};

struct TextLine
{
    int firstCharacter = 0;
    int characterCount = 0;
    float left = 0;
    float width = 0; // without the spaces at its end
    float baseline = 0;
};

// A laid-out text, in the space of its label; y goes up.
struct TextInfo
{
    std::vector<TextCharacter> characters; // in reading order
    std::vector<TextMesh> meshes;
    std::vector<TextLine> lines; // one at least
    float fontSize = 0;          // after shrinking
    int firstOverflowing = -1;   // the first character that has no room in the box, shown or not; -1 when all have
};

// Puts the letters of a text in their places. Costs nothing when nothing changed since the last call.
class TextLayout
{
public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    // The text is UTF-8; a broken byte shows as �. Returns whether something changed.
    bool Set(std::string_view text, const TextFormat& format);

    // Fills a box, given by its bottom-left corner and its size. Returns whether the letters moved.
    bool Arrange(glm::vec2 corner, glm::vec2 size);

    // The room that the text would like, at its full size and in lines of at most this width.
    glm::vec2 PreferredSize(float width = std::numeric_limits<float>::infinity()) const;

    const TextInfo& Info() const { return info; }
    std::vector<TextMesh>& Meshes() { return info.meshes; }

    // Takes back what effects wrote.
    void ResetMeshes();

    // Where a caret stands on the baseline before this character; their count is the end of the text.
    glm::vec2 Caret(int character) const;

private:
    void ResetColors();

    std::string text;
    TextFormat format;
    std::unique_ptr<const ShapedText> shaped;
    TextInfo info;
    glm::vec2 boxCorner{0};
    glm::vec2 boxSize{0};
    bool isArranged = false;
};
