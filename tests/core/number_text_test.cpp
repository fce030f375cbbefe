/*
 * Writes numbers by format and reads them back, with the same marks on every machine: a point for
 * the fraction and commas between thousands. Writing rounds the decimal digits, with a half going
 * away from zero. Reading comes in two kinds: the TryParse calls return false on a bad text, the
 * Parse calls throw ArgumentError. The reader accepts many spellings, while TryParseWholeNumber
 * takes little more than digits and a sign.
 */
#include "engine/core/errors.h"
#include "engine/core/number_text.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>

TEST(NumberText, WritesEveryFormat)
{
    struct Case
    {
        double value;
        const char* format;
        const char* text;
    };
    // A result that rounds to zero loses its minus, as -0.001 does. Rounding may carry into a new
    // power: 9.9999999 becomes 1.000000E+001. In patterns a 0 always gives a digit and a # only
    // one that is needed, so 0 as "#" is empty; digits before the point are not cut off, so 123 as
    // "00" stays 123.
    for (Case c : std::initializer_list<Case>{{12.35, "N1", "12.4"}, // the nearest double lies below the half
                                              {0.285, "P0", "29%"},
                                              {1234567.891, "N2", "1,234,567.89"},
                                              {999.5, "N0", "1,000"},
                                              {-1234.5, "N0", "-1,235"},
                                              {-0.001, "N2", "0.00"},
                                              {0.005, "F2", "0.01"},
                                              {0.04, "F1", "0.0"},
                                              {3, "F", "3.00"},
                                              {0.25, "P1", "25.0%"},
                                              {0, "P0", "0%"},
                                              {1234.56, "E", "1.234560E+003"},
                                              {9.9999999, "E", "1.000000E+001"},
                                              {0, "E", "0.000000E+000"},
                                              {0.00025, "E", "2.500000E-004"},
                                              {30.0000002, "G7", "30"},
                                              {123456789, "G7", "1.234568E+08"},
                                              {1.5, ".##", "1.5"},
                                              {0.25, ".##", ".25"},
                                              {0, "#", ""},
                                              {0.5, "##.#", ".5"},
                                              {2.345, "0.##", "2.35"},
                                              {7, "0.00", "7.00"},
                                              {7.25, "00.0", "07.3"},
                                              {123, "00", "123"},
                                              {1e20, "N0", "100,000,000,000,000,000,000"}})
        EXPECT_EQ(ToText(c.value, c.format), c.text) << c.value << " as " << c.format;

    EXPECT_EQ(ToText(5, "00"), "05");
    EXPECT_EQ(ToText(200, "X2") + ToText(7, "X2"), "C807");
    // This is 2^53 + 1, which a double can't hold, so whole numbers must not be written by way of
    // one.
    EXPECT_EQ(ToText(std::int64_t(9007199254740993), "N0"), "9,007,199,254,740,993");
    // Ten places would show 0.1000000015 if the float were widened to a double.
    EXPECT_EQ(ToText(0.1f, "0.##########"), "0.1");
    EXPECT_EQ(ToText(std::nan(""), "N2"), "NaN");
    EXPECT_EQ(ToText(-std::numeric_limits<double>::infinity(), "N2"), "-∞");
    // Letters that are no part of a pattern are refused, not copied into the text.
    EXPECT_THROW(ToText(1.0, "0 coins"), ArgumentError);
}

TEST(NumberText, PlainTextIsShortAndReadsBack)
{
    EXPECT_EQ(ToText(1e6), "1000000");
    EXPECT_EQ(ToText(-0.5f), "-0.5");
    EXPECT_EQ(ToText(-0.0), "0");
    // The comparison is exact: 0.1 + 0.2 needs all its 17 digits, and the list holds the smallest
    // and the largest positive double.
    for (double value : {1e21, 123456789012345678.0, 0.1 + 0.2, 5e-324, 1.7976931348623157e308, -1e-5})
    {
        double back = 0;
        EXPECT_TRUE(TryParseInvariantCulture::Double(ToText(value), back));
        EXPECT_EQ(back, value) << ToText(value);
    }
}

TEST(NumberText, ReadsNumbersHoweverTheyAreWritten)
{
    struct Case
    {
        const char* text;
        double value;
    };
    // Parentheses or a sign behind the number also mean minus. What is too small for a double is
    // read as 0 and counts as success, while 1e400 below is too large and fails.
    for (Case c : std::initializer_list<Case>{{"2.5", 2.5},
                                              {" 1e3\t", 1000},
                                              {"1.5E-2", 0.015},
                                              {"(1,200)", -1200},
                                              {"5-", -5},
                                              {"+.5", 0.5},
                                              {"5.", 5},
                                              {"¤1,234.50", 1234.5},
                                              {"-¤3", -3},
                                              {"007", 7},
                                              {"0e99999999999", 0},
                                              {"1e-400", 0}})
    {
        double value = -1;
        EXPECT_TRUE(TryParseInvariantCulture::Double(c.text, value)) << c.text;
        EXPECT_EQ(value, c.value) << c.text;
    }
    for (const char* text : {"", " ", ".", "-", "1 2", "1..2", "2,5.1,0", ",5", "1e", "e5", "(5", "5)", "-5-", "--5",
                             "12a", "0x10", "NaN", "1e400", "1e2147483647"})
    {
        // Starts at -1 to show that a failed read sets the value to 0 and doesn't leave it alone.
        double value = -1;
        EXPECT_FALSE(TryParseInvariantCulture::Double(text, value)) << text;
        EXPECT_EQ(value, 0) << text;
    }
}

TEST(NumberText, WholeNumbersMustBeWholeAndFit)
{
    int value = 0;
    EXPECT_TRUE(TryParseInvariantCulture::Int(" (1,200) ", value));
    EXPECT_EQ(value, -1200);
    // The value must be whole, not its spelling: 12.0 and 1.25e2 pass, 12.5 doesn't.
    EXPECT_TRUE(TryParseInvariantCulture::Int("12.0", value));
    EXPECT_EQ(value, 12);
    EXPECT_TRUE(TryParseInvariantCulture::Int("1.25e2", value));
    EXPECT_EQ(value, 125);
    // The lowest int has no positive counterpart, so the digits can't be read as an int first and
    // negated afterwards.
    EXPECT_EQ(ParseInvariantCulture::Int("-2147483648"), std::numeric_limits<int>::min());
    for (const char* text : {"12.5", "2147483648", "1e30", "", "x"})
        EXPECT_THROW(ParseInvariantCulture::Int(text), ArgumentError) << text;

    float real = 0;
    // 1e39 fits a double but not a float, whose largest value is about 3.4e38.
    EXPECT_FALSE(TryParseInvariantCulture::Float("1e39", real));

    std::int64_t whole = 0;
    EXPECT_TRUE(TryParseWholeNumber(" +9223372036854775807 ", whole));
    EXPECT_EQ(whole, std::numeric_limits<std::int64_t>::max());
    // Thousands, fractions and a sign at the end, which Int or Double would take, are refused
    // here. The last text is one above the largest 64-bit value.
    for (const char* text : {"1,200", "12.0", "+-5", "5-", "", "9223372036854775808"})
        EXPECT_FALSE(TryParseWholeNumber(text, whole)) << text;
}
