#pragma once

#include "engine/core/enum_names.h"
#include "engine/text/font.h"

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

// Start is where reading starts: right in Arabic.
ENUM(TextAlign, Left, Center, Right, Start);

ENUM(TextVerticalAlign, Top, Middle, Bottom);

// Automatic: each paragraph as its first letter asks.
ENUM(TextDirection, Automatic, LeftToRight, RightToLeft);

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
    float characterSpacing = 0; // all four in hundredths of an em
    float wordSpacing = 0;
    float lineSpacing = 0;
    float paragraphSpacing = 0;

    bool operator==(const TextFormat&) const = default;
};

// A character of the text, spaces and line breaks included, tags not. What is drawn as one piece (a Thai letter with
// its marks, an Arabic ligature) belongs to its first character; the others of the piece are not visible.
struct TextCharacter
{
    char32_t code = 0;
    int sourceByte = 0; // where it stands in the text that was set
    int line = 0;
    bool visible = false;
    int mesh = 0;        // the mesh that holds its four corners,
    int firstVertex = 0; // and the first of them there
    glm::u8vec4 color{255};
    std::array<glm::vec3, 4> corners{}; // as laid out: bottom-left, top-left, top-right, bottom-right
};

// All letters that share a page. Effects may write positions and colours; four vertices make a letter.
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

// A laid-out text.
struct TextInfo
{
    std::vector<TextCharacter> characters; // in reading order
    std::vector<TextMesh> meshes;
    std::vector<TextLine> lines;
    float fontSize = 0; // after shrinking
    float width = 0;
    float height = 0;
    int firstOverflowing = -1; // the first character outside of the box, shown or not; -1 when all fit
};

// Turns a text into letters in their places. Set and Arrange do nothing when nothing changed since the last call.
class TextLayout
{
public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    // UTF-8; broken bytes show as �. Returns whether something changed.
    bool Set(std::string_view text, const TextFormat& format);

    // Places the letters in a box, given by its bottom-left corner in the space of the label (y goes up).
    // Returns whether the meshes are new.
    bool Arrange(glm::vec2 corner, glm::vec2 size);

    // What the text takes when it may: at its full size, wrapped at this width.
    glm::vec2 PreferredSize(float width = std::numeric_limits<float>::infinity()) const;

    const TextInfo& Info() const { return info; }
    std::vector<TextMesh>& Meshes() { return info.meshes; } // for effects

    // Takes back what effects wrote.
    void ResetMeshes();

    // Where a caret before this character stands, on the line's baseline; the count of characters gives the end.
    glm::vec2 Caret(int character) const;

private:
    std::unique_ptr<ShapedText> shaped;
    TextInfo info;
    glm::vec2 boxCorner{};
    glm::vec2 boxSize{};
    bool arranged = false;
};
