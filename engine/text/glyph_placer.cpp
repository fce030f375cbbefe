/*
 * Lays a shaped text out in a box: it picks a font size, breaks the text into lines and writes the
 * places of characters and the quads of glyphs into the TextInfo. Lines are measured in ems, so
 * the box is divided by the font size to compare, and advances are multiplied by it to place.
 * Control goes from lines down to clusters, and a cluster with a picture ends as four vertices in
 * the mesh of its atlas page. Font size and colours must be set before the first line is placed,
 * because the later steps read them.
 */
#include "engine/text/glyph_placer.h"

#include "engine/text/font_file.h"
#include "engine/text/shaped_text.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_lines.h"

#include <algorithm>

namespace
{
class GlyphPlacer
{
public:
    GlyphPlacer(TextInfo& info, const ShapedText& text, const TextFormat& format, glm::vec2 corner, glm::vec2 box)
        : info(info), text(text), format(format), corner(corner), box(box)
    {
    }

    void Place()
    {
        const ParsedMarkup& marked = text.Text();
        info = {};
        info.characters.resize(marked.characters.size());
        for (std::size_t i = 0; i < info.characters.size(); ++i)
        {
            info.characters[i].code = marked.characters[i];
            info.characters[i].byte = marked.bytes[i];
        }
        // This comes before any quad is made, as PlaceCluster copies the characters' colours into
        // the meshes.
        ColorGlyphs(info, text, format);

        info.fontSize = FittingSize();
        TextLines broken = Break(info.fontSize);
        // There must be at least one line, since lines[0] is read without asking.
        const std::vector<MeasuredLine>& lines = broken.lines;

        float room = box.y / info.fontSize + fitTolerance;
        float height = lines[0].ascent + lines[0].descent; // the first line always shows: boxes are often drawn tight
        std::size_t shown = 1;
        for (; shown < lines.size(); ++shown)
        {
            float higher = height + lines[shown - 1].gap + lines[shown].ascent + lines[shown].descent;
            if (higher > room)
                RecordOverflow(lines[shown].first);
            // With Overflow the loop runs to the end: all lines are shown, yet the first one
            // without room is still recorded.
            if (higher > room && format.overflow != TextOverflow::Overflow)
                break;
            height = higher;
        }

        // A box 100 high with 2.4 ems of text at size 20 leaves 52, so Middle lowers the top by
        // 26. The value is negative when the text is higher than the box, and Middle then lets it
        // stick out evenly above and below.
        float spare = box.y - height * info.fontSize;
        float top = corner.y + box.y;
        if (format.verticalAlign == TextVerticalAlign::Middle)
            top -= spare / 2;
        else if (format.verticalAlign == TextVerticalAlign::Bottom)
            top -= spare;
        for (std::size_t i = 0; i < shown; ++i)
        {
            const MeasuredLine& line = lines[i];
            // Only the last line shown is told that lines were left out, so that it can end in
            // dots.
            PlaceLine(line, top - line.ascent * info.fontSize, i + 1 == shown && shown < lines.size());
            top -= (line.ascent + line.descent + line.gap) * info.fontSize;
        }
    }

private:
    TextLines Break(float size) const
    {
        return BreakLines(text, format, format.wrap ? box.x / size : std::numeric_limits<float>::infinity());
    }

    // The largest size between the format's two that leaves the text inside of the box.
    float FittingSize() const
    {
        auto fits = [&](float size)
        {
            TextLines lines = Break(size);
            return !lines.breaksWords && lines.width <= box.x / size + fitTolerance &&
                   lines.height <= box.y / size + fitTolerance;
        };
        // The search runs only when the smallest size lies between zero and the full size, and the
        // full size itself does not fit.
        if (format.smallestSize <= 0 || format.smallestSize >= format.size || fits(format.size))
            return format.size;
        float small = format.smallestSize;
        float large = format.size;
        for (int i = 0; i < 8; ++i)
        {
            // `large` stays a size that failed, `small` one that fits or the smallest allowed,
            // which is returned even if nothing fits. Eight halvings narrow 10 to 20 down to a gap
            // of about 0.04.
            float middle = (small + large) / 2;
            (fits(middle) ? small : large) = middle;
        }
        return small;
    }

