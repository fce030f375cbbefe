/*
 * Pins down how amounts, percentages and durations are written for the player, and how times turn
 * into ticks and back. Most checks sit at a border, where rounding, cutting or the choice of a
 * unit changes the text.
 */
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/time_units.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>

using namespace UvUtils;

TEST(Amounts, AreAbbreviated)
{
    constexpr double infinity = std::numeric_limits<double>::infinity();
    struct Case
    {
        double amount;
        const char* text;
    };
    // The unit and the decimals are chosen before rounding: 999.5 stays without a K as "1000", and
    // 99.999 gets one decimal and becomes "100.0K". Below ten units the rest is cut (1.239 gives
    // 1.23), above it is rounded (12.399 gives 12.4). Plain halves go to the even number. Letter
    // pairs start with AA at 1e15 and change every three powers, so AZ is 1e90 and BA follows.
    for (Case c : std::initializer_list<Case>{
             {0, "0"},           {-250, "0"},       {0.5, "0"},          {2.5, "2"},        {3.5, "4"},
             {999.4, "999"},     {999.5, "1000"},   {1000, "1.00K"},     {1150, "1.15K"},   {1239, "1.23K"},
             {9999, "9.99K"},    {10'000, "10.0K"}, {12'345, "12.3K"},   {12'350, "12.4K"}, {12'399, "12.4K"},
             {99'999, "100.0K"}, {100'000, "100K"}, {999'999, "1,000K"}, {1e6, "1.00M"},    {123'456'789, "123M"},
             {1e9, "1.00B"},     {1e12, "1.00T"},   {1.5e15, "1.50AA"},  {1e18, "1.00AB"},  {1e90, "1.00AZ"},
             {1e93, "1.00BA"},   {infinity, "∞"}})
        EXPECT_EQ(AbbreviatedString(c.amount), c.text) << c.amount;

    EXPECT_EQ(AbbreviatedString(1.5, ".##"), "1.5");
    EXPECT_EQ(AbbreviatedString(0.25, ".##"), ".25");
    // From a thousand on, the given format no longer counts.
    EXPECT_EQ(AbbreviatedString(1500.0, ".##"), "1.50K");
}

TEST(Amounts, FloatsAndIntsShowDebts)
{
    EXPECT_EQ(AbbreviatedString(-250), "-250");
    EXPECT_EQ(AbbreviatedString(-0.5f), "-0.5");
    EXPECT_EQ(AbbreviatedString(0), "0");
    EXPECT_EQ(AbbreviatedString(std::nanf("")), "-1");
    EXPECT_EQ(AbbreviatedString(1.1f, ".##"), "1.1");
    // One more than 2^24, the first whole number that a float can't hold.
    EXPECT_EQ(AbbreviatedString(16'777'217), "16.8M");
    EXPECT_EQ(AbbreviatedString(2'147'483'647), "2.14B");
    EXPECT_TRUE(AbbreviatedStringMatches(1234, 1239));
    EXPECT_FALSE(AbbreviatedStringMatches(999, 1000));
    EXPECT_EQ(ToPercentString(0.25f, 1), "25.0%");
    // 28.5 goes up here, while 2.5 became "2" above.
    EXPECT_EQ(ToPercentString(0.285f), "29%");
}

TEST(TimeUnits, DurationsNameOnlyWhatCounts)
{
    struct Case
    {
        double minutes;
        const char* text;
    };
    // Parts that are zero are left out and a started second is cut: 1.99 minutes are 119.4
    // seconds. 3001 minutes are 2880 for two days, 120 for two hours and 1.
    for (Case c : std::initializer_list<Case>{{0, ""},
                                              {-5, ""},
                                              {0.5, "30s"},
                                              {1.75, "1m, 45s"},
                                              {1.99, "1m, 59s"},
                                              {61, "1h, 1m"},
                                              {125, "2h, 5m"},
                                              {1440, "1d"},
                                              {3001, "2d, 2h, 1m"},
                                              {std::numeric_limits<double>::infinity(), ""}})
        EXPECT_EQ(FormatMinutesToTimeLetters(c.minutes), c.text) << c.minutes;
}

TEST(TimeUnits, TicksAreCutToWholeOnes)
{
    EXPECT_EQ(SecondsToTicks(1.5f), 15'000'000);
    EXPECT_EQ(MinutesToTicks(-1.5), -900'000'000);
    // 0.6 of a tick, at ten million ticks a second.
    EXPECT_EQ(MinutesToTicks(1e-9), 0);
    EXPECT_EQ(MinutesToTicks(std::numeric_limits<float>::infinity()), std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(TicksToMinutes(900'000'000), 1.5);
    EXPECT_EQ(TicksToSeconds(5'000'000), 0.5);
}
