#pragma once

#include "engine/text/font.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/markup.h"
#include "engine/text/text_analysis.h"

#include <span>

struct TextFormat;

// What is drawn and moved as one: a letter with its accents, a ligature, a space. Lengths are in ems of the text's
// size.
struct TextCluster
{
    int firstCharacter = 0;
    int characterCount = 1;
    int firstGlyph = 0;
    int glyphCount = 0; // none: nothing to see
    const Font::Face* face = nullptr;
    float scale = 1;
    float advance = 0;
    CharacterAnalysis analysis;
    bool isSpace = false;
    bool endsParagraph = false;
};

// A text as measured clusters in reading order, before it is broken into lines.
class ShapedText
{
public:
    ShapedText(std::string_view source, const TextFormat& format);

    const ParsedMarkup& Text() const { return text; }
    const std::vector<TextCluster>& Clusters() const { return clusters; }
    const TextCluster& Ellipsis() const { return ellipsis; } // there when the format asks for it
    std::span<const PositionedGlyph> Glyphs(const TextCluster& cluster) const
    {
        return std::span(glyphs).subspan(cluster.firstGlyph, cluster.glyphCount);
    }

private:
    // Neighbours that one face shows in one script and direction.
    struct Run
    {
        int first = 0;
        int end = 0;
        const Font::Face* face = nullptr;
        MarkupStyle style;
        int script = 0;
        bool isRightToLeft = false;
    };

    void AddControl(int at);
    Run FindRun(int first, const TextFormat& format) const;
    void Shape(std::u16string_view characters, const Run& run, const TextFormat& format);
    void GiveDigitsEqualRoom(std::u16string_view characters, const Font::Face& face, std::span<TextCluster> row);
    static void Measure(TextCluster& cluster, const Run& run, const TextFormat& format);

    ParsedMarkup text;
    std::vector<CharacterAnalysis> analysis;
    std::vector<TextCluster> clusters;
    std::vector<PositionedGlyph> glyphs;
    TextCluster ellipsis;
};