    void RecordOverflow(int cluster)
    {
        int character = text.Clusters()[cluster].firstCharacter;
        // Calls do not come in text order: Place records a line that is too low before PlaceLine
        // finds one above it that is too wide. So the earliest character has to be kept.
        if (info.firstOverflowing < 0 || character < info.firstOverflowing)
            info.firstOverflowing = character;
    }

    // What of a line is shown, in reading order, dots included. Notes what has no room.
    std::vector<TextCluster> VisibleClusters(const MeasuredLine& line, bool textGoesOn)
    {
        auto first = text.Clusters().begin() + line.first;
        std::vector<TextCluster> shown(first, text.Clusters().begin() + line.end);
        float room = box.x / info.fontSize + fitTolerance;
        // A line of a single cluster does not count as too long, so it is not cut for its width
        // alone.
        bool isTooLong = line.width > room && line.end - line.first > 1;
        if (isTooLong)
        {
            float used = 0;
            auto outside =
                std::ranges::find_if(shown, [&](const TextCluster& p) { return (used += p.advance) > room; });
            RecordOverflow(line.first + int(outside - shown.begin()));
        }
        if (format.overflow == TextOverflow::Overflow || (!isTooLong && !textGoesOn))
            return shown;

        const TextCluster& dots = text.Ellipsis();
        float used = dots.advance;
        for (const TextCluster& cluster : shown)
            used += cluster.advance;
        // Spaces go even when there is room, so that the dots follow a letter. With room for 5,
        // six clusters of 1 and dots of 1, `used` falls from 7 to 5 and four clusters stay. Dots
        // that are too wide by themselves still remain, alone.
        while (!shown.empty() && (shown.back().isSpace || used > room))
        {
            used -= shown.back().advance;
            shown.pop_back();
        }
        // The dots take the place of the first character that is left out.
        if (dots.glyphCount > 0)
        {
            // This reads the text's own clusters, not the shortened copy. If nothing was removed
            // it is the cluster just after the line, which is there because `textGoesOn` means
            // that more lines follow.
            const TextCluster& leftOut = first[std::ptrdiff_t(shown.size())];
            shown.push_back(dots);
            shown.back().firstCharacter = leftOut.firstCharacter;
            shown.back().analysis.bidiLevel = shown.back().analysis.paragraphLevel = leftOut.analysis.paragraphLevel;
        }
        return shown;
    }

    void PlaceLine(const MeasuredLine& line, float baseline, bool textGoesOn)
    {
        std::vector<TextCluster> shown = VisibleClusters(line, textGoesOn);
        bool isRightToLeft =
            shown.empty() ? format.direction == TextDirection::RightToLeft : shown[0].analysis.paragraphLevel % 2 == 1;

        // Spaces at the end hang over the edge, on the side where reading ends.
        float hanging = 0;
        float width = 0;
        std::size_t end = shown.size();
        for (; end > 0 && shown[end - 1].isSpace; --end)
        {
            // At the paragraph's level the spaces move to the end of reading; at their own they
            // could stay beside a word of the other direction.
            shown[end - 1].analysis.bidiLevel = shown[end - 1].analysis.paragraphLevel;
            hanging += shown[end - 1].advance * info.fontSize;
        }
        for (std::size_t i = 0; i < end; ++i)
            width += shown[i].advance * info.fontSize;

        float left = corner.x;
        if (format.align == TextAlign::Center)
            left += (box.x - width) / 2;
        else if (format.align == TextAlign::Right || isRightToLeft)
            left += box.x - width;

        // Each line starts where the one before ended, so lines must be placed in order.
        // Characters cut off by the dots still belong to their line.
        int first = info.lines.empty() ? 0 : info.lines.back().firstCharacter + info.lines.back().characterCount;
        int after = line.end < int(text.Clusters().size()) ? text.Clusters()[line.end].firstCharacter
                                                           : int(info.characters.size());
        for (int i = first; i < after; ++i)
            info.characters[i].line = int(info.lines.size());
        info.lines.push_back({first, after - first, left, width, baseline});

        // In a right-to-left line the hanging spaces are the leftmost clusters. With `left` at 60
        // and 5 of hanging spaces the pen starts at 55, and the first letter lands on 60.
        float pen = isRightToLeft ? left - hanging : left;
        for (const TextCluster& cluster : InVisualOrder(std::move(shown)))
        {
            PlaceCluster(cluster, {pen, baseline});
            pen += cluster.advance * info.fontSize;
        }
    }

