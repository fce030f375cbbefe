/*
 * Turns marked-up text into clusters, measured in ems and kept in reading order, with their glyphs
 * in one shared list. The constructor parses and analyzes, then walks the characters: a control
 * character gets a cluster of its own, and the rest is cut into runs that HarfBuzz can shape in
 * one go. Shape appends the glyphs and clusters of a run and has Measure finish the widths.
 * Clusters point to glyphs by index, so entries in the list must keep their places. The format
 * must carry a font.
 */
#include "engine/text/shaped_text.h"

#include "engine/text/font_file.h"
#include "engine/text/text_layout.h"

#include <algorithm>
#include <hb.h>
#include <memory>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

static hb_script_t ScriptOf(UChar32 character)
{
    return hb_unicode_script(hb_unicode_funcs_get_default(), hb_codepoint_t(character));
}

static bool IsShared(int script)
{
    return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED;
}

ShapedText::ShapedText(std::string_view source, const TextFormat& format)
{
    MarkupStyle base{format.bold, format.italic, 1, {}};
    text = ParseMarkup(source, base, format.size, format.markup);
    clusters.reserve(text.characters.size() + 1);
    glyphs.reserve(text.characters.size() + 1);

    if (format.overflow == TextOverflow::Ellipsis)
    {
        Run dots{0, 1, &format.font->FaceFor(u'…', format.bold, format.italic, nullptr), base, HB_SCRIPT_COMMON, false};
        Shape(u"…", dots, format);
        // Only the cluster is taken out. Its glyphs stay at the front of the list, where
        // firstGlyph still finds them.
        ellipsis = clusters.back();
        clusters.clear();
    }
    analysis = AnalyzeText(text.characters, format.direction);
    for (int at = 0; at < int(text.characters.size());)
    {
        if (u_iscntrl(text.characters[at]))
        {
            AddControl(at++);
            continue;
        }
        Run run = FindRun(at, format);
        Shape(text.characters, run, format);
        at = run.end;
    }
    for (TextCluster& cluster : clusters)
        cluster.analysis = analysis[cluster.firstCharacter];
}

void ShapedText::AddControl(int at)
{
    TextCluster cluster;
    cluster.firstCharacter = at;
    cluster.scale = text.styles[text.styleOf[at]].scale;
    cluster.isSpace = true;
    cluster.endsParagraph = text.characters[at] == u'\n';
    // A tab is one em wide at its tag's scale; other control characters take no room.
    cluster.advance = text.characters[at] == u'\t' ? cluster.scale : 0;
    clusters.push_back(cluster);
}

ShapedText::Run ShapedText::FindRun(int first, const TextFormat& format) const
{
    const std::u16string& characters = text.characters;
    Run run{
        first, first, nullptr, text.styles[text.styleOf[first]], HB_SCRIPT_COMMON, analysis[first].bidiLevel % 2 == 1};
    // run.end moves on only when a character is accepted, so a break leaves it at the first one
    // that doesn't fit. The first character meets no test, as run.face is still null; so a run is
    // never empty and the constructor's loop moves on.
    for (int next = first; next < int(characters.size()); run.end = next)
    {
        UChar32 character;
        U16_NEXT(characters.data(), next, int(characters.size()), character);
        const MarkupStyle& style = text.styles[text.styleOf[run.end]];
        hb_script_t script = ScriptOf(character);
        const Font::Face& face = format.font->FaceFor(char32_t(character), style.bold, style.italic, run.face);
        if (run.face)
        {
            // A mark stays with its letter, whatever tag stands between them.
            bool isMark = U_GET_GC_MASK(character) & U_GC_M_MASK;
            // Colour is not compared, so a colour tag inside a word doesn't cut its shaping.
            bool sameStyle =
                style.bold == run.style.bold && style.italic == run.style.italic && style.scale == run.style.scale;
            bool sameScript = IsShared(script) || IsShared(run.script) || script == run.script;
            if (u_iscntrl(character) || analysis[run.end].bidiLevel != analysis[first].bidiLevel || &face != run.face ||
                !sameScript || (!sameStyle && !isMark))
                break;
        }
        run.face = &face;
        // In "12 мая" the digits and the space join first, and м then makes the whole run
        // Cyrillic.
        if (!IsShared(script))
            run.script = script;
    }
    return run;
}

