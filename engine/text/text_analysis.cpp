/*
 * Finds for each UTF-16 unit whether a line may break before it and which bidirectional level it
 * has, by way of ICU. AnalyzeText runs three passes over one result: breaks and levels fill
 * separate fields, and the last pass corrects levels, so it must follow the one that sets them.
 * ICU's objects are static and set anew by each call, so calls must not overlap.
 */
#include "engine/text/text_analysis.h"

#include <memory>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

static bool IsHangul(char16_t unit)
{
    UErrorCode status = U_ZERO_ERROR;
    return uscript_getScript(unit, &status) == USCRIPT_HANGUL;
}

static void FindLineBreaks(std::u16string_view text, std::vector<CharacterAnalysis>& analysis)
{
    // Knows Thai words. Strict: no small kana and no long-vowel mark at the start of a line.
    UErrorCode status = U_ZERO_ERROR;
    static const std::unique_ptr<UBreakIterator, decltype(&ubrk_close)> breaks(
        ubrk_open(UBRK_LINE, "ja@lb=strict", nullptr, 0, &status), ubrk_close);

    ubrk_setText(breaks.get(), text.data(), int(text.size()), &status);
    // On failure no line may break inside the text, as canBreakBefore starts out false.
    if (U_FAILURE(status))
        return;
    for (int at = ubrk_next(breaks.get()); at != UBRK_DONE && at < int(text.size()); at = ubrk_next(breaks.get()))
    {
        // Koreans read word by word, and don't like to see one cut.
        bool insideKoreanWord = IsHangul(text[at]) && u_isalnum(text[at - 1]);
        // A digit counts as alphanumeric, so "3월" stays together too.
        analysis[at].canBreakBefore = !insideKoreanWord;
    }
}

static void FindBidiLevels(std::u16string_view text, TextDirection direction, std::vector<CharacterAnalysis>& analysis)
{
    static const std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), ubidi_close);
    constexpr UBiDiLevel wanted[] = {UBIDI_DEFAULT_LTR, 0, 1};

    UErrorCode status = U_ZERO_ERROR;
    ubidi_setPara(order.get(), text.data(), int(text.size()), wanted[int(direction)], nullptr, &status);
    const UBiDiLevel* levels = ubidi_getLevels(order.get(), &status);
    if (U_FAILURE(status))
        return;
    // Each paragraph has its own base level: with Automatic, an Arabic one can follow an English
    // one.
    for (int i = 0; i < ubidi_countParagraphs(order.get()); ++i)
    {
        int start, end;
        UBiDiLevel paragraphLevel;
        ubidi_getParagraphByIndex(order.get(), i, &start, &end, &paragraphLevel, &status);
        for (int at = start; at < end; ++at)
        {
            analysis[at].bidiLevel = levels[at];
            analysis[at].paragraphLevel = paragraphLevel;
        }
    }
}

// "2 / 10", "11 → 15": two numbers that belong together read from left to right, also among Arabic words.
static void KeepPairsOfNumbers(std::u16string_view text, std::vector<CharacterAnalysis>& analysis)
{
    for (size_t sign = text.find_first_of(u"/→"); sign != text.npos; sign = text.find_first_of(u"/→", sign + 1))
    {
        const size_t before = text.find_last_not_of(u" /→", sign), after = text.find_first_not_of(u" /→", sign);
        if (before == text.npos || after == text.npos || !u_isdigit(text[after]))
            continue;
        const std::uint8_t level = analysis[after].bidiLevel;
        // In a right-to-left paragraph "2 / 10" has the levels 2 1 1 1 2 2. Here before is 0 and
        // after is 4, so 1 to 3 are raised to 2, and the pair is reordered as one piece instead of
        // showing as "10 / 2".
        if (analysis[before].bidiLevel == level)
            for (size_t at = before + 1; at < after; ++at)
                analysis[at].bidiLevel = level;
    }
}

std::vector<CharacterAnalysis> AnalyzeText(std::u16string_view text, TextDirection direction)
{
    std::vector<CharacterAnalysis> analysis(text.size());
    if (text.empty())
        return analysis;
    FindLineBreaks(text, analysis);
    FindBidiLevels(text, direction, analysis);
    KeepPairsOfNumbers(text, analysis);
    return analysis;
}

std::vector<int> ReorderVisually(const std::vector<std::uint8_t>& levels)
{
    std::vector<int> order(levels.size());
    // {1, 2, 2, 1} gives {3, 1, 2, 0}: the line runs from the right, but the number inside keeps
    // its order.
    ubidi_reorderVisual(levels.data(), int(levels.size()), order.data());
    return order;
}
