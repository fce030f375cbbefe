/*
 * Fills a TextInfo with the characters, lines and textured quads of a text in a box. A run empties
 * the result, settles the font size, decides how many lines the height allows and places those
 * from top to bottom. Within a line, pieces are trimmed and measured in reading order and only
 * then sorted from left to right, because dots and hanging spaces depend on where reading ends.
 * The earliest character without room is gathered along the way from both the height and the width
 * checks.
 */
#include "engine/text/letter_placer.h"

#include "engine/text/font_file.h"
#include "engine/text/shaped_text.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_lines.h"

#include <algorithm>

namespace
{
class LetterPlacer
{
public:
    LetterPlacer(TextInfo& info, const ShapedText& text, const TextFormat& format, glm::vec2 corner, glm::vec2 box)
        : info(info), text(text), format(format), corner(corner), box(box)
    {
    }

    void Place()
    {
        const MarkedText& marked = text.Text();
        // Lines and meshes are appended to later and `firstOverflowing` keeps the lowest value, so
        // anything left from an earlier run would mix with the new one.
        info = {};
        info.characters.resize(marked.characters.size());
        for (std::size_t i = 0; i < info.characters.size(); ++i)
        {
            info.characters[i].code = marked.characters[i];
            info.characters[i].byte = marked.bytes[i];
        }
        // PlacePiece reads these colours when it fills the meshes, so they have to be there first.
        ColorLetters(info, text, format);

        info.fontSize = FittingSize();
        TextLines broken = Break(info.fontSize);
        const std::vector<LineOfPieces>& lines = broken.lines;

        // The box is turned into ems to compare with the measured lines: 60 high at size 20 is
        // room for 3, plus the slack.
        float room = box.y / info.fontSize + textSlack;
        float height = lines[0].ascent + lines[0].descent; // the first line always shows: boxes are often drawn tight
        std::size_t shown = 1;
        for (; shown < lines.size(); ++shown)
        {
            // The gap counts only between lines. Two lines of ascent 0.8 and descent 0.2 with a
            // gap of 0.1 need 2.1 ems, not 2.2.
            float higher = height + lines[shown - 1].gap + lines[shown].ascent + lines[shown].descent;
            if (higher > room)
                NoteOverflow(lines[shown].first);
            if (higher > room && format.overflow != TextOverflow::Overflow)
                break;
            height = higher;
        }

        // Uses the height of the lines that are shown, so text that was cut short is aligned by
        // what remains of it.
        float spare = box.y - height * info.fontSize;
        float top = corner.y + box.y;
        if (format.verticalAlign == TextVerticalAlign::Middle)
            top -= spare / 2;
        else if (format.verticalAlign == TextVerticalAlign::Bottom)
            top -= spare;
        for (std::size_t i = 0; i < shown; ++i)
        {
            const LineOfPieces& line = lines[i];
            // The baseline lies one ascent below the top of the line. The last argument is true
            // just for the last line shown when others were dropped.
            PlaceLine(line, top - line.ascent * info.fontSize, i + 1 == shown && shown < lines.size());
            top -= (line.ascent + line.descent + line.gap) * info.fontSize;
        }
    }

private:
    TextLines Break(float size) const
    {
        // Without wrapping the width has no limit, so width alone breaks no line.
        return BreakLines(text, format, format.wrap ? box.x / size : std::numeric_limits<float>::infinity());
    }

    // The largest size between the format's two that leaves the text inside of the box.
    float FittingSize() const
    {
        auto fits = [&](float size)
        {
            TextLines lines = Break(size);
            // A size at which words must be cut is refused even if the pieces would fit, so the
            // text shrinks before its words are split.
            return !lines.cutsWords && lines.width <= box.x / size + textSlack &&
                   lines.height <= box.y / size + textSlack;
        };
        if (format.smallestSize <= 0 || format.smallestSize >= format.size || fits(format.size))
            return format.size;
        float small = format.smallestSize;
        float large = format.size;
        for (int i = 0; i < 8; ++i)
        {
            // Halving relies on smaller sizes fitting whenever a larger one does. Between 12 and
            // 36 it tries 24 first, then 18 or 30. `small` moves only to sizes that passed, so the
            // result fits unless even the smallest size does not.
            float middle = (small + large) / 2;
            (fits(middle) ? small : large) = middle;
        }
        return small;
    }

