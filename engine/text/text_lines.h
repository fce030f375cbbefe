#pragma once

#include <vector>

class ShapedText;
struct TextFormat;

// In ems: whatever rounding does, a text fits into the size it asked for.
constexpr float fitTolerance = 0.001f;

// The clusters of a text that share a line, and the room they take. Lengths are in ems of the text's size.
struct MeasuredLine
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
    std::vector<MeasuredLine> lines; // one at least
    float width = 0;
    float height = 0;
    bool breaksWords = false; // where a word is longer than a line
};

// Breaks a text into lines of at most this width.
TextLines BreakLines(const ShapedText& text, const TextFormat& format, float width);
