/*
 * Checks how ParseTextEffects takes {code} marks out of a text, puts in the tags of each effect
 * and reports which letters it covers. A table of cases gives text, effects, expected result and
 * spans; cases with leftovers expect the text unchanged and one warning.
 */
#include "game/ui/texts/loc_label_text.h"

#include "engine/core/log.h"

#include <gtest/gtest.h>

TEST(TextEffects, AreTakenOutAndRemembered)
{
    using Spans = std::vector<TextEffectSpan>;
    // A span is the index of the effect, the first letter and the one after the last, counted in
    // characters without any tags: "a{Big}bc{/BIG}d" gives 0, 1, 3. Spans are sorted by effect,
    // not by place.
    struct
    {
        const char* text;
        std::vector<TextEffectTag> effects;
        const char* result;
        Spans spans;
        bool leftovers = false;
    } cases[] = {
        {"a{Big}bc{/BIG}d", {{"big"}}, "abcd", {{0, 1, 3}}},
        {"a{Big}bc{/Big}d", {{"big", true, true}}, "a<b><i>bc</b></i>d", {{0, 1, 3}}},
        {"a {Big}b{/Big}", {{.code = "big", .size = 1.3f}}, "a <size=130%>b</size>", {{0, 2, 3}}},
        {"é{x}à{/x}", {{"x"}}, "éà", {{0, 1, 2}}},
        {"{X}a{X}b{/X}c{/X}", {{"X"}}, "abc", {{0, 0, 3}, {0, 1, 2}}},
        {"{B}y{/B}{A}x{/A}", {{"A"}, {"B"}}, "yx", {{0, 1, 2}, {1, 0, 1}}},
        {"{A}one{B}two{/A}three{/B}", {{"A", true}, {"B", true}}, "<b>one<b>two</b>three</b>", {{0, 0, 6}, {1, 3, 11}}},
        {"{X}a{X}b{/X}", {{"X"}}, "{X}a{X}b{/X}", {}, true},
        {"{/X}a{X}b{/X}", {{"X"}}, "{/X}a{X}b{/X}", {}, true},
        {"a {brace", {}, "a {brace", {}, true},
        {"{X", {{"X"}}, "{X", {}, true},
    };
    for (auto& test : cases)
    {
        Log::Capture log;
        // Stale content, to show that old spans are cleared even when parsing fails.
        Spans spans = {{9, 9, 9}};
        EXPECT_EQ(ParseTextEffects(test.text, test.effects, spans, "Label"), test.result) << test.text;
        EXPECT_EQ(spans, test.spans) << test.text;
        EXPECT_EQ(log.Count(Severity::Warning), int(test.leftovers)) << test.text;
    }
}
