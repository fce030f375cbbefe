/*
 * Checks that captures of the log nest, and that texts are formatted and converted between UTF-8
 * and UTF-16. A message goes to the innermost capture alone, and captured errors leave the total
 * count as it was.
 */
#include "engine/core/log.h"
#include "engine/core/text.h"

#include <gtest/gtest.h>

TEST(Log, CapturesNestAndKeepTheErrorCount)
{
    int before = Log::ErrorCount();
    {
        Log::Capture outer;
        Log::Warning("low on cash");
        {
            Log::Capture inner;
            Log::Error("vault empty");
            EXPECT_TRUE(inner.Has(Severity::Error, "vault"));
        }
        EXPECT_EQ(outer.Lines().size(), 1u);
        EXPECT_FALSE(outer.Has(Severity::Error, "vault"));
    }
    EXPECT_EQ(Log::ErrorCount(), before);
}

TEST(Text, FormatsByPositionAndKeepsWhatHasNoValue)
{
    EXPECT_EQ(Format("{1} of {0}: {2} {x} {", 12, 3.5f, true), "3.5 of 12: True {x} {");
    EXPECT_EQ(Format("{0}{5}", "a"), "a{5}");
    EXPECT_EQ(ToText(0.1), "0.1");
    // The product overflows to infinity.
    EXPECT_EQ(ToText(1e300 * 1e10), "∞");
}

TEST(Text, Utf16RoundTripsOutsideTheBasicPlane)
{
    std::string text = "Käse 金 😀";
    // Seven characters take one unit each, the emoji a surrogate pair.
    EXPECT_EQ(ToUtf16(text).size(), 9u);
    EXPECT_EQ(ToUtf8(ToUtf16(text)), text);
}
