#pragma once

#include "engine/text/font.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/markup.h"
#include "engine/text/reading_rules.h"

#include <span>

struct TextFormat;

// What is drawn and moved as one: a letter with its marks, a ligature, a space. Lengths are in ems of the text's size.
struct TextPiece
{
    int firstCharacter = 0;
    int characterCount = 1;
    int firstPart = 0;
    int partCount = 0; // none: nothing to see
    const Font::Face* face = nullptr;
    float scale = 1;
    float advance = 0;
    ReadingRule rule;
    bool isSpace = false;
    bool endsParagraph = false;
};

// A text as a row of measured pieces in reading order. Knows nothing of lines and places.
class ShapedText
{
public:
    ShapedText(std::string_view source, const TextFormat& format);

    const MarkedText& Text() const { return text; }
    const std::vector<TextPiece>& Pieces() const { return pieces; }
    const TextPiece& Ellipsis() const { return ellipsis; } // there when the format asks for it
    std::span<const GlyphPart> Parts(const TextPiece& piece) const
    {
        return std::span(parts).subspan(piece.firstPart, piece.partCount);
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
    static void Measure(TextPiece& piece, const Run& run, const TextFormat& format);

    MarkedText text;
    std::vector<ReadingRule> rules;
    std::vector<TextPiece> pieces;
    std::vector<GlyphPart> parts;
    TextPiece ellipsis;
};