// Comes before Measure, while advances are still plain font units divided by unitsPerEm. With a 0
// of 600 units, a 1 of 400 moves right by 100 and takes 600; a digit wider than the 0 moves left.
void ShapedText::GiveDigitsEqualRoom(std::u16string_view characters, const Font::Face& face, std::span<TextCluster> row)
{
    hb_codepoint_t zero;
    if (!hb_font_get_nominal_glyph(face.file->shaper, U'0', &zero))
        return;
    const int room = hb_font_get_glyph_h_advance(face.file->shaper, zero);
    for (TextCluster& digit : row)
    {
        if (characters[digit.firstCharacter] < u'0' || characters[digit.firstCharacter] > u'9')
            continue;
        glyphs[digit.firstGlyph].x += (room - int(digit.advance * FontFile::unitsPerEm)) / 2;
        digit.advance = float(room) / FontFile::unitsPerEm;
    }
}

// Appends the clusters of a run. Letters are shaped with what stands around the run, so that Arabic stays joined.
void ShapedText::Shape(std::u16string_view characters, const Run& run, const TextFormat& format)
{
    static const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> owner(hb_buffer_create(),
                                                                                  hb_buffer_destroy);
    // Effects and reveals want each letter by itself.
    static constexpr hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                              HB_FEATURE_GLOBAL_END};
    hb_buffer_t* buffer = owner.get();
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text and the part to shape, so its cluster values are indices into
    // the whole text.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const std::uint16_t*>(characters.data()), int(characters.size()),
                        unsigned(run.first), run.end - run.first);
    hb_buffer_set_direction(buffer, run.isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    // A run such as "123" has no script of its own and is shaped as Latin.
    hb_buffer_set_script(buffer, IsShared(run.script) ? HB_SCRIPT_LATIN : hb_script_t(run.script));
    hb_buffer_set_language(buffer, hb_language_from_string(format.font->language.c_str(), -1));
    hb_shape(run.face->file->shaper, buffer, &noLigatures, 1);

    unsigned count;
    const hb_glyph_info_t* shapedGlyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    std::size_t firstCluster = clusters.size();
    int pen = 0;
    for (unsigned i = 0; i < count; ++i)
    {
        if (i == 0 || shapedGlyphs[i].cluster != shapedGlyphs[i - 1].cluster)
        {
            clusters.emplace_back();
            clusters.back().firstCharacter = int(shapedGlyphs[i].cluster);
            clusters.back().firstGlyph = int(glyphs.size());
            // Glyph places count from the start of their cluster, so that a cluster can be moved
            // as one.
            pen = 0;
        }
        TextCluster& cluster = clusters.back();
        glyphs.push_back({shapedGlyphs[i].codepoint, pen + places[i].x_offset, places[i].y_offset});
        ++cluster.glyphCount;
        pen += places[i].x_advance;
        cluster.advance = float(pen) / FontFile::unitsPerEm;
    }
    if (format.equalDigits)
        GiveDigitsEqualRoom(characters, *run.face, std::span(clusters).subspan(firstCluster));
    // HarfBuzz gives right-to-left glyphs from left to right; turning the clusters round restores
    // reading order. The glyphs stay where they are.
    if (run.isRightToLeft)
        std::reverse(clusters.begin() + std::ptrdiff_t(firstCluster), clusters.end());

    // Counting back from the end needs rising firstCharacter, so it follows the reversal. Clusters
    // at 4, 6 and 7 in a run that ends at 9 get 2, 1 and 2 characters.
    int end = run.end;
    for (std::size_t i = clusters.size(); i-- > firstCluster; end = clusters[i].firstCharacter)
    {
        clusters[i].characterCount = end - clusters[i].firstCharacter;
        clusters[i].isSpace = u_isWhitespace(characters[std::size_t(clusters[i].firstCharacter)]);
        Measure(clusters[i], run, format);
    }
}

void ShapedText::Measure(TextCluster& cluster, const Run& run, const TextFormat& format)
{
    cluster.face = run.face;
    cluster.scale = run.style.scale;
    // Spacing is added after the face's scale but before the tag's, so a tag stretches it too: 0.5
    // em with a character spacing of 10 becomes 0.6, and 1.2 at a tag's scale of 2.
    cluster.advance *= run.face->scale;
    // Room between joined letters would tear them apart.
    if (run.script != HB_SCRIPT_ARABIC)
        cluster.advance += format.characterSpacing / 100;
    if (cluster.isSpace)
    {
        cluster.glyphCount = 0;
        cluster.advance += format.wordSpacing / 100;
    }
    cluster.advance *= cluster.scale;
}
