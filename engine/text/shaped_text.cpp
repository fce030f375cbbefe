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
    text = ReadMarkup(source, base, format.size, format.markup);
    pieces.reserve(text.characters.size() + 1);
    parts.reserve(text.characters.size() + 1);

    if (format.overflow == TextOverflow::Ellipsis)
    {
        Run dots{0, 1, &format.font->FaceFor(u'…', format.bold, format.italic, nullptr), base, HB_SCRIPT_COMMON, false};
        Shape(u"…", dots, format);
        ellipsis = pieces.back();
        pieces.clear();
    }
    rules = FindReadingRules(text.characters, format.direction);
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
    for (TextPiece& piece : pieces)
        piece.rule = rules[piece.firstCharacter];
}

void ShapedText::AddControl(int at)
{
    TextPiece piece;
    piece.firstCharacter = at;
    piece.scale = text.styles[text.styleOf[at]].scale;
    piece.isSpace = true;
    piece.endsParagraph = text.characters[at] == u'\n';
    piece.advance = text.characters[at] == u'\t' ? piece.scale : 0;
    pieces.push_back(piece);
}

ShapedText::Run ShapedText::FindRun(int first, const TextFormat& format) const
{
    const std::u16string& characters = text.characters;
    Run run{first, first, nullptr, text.styles[text.styleOf[first]], HB_SCRIPT_COMMON, rules[first].level % 2 == 1};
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
            bool sameStyle =
                style.bold == run.style.bold && style.italic == run.style.italic && style.scale == run.style.scale;
            bool sameScript = IsShared(script) || IsShared(run.script) || script == run.script;
            if (u_iscntrl(character) || rules[run.end].level != rules[first].level || &face != run.face ||
                !sameScript || (!sameStyle && !isMark))
                break;
        }
        run.face = &face;
        if (!IsShared(script))
            run.script = script;
    }
    return run;
}

// Appends the pieces of a run. Letters are shaped with what stands around the run, so that Arabic stays joined.
void ShapedText::Shape(std::u16string_view characters, const Run& run, const TextFormat& format)
{
    static const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> owner(hb_buffer_create(),
                                                                                  hb_buffer_destroy);
    // Effects and reveals want each letter by itself.
    static constexpr hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                              HB_FEATURE_GLOBAL_END};
    hb_buffer_t* buffer = owner.get();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf16(buffer, reinterpret_cast<const std::uint16_t*>(characters.data()), int(characters.size()),
                        unsigned(run.first), run.end - run.first);
    hb_buffer_set_direction(buffer, run.isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, IsShared(run.script) ? HB_SCRIPT_LATIN : hb_script_t(run.script));
    hb_buffer_set_language(buffer, hb_language_from_string(format.font->language.c_str(), -1));
    hb_shape(run.face->file->shaper, buffer, &noLigatures, 1);

    unsigned count;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    std::size_t firstPiece = pieces.size();
    int pen = 0;
    for (unsigned i = 0; i < count; ++i)
    {
        if (i == 0 || glyphs[i].cluster != glyphs[i - 1].cluster)
        {
            pieces.emplace_back();
            pieces.back().firstCharacter = int(glyphs[i].cluster);
            pieces.back().firstPart = int(parts.size());
            pen = 0;
        }
        TextPiece& piece = pieces.back();
        parts.push_back({glyphs[i].codepoint, pen + places[i].x_offset, places[i].y_offset});
        ++piece.partCount;
        pen += places[i].x_advance;
        piece.advance = float(pen) / FontFile::unitsAnEm;
    }
    if (run.isRightToLeft)
        std::reverse(pieces.begin() + std::ptrdiff_t(firstPiece), pieces.end());

    int end = run.end;
    for (std::size_t i = pieces.size(); i-- > firstPiece; end = pieces[i].firstCharacter)
    {
        pieces[i].characterCount = end - pieces[i].firstCharacter;
        pieces[i].isSpace = u_isWhitespace(characters[std::size_t(pieces[i].firstCharacter)]);
        Measure(pieces[i], run, format);
    }
}

void ShapedText::Measure(TextPiece& piece, const Run& run, const TextFormat& format)
{
    piece.face = run.face;
    piece.scale = run.style.scale;
    piece.advance *= run.face->scale;
    if (run.script != HB_SCRIPT_ARABIC)
        piece.advance += format.characterSpacing / 100;
    if (piece.isSpace)
    {
        piece.partCount = 0;
        piece.advance += format.wordSpacing / 100;
    }
    piece.advance *= piece.scale;
}
