#pragma once

#include <vector>

class ShapedText;
struct TextFormat;

// In ems: whatever rounding does, a text fits into the size it asked for.
constexpr float textSlack = 0.001f;

// Pieces of a text that share a line. Lengths are in ems of the text's size.
struct LineOfPieces
{
    int first = 0;
    int end = 0;
    float width = 0; // without the spaces at its end
    float ascent = 0;
    float descent = 0;
    float gap = 0; // to the next line
};

struct TextLines
{
    std::vector<LineOfPieces> lines; // one at least
    float width = 0;
    float height = 0;
    bool cutsWords = false; // where a word is longer than a line
};

TextLines BreakLines(const ShapedText& text, const TextFormat& format, float width);
