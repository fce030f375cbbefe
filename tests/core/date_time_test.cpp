/*
 * Checks arithmetic, writing and reading of dates and spans. Both are counted in ticks, ten
 * million to the second, and a date's ticks start at the first day of year one. What is read with
 * an offset is turned into UTC before it is compared.
 */
#include "engine/core/date_time.h"

#include <gtest/gtest.h>

TEST(DateTime, CountsFromYearOne)
{
    EXPECT_EQ(DateTime::From(1, 1, 1).ticks, 0);
    EXPECT_EQ(DateTime::From(1970, 1, 1).ticks, 621355968000000000);
    // 2000 divides by 400 and so is a leap year.
    EXPECT_EQ(DateTime::From(2000, 2, 28) + TimeSpan::FromHours(24), DateTime::From(2000, 2, 29));
    DateTime late = DateTime::From(2024, 12, 31, 23, 59, 59) + TimeSpan::FromSeconds(1);
    EXPECT_EQ(late, DateTime::From(2025, 1, 1));
    EXPECT_EQ((late - TimeSpan{1}).Day(), 31);
    // The span is rounded to whole milliseconds: 1.235 s at 10,000 ticks each.
    EXPECT_EQ(TimeSpan::FromSeconds(1.23456).ticks, 12350000);
}

TEST(DateTime, WritesDatesAndSpans)
{
    DateTime time = DateTime::From(2024, 2, 9, 14, 5, 9);
    EXPECT_EQ(ToText(time), "2024-02-09 14:05:09");
    EXPECT_EQ(ToText(time, "yyyyMMdd_HHmmss"), "20240209_140509");
    // 93784.5 s are 86400 + 2 * 3600 + 3 * 60 + 4.5. Days and fraction appear only where there are
    // some, as the next line shows.
    EXPECT_EQ(ToText(TimeSpan::FromSeconds(93784.5)), "1.02:03:04.5000000");
    EXPECT_EQ(ToText(TimeSpan::FromMinutes(-61)), "-01:01:00");
}

TEST(DateTime, ReadsWhatOtherMachinesSend)
{
    DateTime noon = DateTime::From(2024, 2, 29, 12, 30);
    // The offset is subtracted: 14:30 at +02:00 and 07:00 at -0530 are both 12:30.
    for (const char* text :
         {"2024-02-29T12:30:00Z", "2024-02-29 12:30", "2024-02-29T14:30:00.000+02:00", " 2024-02-29T07:00:00-0530 "})
    {
        DateTime time;
        EXPECT_TRUE(TryParseDateTime(text, time)) << text;
        EXPECT_EQ(time, noon) << text;
    }
    DateTime time;
    EXPECT_TRUE(TryParseDateTime("29/02/2024", time));
    EXPECT_EQ(time, noon.Date());
    EXPECT_TRUE(TryParseDateTime("2024-02-29T12:30:00.1234567Z", time));
    EXPECT_EQ((time - noon).ticks, 1234567);
    EXPECT_TRUE(TryParseDateTime("9999-12-31T23:59+10", time));
    EXPECT_EQ(time, DateTime::From(9999, 12, 31, 13, 59));
    // The last two are well formed, but their offsets push them out of the years 1 to 9999.
    for (const char* text : {"", "2023-02-29", "2024-13-01", "2024-02-29T", "2024-02-29T25:00", "2024-02-29x", "now",
                             "2024-2-9", "29/02/2024/", "-024-01-01", "2024-02-29T-0:-0", "2024-02-29T12:00+24:00",
                             "2024-02-29T12:00-01:60", "9999-12-31T23:59-10", "0001-01-01T00:00+01"})
        EXPECT_FALSE(TryParseDateTime(text, time)) << text;
}
