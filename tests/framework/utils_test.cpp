/*
 * Checks the small helpers for errors, geometry, colours, formula text, key tables, config values,
 * versions and lines drawn into pixels. The tests do not depend on each other and need no frame
 * loop. Most of their cases sit at the edges: empty or unclosed text, ranges of no length, numbers
 * that are too large, and points outside the grid.
 */
#include "engine/core/log.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/helpers/generic_mapping.h"
#include "game/framework/helpers/line_drawing.h"
#include "game/framework/helpers/math_utils.h"
#include "game/framework/helpers/text_utils.h"
#include "game/framework/start/remote_config_value.h"
#include "game/records/currency_types.h"
#include "game/records/version.h"

#include <gtest/gtest.h>

TEST(GameException, IsLoggedWhenItIsMade)
{
    Log::Capture log;
    GameException unthrown("Invalid save file version");
    // The entry is written when the exception is made from a text, even if it is never thrown. A
    // copy adds no second one.
    GameException copy = unthrown;
    EXPECT_EQ(log.Count(Severity::Error), 1);
    EXPECT_TRUE(log.Has(Severity::Error, "Invalid save file version"));
}

TEST(MathUtils, FindPlacesOnTheGround)
{
    using namespace UvUtils;
    glm::vec3 a(0), b(10, 0, 0);
    EXPECT_EQ(GetNearestPointOnLine(a, b, {5, 3, 0}), glm::vec3(5, 0, 0));
    // Points beyond the ends give the nearer end, so the line is treated as a segment. When both
    // ends are the same, that point is the answer.
    EXPECT_EQ(GetNearestPointOnLine(a, b, {-4, 1, 0}), a);
    EXPECT_EQ(GetNearestPointOnLine(a, b, {14, 1, 0}), b);
    EXPECT_EQ(GetNearestPointOnLine(b, b, {14, 1, 0}), b);
    EXPECT_TRUE(IsLeftOfPoints(a, {0, 0, 1}, {-1, 0, 0}));
    EXPECT_FALSE(IsLeftOfPoints(a, {0, 0, 1}, {1, 0, 0}));
    // A point straight ahead is not on the left, and its height of 5 plays no part.
    EXPECT_FALSE(IsLeftOfPoints(a, {0, 0, 1}, {0, 5, 9}));
    EXPECT_EQ(Rounded(2.5f), 2);
    // The value comes first, then the range. A range of no length gives 0 instead of a division by
    // zero. A falling range works too: 15 lies halfway from 20 to 10.
    EXPECT_EQ(InverseLerp(5, 10, 10), 0);
    EXPECT_EQ(InverseLerp(15, 20, 10), 0.5f);
    // The result may go beyond the ends: 10 + (20 - 10) * 2 = 30.
    EXPECT_EQ(LerpDouble(10, 20, 2), 30);
}

TEST(MathUtils, ReadHexadecimalColours)
{
    using UvUtils::HexToColor;
    EXPECT_EQ(HexToColor("#FF8000"), glm::vec4(1, 128 / 255.0f, 0, 1));
    EXPECT_EQ(HexToColor(" 0x00ff00 "), glm::vec4(0, 1, 0, 1));
    // Of eight digits the first two are ignored, so the colour stays opaque. Nine digits, a sign
    // or no digits at all are errors.
    EXPECT_EQ(HexToColor("12FF8000"), HexToColor("FF8000"));
    for (const char* text : {"", "#", "red", "-FF", "123456789"})
        EXPECT_THROW(HexToColor(text), ArgumentError) << text;
}