    static std::vector<TextCluster> InVisualOrder(std::vector<TextCluster> line)
    {
        if (std::ranges::all_of(line, [](const TextCluster& cluster) { return cluster.analysis.bidiLevel == 0; }))
            return line;
        std::vector<std::uint8_t> levels;
        for (const TextCluster& cluster : line)
            levels.push_back(cluster.analysis.bidiLevel);
        std::vector<TextCluster> ordered;
        for (int i : ReorderVisually(levels))
            ordered.push_back(line[i]);
        return ordered;
    }

    void PlaceCluster(const TextCluster& cluster, glm::vec2 pen)
    {
        // A ligature's characters share its width.
        float step = cluster.advance * info.fontSize / float(cluster.characterCount);
        bool isRightToLeft = cluster.analysis.bidiLevel % 2;
        // Right-to-left clusters are read from their right edge, so `start` is greater than `end`.
        // Two characters sharing a width of 12 at pen 100 get 100 to 106 and 106 to 112, or else
        // 112 to 106 and 106 to 100.
        float edge = isRightToLeft ? pen.x + cluster.advance * info.fontSize : pen.x;
        for (int i = 0; i < cluster.characterCount; ++i)
        {
            TextCharacter& character = info.characters[cluster.firstCharacter + i];
            character.start = edge;
            character.end = edge += isRightToLeft ? -step : step;
        }
        if (cluster.glyphCount == 0)
            return;

        Glyph picture = GlyphAtlas::Find(*cluster.face->file, text.Glyphs(cluster));
        if (!picture.page)
            return;
        float size = cluster.scale * cluster.face->scale * info.fontSize;
        pen.y += cluster.face->baselineShift * cluster.scale * info.fontSize;
        glm::vec2 low = pen + picture.low * size;
        glm::vec2 high = pen + picture.high * size;

        // The one picture of a cluster is credited to its first character; the others of a
        // ligature get edges but no quad.
        TextCharacter& character = info.characters[cluster.firstCharacter];
        character.visible = true;
        character.corners = {glm::vec3(low, 0), {low.x, high.y, 0}, {high, 0}, {high.x, low.y, 0}};
        character.mesh = MeshFor(*picture.page);
        TextMesh& mesh = info.meshes[character.mesh];
        character.firstVertex = int(mesh.positions.size());
        mesh.positions.insert(mesh.positions.end(), character.corners.begin(), character.corners.end());
        mesh.colors.insert(mesh.colors.end(), 4, character.color);
        mesh.uvs.insert(
            mesh.uvs.end(),
            {picture.uvLow, {picture.uvLow.x, picture.uvHigh.y}, picture.uvHigh, {picture.uvHigh.x, picture.uvLow.y}});
    }

    int MeshFor(GlyphPage& page)
    {
        auto mesh = std::ranges::find_if(info.meshes, [&](const TextMesh& m) { return m.page.get() == &page; });
        // The mesh shares ownership of the page, which keeps the page as it is while the text
        // lives. Inserting may move the meshes, so callers get an index and not a reference.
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

void PlaceGlyphs(TextInfo& info, const ShapedText& text, const TextFormat& format, glm::vec2 corner, glm::vec2 box)
{
    GlyphPlacer(info, text, format, corner, box).Place();
}

// Only the characters are changed here. Quads that were already made keep the colours they were
// given.
void ColorGlyphs(TextInfo& info, const ShapedText& text, const TextFormat& format)
{
    const ParsedMarkup& marked = text.Text();
    for (std::size_t i = 0; i < info.characters.size(); ++i)
    {
        const std::optional<glm::u8vec4>& own = marked.styles[marked.styleOf[i]].color;
        glm::u8vec4 color = own.value_or(format.color);
        // The format's alpha fades tagged colours too: 128 under a format alpha of 128 gives 128 *
        // 128 / 255 = 64. Without a tag the format's colour is taken whole, so its alpha must not
        // be applied twice.
        if (own)
            color.a = std::uint8_t(color.a * format.color.a / 255);
        info.characters[i].color = color;
    }
}
