/*
 * Works out for each UTF-16 unit whether a line may begin there and in which direction it reads,
 * with ICU doing the analysis. FindReadingRules sizes the result first, then two passes fill
 * separate fields of it by index, so one that fails leaves its defaults behind. The ICU objects
 * are static and set anew by each call, so calls must not overlap.
 */
#include "engine/text/reading_rules.h"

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

static void FindLineStarts(std::u16string_view text, std::vector<ReadingRule>& rules)
{
    // Knows Thai words. Strict: no small kana and no long-vowel mark at the start of a line.
    UErrorCode status = U_ZERO_ERROR;
    static const std::unique_ptr<UBreakIterator, decltype(&ubrk_close)> breaks(
        ubrk_open(UBRK_LINE, "ja@lb=strict", nullptr, 0, &status), ubrk_close);

    ubrk_setText(breaks.get(), text.data(), int(text.size()), &status);
    if (U_FAILURE(status))
        return;
    // The first boundary after the start is at least 1, so text[at - 1] exists. The end of the
    // text has no entry and is left out.
    for (int at = ubrk_next(breaks.get()); at != UBRK_DONE && at < int(text.size()); at = ubrk_next(breaks.get()))
    {
        // Koreans read word by word, and don't like to see one cut.
        bool insideKoreanWord = IsHangul(text[at]) && u_isalnum(text[at - 1]);
        // In "한국 말" a boundary before 국 is refused, since 한 is alphanumeric, but the one before 말
        // stays, since a space precedes it.
        rules[at].mayStartLine = !insideKoreanWord;
    }
}

static void FindLevels(std::u16string_view text, TextDirection direction, std::vector<ReadingRule>& rules)
{
    static const std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), ubidi_close);
    // Indexed by TextDirection, so the order must match the enum.
    constexpr UBiDiLevel wanted[] = {UBIDI_DEFAULT_LTR, 0, 1};

    UErrorCode status = U_ZERO_ERROR;
    ubidi_setPara(order.get(), text.data(), int(text.size()), wanted[int(direction)], nullptr, &status);
    const UBiDiLevel* levels = ubidi_getLevels(order.get(), &status);
    if (U_FAILURE(status))
        return;
    for (int i = 0; i < ubidi_countParagraphs(order.get()); ++i)
    {
        int start, end;
        UBiDiLevel paragraphLevel;
        ubidi_getParagraphByIndex(order.get(), i, &start, &end, &paragraphLevel, &status);
        for (int at = start; at < end; ++at)
        {
            rules[at].level = levels[at];
            rules[at].paragraphLevel = paragraphLevel;
        }
    }
}

std::vector<ReadingRule> FindReadingRules(std::u16string_view text, TextDirection direction)
{
    std::vector<ReadingRule> rules(text.size());
    if (text.empty())
        return rules;
    FindLineStarts(text, rules);
    FindLevels(text, direction, rules);
    return rules;
}

std::vector<int> OrderFromLeft(const std::vector<std::uint8_t>& levels)
{
    std::vector<int> order(levels.size());
    // order[i] is the part that stands i-th from the left: levels {0, 1, 1, 0} give {0, 2, 1, 3}.
    ubidi_reorderVisual(levels.data(), int(levels.size()), order.data());
    return order;
}