TEST(StringHelper, CutsFormulas)
{
    using namespace StringHelper;
    bool closed;
    // Inner pairs are counted, so the text ends at the brace that matches the first one. The outer
    // braces and what follows them are cut off.
    EXPECT_EQ(ToBraceEnd("(a(b)c)d", EBracketType::ROUND, '\0', &closed), "a(b)c");
    EXPECT_TRUE(closed);
    // An escaped brace does not close anything, and the escape sign stays in the result.
    EXPECT_EQ(ToBraceEnd("(a\\)b)", EBracketType::ROUND, '\\', &closed), "a\\)b");
    EXPECT_TRUE(closed);
    for (std::string_view open : {"(abc", "((a)", "(a\\)", "(a\\", ""})
    {
        // Without a matching end, everything after the opening brace comes back. The empty text
        // has no brace to drop, and substr(1) would throw on it.
        EXPECT_EQ(ToBraceEnd(open, EBracketType::ROUND, '\\', &closed), open.substr(open.empty() ? 0 : 1));
        EXPECT_FALSE(closed) << open;
    }
    EXPECT_EQ(SkipFirst("abc", 2), "c");
    EXPECT_EQ(SkipLast("abc", 2), "a");
    EXPECT_THROW(SkipFirst("abc", 4), ArgumentError);
    EXPECT_THROW(SkipFirst("abc", -1), ArgumentError);
}

TEST(StringHelper, PartsArgumentsAtOuterCommas)
{
    using Texts = std::vector<std::string>;
    using StringHelper::Parameterize;
    // Only commas outside of braces part the text. Parts are trimmed and empty ones dropped, so
    // "a,, b ," gives two.
    EXPECT_EQ(Parameterize("a, f(b, c), d"), (Texts{"a", "f(b, c)", "d"}));
    EXPECT_EQ(Parameterize("f(a, g(b, c)), d"), (Texts{"f(a, g(b, c))", "d"}));
    EXPECT_EQ(Parameterize("a,, b ,"), (Texts{"a", "b"}));
    EXPECT_EQ(Parameterize("a\\,b,c"), (Texts{"a\\,b", "c"}));
    // A brace that is never closed takes in the rest, commas included. An escaped one, as in the
    // next line, opens nothing.
    EXPECT_EQ(Parameterize("a,f(b,c"), (Texts{"a", "f(b,c"}));
    EXPECT_EQ(Parameterize("\\(,b"), (Texts{"\\(", "b"}));
    EXPECT_EQ(Parameterize(" "), Texts());
}

TEST(GenericMapping, TheFirstRowWithTheKeyCounts)
{
    std::vector<GenericMapping<CurrencyTypes, double>> prices;
    ValueReader reader;
    FromJson(prices, Json::Parse(R"([{"key": "Soft", "value": 100}, {"key": "Soft", "value": 5}])"), reader);
    EXPECT_EQ(GenericMappingUtility::Get(prices, CurrencyTypes::Soft), 100);
    // No row has this key, so the given default comes back.
    EXPECT_EQ(GenericMappingUtility::Get(prices, CurrencyTypes::Hard, 7), 7);
    EXPECT_EQ(ToText(prices[0]), "Soft -> 100");
}

TEST(RemoteConfigValue, ReadsTextsByWhatTheyLookLike)
{
    struct Case
    {
        const char* text;
        const char* stringValue;
        std::int64_t longValue;
        double doubleValue;
        bool booleanValue;
    };
    // A fallback text is sorted by its look: a whole number fills both number fields, a fraction
    // only the double, and true or false only the flag. The text itself is kept for fractions and
    // for words that fit nothing else.
    for (Case c : std::initializer_list<Case>{{"1", "", 1, 1, false},
                                              {"0.5", "0.5", 0, 0.5, false},
                                              {"True", "", 0, 0, true},
                                              {"false", "", 0, 0, false},
                                              {"abc", "abc", 0, 0, false}})
    {
        auto value = RemoteConfigValue::FromFallback(c.text);
        EXPECT_EQ(value.stringValue, c.stringValue);
        EXPECT_EQ(value.longValue, c.longValue);
        EXPECT_EQ(value.doubleValue, c.doubleValue);
        EXPECT_EQ(value.booleanValue, c.booleanValue);
        // A remote value keeps its text in each of these cases, even where the fallback leaves it
        // empty.
        EXPECT_EQ(RemoteConfigValue::FromRemote(c.text).stringValue, c.text);
    }
}