    void NoteOverflow(int piece)
    {
        int character = text.Pieces()[piece].firstCharacter;
        // A negative value means that nothing has overflowed yet.
        if (info.firstOverflowing < 0 || character < info.firstOverflowing)
            info.firstOverflowing = character;
    }

    // What of a line is shown, in reading order, dots included. Notes what has no room.
    std::vector<TextPiece> ShownPieces(const LineOfPieces& line, bool textGoesOn)
    {
        auto first = text.Pieces().begin() + line.first;
        // A copy, because the dots are added to it and PlaceLine changes the levels of its spaces.
        std::vector<TextPiece> shown(first, text.Pieces().begin() + line.end);
        float room = box.x / info.fontSize + textSlack;
        bool isTooLong = line.width > room && line.end - line.first > 1;
        if (isTooLong)
        {
            float used = 0;
            // The test adds up advances as it goes, so it depends on the pieces being visited in
            // order. With advances of 2 and room for 5, the sum passes the room at the third
            // piece, and that one is noted.
            auto outside = std::ranges::find_if(shown, [&](const TextPiece& p) { return (used += p.advance) > room; });
            NoteOverflow(line.first + int(outside - shown.begin()));
        }
        // Overflow is noted above even when the line is then shown whole.
        if (format.overflow == TextOverflow::Overflow || (!isTooLong && !textGoesOn))
            return shown;

        const TextPiece& dots = text.Ellipsis();
        // The dots are counted from the start, so the loop below frees room for them as well.
        float used = dots.advance;
        for (const TextPiece& piece : shown)
            used += piece.advance;
        while (!shown.empty() && (shown.back().isSpace || used > room))
        {
            used -= shown.back().advance;
            shown.pop_back();
        }
        // The dots take the place of the first character that is left out.
        if (dots.partCount > 0)
        {
            // `first` still points into the whole text, so the index finds the piece that was
            // removed last or, if none was, the one after the line.
            const TextPiece& leftOut = first[std::ptrdiff_t(shown.size())];
            shown.push_back(dots);
            shown.back().firstCharacter = leftOut.firstCharacter;
            // With the paragraph's level the dots stand where reading ends, even behind a word
            // that runs the other way.
            shown.back().rule.level = shown.back().rule.paragraphLevel = leftOut.rule.paragraphLevel;
        }
        return shown;
    }

    void PlaceLine(const LineOfPieces& line, float baseline, bool textGoesOn)
    {
        std::vector<TextPiece> shown = ShownPieces(line, textGoesOn);
        bool isRightToLeft =
            shown.empty() ? format.direction == TextDirection::RightToLeft : shown[0].rule.paragraphLevel % 2 == 1;

        // Spaces at the end hang over the edge, on the side where reading ends.
        float hanging = 0;
        float width = 0;
        std::size_t end = shown.size();
        for (; end > 0 && shown[end - 1].isSpace; --end)
        {
            // Sorting then puts these spaces at the outer end of the line, where `hanging` has
            // allowed for them.
            shown[end - 1].rule.level = shown[end - 1].rule.paragraphLevel;
            hanging += shown[end - 1].advance * info.fontSize;
        }
        for (std::size_t i = 0; i < end; ++i)
            width += shown[i].advance * info.fontSize;

        // `width` leaves out the hanging spaces, so they do not shift the text: a line of 80
        // centred in 100 starts 10 from the corner. Start follows the line's own direction and
        // puts a right-to-left line at the right edge.
        float left = corner.x;
        if (format.align == TextAlign::Center)
            left += (box.x - width) / 2;
        else if (format.align == TextAlign::Right || (format.align == TextAlign::Start && isRightToLeft))
            left += box.x - width;

        int first = info.lines.empty() ? 0 : info.lines.back().firstCharacter + info.lines.back().characterCount;
        // The range runs up to the first character of the next line, so characters whose pieces
        // gave way to dots are counted here too.
        int after =
            line.end < int(text.Pieces().size()) ? text.Pieces()[line.end].firstCharacter : int(info.characters.size());
        for (int i = first; i < after; ++i)
            info.characters[i].line = int(info.lines.size());
        info.lines.push_back({first, after - first, left, width, baseline});

        float pen = isRightToLeft ? left - hanging : left;
        for (const TextPiece& piece : FromLeft(std::move(shown)))
        {
            PlacePiece(piece, {pen, baseline});
            pen += piece.advance * info.fontSize;
        }
    }

