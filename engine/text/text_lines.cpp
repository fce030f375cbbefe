/*
 * Breaks shaped clusters into lines greedily, in a single pass, and sums up their room in ems.
 * BreakLines remembers where the current word starts and the width before it; endLine cuts the
 * line and carries the width of the rest over to the next one.
 */
#include "engine/text/text_lines.h"

#include "engine/text/shaped_text.h"
#include "engine/text/text_layout.h"

#include <algorithm>

static MeasuredLine Measure(const ShapedText& text, const TextFormat& format, int first, int end)
{
    MeasuredLine line{first, end};
    // An empty line is as tall as plain text; otherwise the largest scale on it counts, even one
    // below 1.
    float scale = first == end ? 1 : 0;
    float used = 0;
    bool endsParagraph = false;
    for (int i = first; i < end; ++i)
    {
        const TextCluster& cluster = text.Clusters()[i];
        used += cluster.advance;
        if (!cluster.isSpace)
            line.width = used;
        scale = std::max(scale, cluster.scale);
        endsParagraph = cluster.endsParagraph;
    }
    line.ascent = format.font->ascent * scale;
    line.descent = format.font->descent * scale;
    line.gap = (format.lineSpacing + (endsParagraph ? format.paragraphSpacing : 0)) / 100;
    return line;
}

TextLines BreakLines(const ShapedText& text, const TextFormat& format, float width)
{
    TextLines result;
    int lineStart = 0;
    int wordStart = 0;
    float used = 0; // of the line, and how much of it before the word
    float usedBeforeWord = 0;

    auto endLine = [&](int end)
    {
        result.lines.push_back(Measure(text, format, lineStart, end));
        lineStart = wordStart = end;
        used -= usedBeforeWord;
        usedBeforeWord = 0;
    };

    int count = int(text.Clusters().size());
    for (int i = 0; i < count; ++i)
    {
        const TextCluster& cluster = text.Clusters()[i];
        if (cluster.analysis.canBreakBefore)
        {
            wordStart = i;
            usedBeforeWord = used;
        }
        // Spaces never force a break but hang over the end. With width 5 and clusters of 1, "ab
        // cdef" overflows at e: the line ends before c, and used falls from 5 to 2.
        while (!cluster.isSpace && i > lineStart && used + cluster.advance > width + fitTolerance)
        {
            // The word has the line to itself, so it is cut before this cluster.
            if (wordStart == lineStart)
            {
                result.breaksWords = true;
                wordStart = i;
                usedBeforeWord = used;
            }
            endLine(wordStart);
        }
        used += cluster.advance;
        if (cluster.endsParagraph)
        {
            usedBeforeWord = used;
            endLine(i + 1);
        }
    }
    // After a final line break this adds an empty line.
    endLine(count);

    for (const MeasuredLine& line : result.lines)
    {
        result.width = std::max(result.width, line.width);
        result.height += line.ascent + line.descent + line.gap;
    }
    result.height -= result.lines.back().gap;
    return result;
}