TEST(Version, ComparesByNumberAndKeepsItsText)
{
    // The parts are weighted by 10000, 100 and 1, and a missing last part counts as 0: 1 * 10000 +
    // 5 * 100 = 10500.
    EXPECT_EQ(Version(" 1.5 ").versionNumber, 10500u);
    EXPECT_EQ(ToText(Version(" 1.5 ")), " 1.5 ");
    // A part of 100 or more runs over into the one before it: 10000 + 100 * 100 = 20000, the same
    // as 2.0.0.
    EXPECT_EQ(Version("1.100.0"), Version("2.0.0"));
    EXPECT_EQ(ToText(Version::FromNumber(3, true)), "3");
    EXPECT_EQ(Version::FromNumber(3, true), Version("3"));
    EXPECT_EQ(ToText(Version()), "0");
    // Too many parts give another type of error than parts that are empty or negative.
    EXPECT_THROW(Version("1.5.0.1"), InvalidOperationError);
    EXPECT_THROW(Version("1..0"), ArgumentError);
    EXPECT_THROW(Version("1.-5"), ArgumentError);
}

TEST(VersionRange, HoldsItsEnds)
{
    VersionRange range("1.0.0-2.0.0");
    EXPECT_TRUE(range.IsSupported(Version("1.5.0"), false));
    // The flag decides whether the upper end itself still counts. It does not help a version below
    // the lower end.
    EXPECT_FALSE(range.IsSupported(Version("2.0.0"), false));
    EXPECT_TRUE(range.IsSupported(Version("2.0.0"), true));
    EXPECT_FALSE(range.IsSupported(Version("0.9"), true));
    EXPECT_TRUE(VersionRange("1.2").IsSupported(Version("400"), false));
    // The first two versions are in the wrong order, and that is reported before the surplus third
    // one. In "1.0-2.0-3.0" the order is right, so the surplus gives the ArgumentError.
    EXPECT_THROW(VersionRange("2.0-1.0-3.0"), InvalidOperationError);
    for (const char* text : {" ", "1.0-2.0-3.0", "1.0-", "a"})
        EXPECT_THROW(VersionRange{text}, ArgumentError) << text;
}

// Looks at alpha and not at the colour, so black pixels count as drawn too.
static std::string Row(const Pixels& grid, int y)
{
    std::string row;
    for (int x = 0; x < grid.size.x; ++x)
        row += grid.At(x, y)[3] ? 'X' : '.';
    return row;
}

TEST(LineDrawing, DrawsWhatLiesInside)
{
    constexpr glm::vec4 white(1), black(0, 0, 0, 1);
    struct Case
    {
        glm::ivec2 start, end;
        const char* rows[3];
    };
    // Both ends of a line are drawn, and equal ends give one pixel. Lines that reach far outside
    // are cut to the grid: from x = 4 towards 2000000000 only columns 4 and 5 are filled. A line
    // wholly outside leaves the grid empty.
    for (const Case& c : std::initializer_list<Case>{{{1, 1}, {4, 1}, {"......", ".XXXX.", "......"}},
                                                     {{2, 2}, {2, 2}, {"......", "......", "..X..."}},
                                                     {{0, 0}, {2, 2}, {"X.....", ".X....", "..X..."}},
                                                     {{4, 0}, {2'000'000'000, 0}, {"....XX", "......", "......"}},
                                                     {{3, -1'000'000}, {3, 1'000'000}, {"...X..", "...X..", "...X.."}},
                                                     {{-5, 0}, {-1, 2}, {"......", "......", "......"}}})
    {
        Pixels grid({6, 3});
        TextureHelper::DrawLine(grid, c.start, c.end, white);
        for (int y = 0; y < 3; ++y)
            EXPECT_EQ(Row(grid, y), c.rows[y]) << "from " << c.start.x << " row " << y;
    }

    Pixels grid({4, 2});
    // With float points the ends are fractions of the size: 0.75 * 4 = 3 and 0.5 * 2 = 1, so the
    // line runs from (0, 1) to (3, 1). The colour blends along the way, and one of three steps
    // from black to white gives 255 / 3 = 85.
    TextureHelper::DrawLine(grid, glm::vec2(0, 0.5f), glm::vec2(0.75f, 0.5f), black, white);
    EXPECT_EQ(Row(grid, 1), "XXXX");
    EXPECT_EQ(grid.At(0, 1)[0], 0);
    EXPECT_EQ(grid.At(1, 1)[0], 85);
    EXPECT_EQ(grid.At(3, 1)[0], 255);
}