    static std::vector<TextPiece> FromLeft(std::vector<TextPiece> line)
    {
        // When all levels are 0, reading order is already the order from the left.
        if (std::ranges::all_of(line, [](const TextPiece& piece) { return piece.rule.level == 0; }))
            return line;
        std::vector<std::uint8_t> levels;
        for (const TextPiece& piece : line)
            levels.push_back(piece.rule.level);
        std::vector<TextPiece> ordered;
        for (int i : OrderFromLeft(levels))
            ordered.push_back(line[i]);
        return ordered;
    }

    void PlacePiece(const TextPiece& piece, glm::vec2 pen)
    {
        // A ligature's characters share its width.
        float step = piece.advance * info.fontSize / float(piece.characterCount);
        bool isRightToLeft = piece.rule.level % 2;
        float edge = isRightToLeft ? pen.x + piece.advance * info.fontSize : pen.x;
        for (int i = 0; i < piece.characterCount; ++i)
        {
            TextCharacter& character = info.characters[piece.firstCharacter + i];
            character.start = edge;
            character.end = edge += isRightToLeft ? -step : step;
        }
        // The edges are set before this, so a piece that draws nothing still has its place in the
        // line.
        if (piece.partCount == 0)
            return;

        Glyph glyph = GlyphAtlas::Find(*piece.face->file, text.Parts(piece));
        if (!glyph.page)
            return;
        // The picture's corners are in ems, and this makes them lengths in the box: the piece's
        // own scale, its face's scale and the font size multiply.
        float size = piece.scale * piece.face->scale * info.fontSize;
        pen.y += piece.face->rise * piece.scale * info.fontSize;
        glm::vec2 low = pen + glyph.low * size;
        glm::vec2 high = pen + glyph.high * size;

        TextCharacter& character = info.characters[piece.firstCharacter];
        character.visible = true;
        // Corners go bottom left, top left, top right, bottom right. The texture coordinates below
        // must keep the same order.
        character.corners = {glm::vec3(low, 0), {low.x, high.y, 0}, {high, 0}, {high.x, low.y, 0}};
        character.mesh = MeshFor(*glyph.page);
        TextMesh& mesh = info.meshes[character.mesh];
        // Taken before the four corners are added, so it is the index of the first of them.
        character.firstVertex = int(mesh.positions.size());
        mesh.positions.insert(mesh.positions.end(), character.corners.begin(), character.corners.end());
        mesh.colors.insert(mesh.colors.end(), 4, character.color);
        mesh.uvs.insert(mesh.uvs.end(),
                        {glyph.uvLow, {glyph.uvLow.x, glyph.uvHigh.y}, glyph.uvHigh, {glyph.uvHigh.x, glyph.uvLow.y}});
    }

    int MeshFor(GlyphPage& page)
    {
        auto mesh = std::ranges::find_if(info.meshes, [&](const TextMesh& m) { return m.page.get() == &page; });
        // A page gets its mesh when its first glyph is placed. The page must already be owned by a
        // shared_ptr for shared_from_this to work.
        if (mesh == info.meshes.end())
            mesh = info.meshes.insert(mesh, TextMesh{page.shared_from_this(), {}, {}, {}});
        return int(mesh - info.meshes.begin());
    }

    TextInfo& info;
    const ShapedText& text;
    const TextFormat& format;
    glm::vec2 corner;
    glm::vec2 box;
};
} // namespace

void PlaceLetters(TextInfo& info, const ShapedText& text, const TextFormat& format, glm::vec2 corner, glm::vec2 box)
{
    LetterPlacer(info, text, format, corner, box).Place();
}

// Goes by `styleOf`, so `info` must hold no more characters than the marked text.
void ColorLetters(TextInfo& info, const ShapedText& text, const TextFormat& format)
{
    const MarkedText& marked = text.Text();
    for (std::size_t i = 0; i < info.characters.size(); ++i)
    {
        const std::optional<glm::u8vec4>& own = marked.styles[marked.styleOf[i]].color;
        glm::u8vec4 color = own.value_or(format.color);
        // A tag sets its own alpha, which is scaled by the format's: 200 under 51 becomes 40. The
        // product is worked out as an int, so it does not overflow a byte.
        if (own)
            color.a = std::uint8_t(color.a * format.color.a / 255);
        info.characters[i].color = color;
    }
}
