#pragma once

#include <string>
#include <string_view>

// Amounts as the screens show them.
namespace UvUtils
{
// Whole below a thousand (or in the given format), then three figures and a suffix: 999, 1.23K, 12.3M, 123AA.
// Nothing and debts show as 0; the forms for floats and ints show debts in full.
std::string AbbreviatedString(double d, std::string_view stringFormat = {});
std::string AbbreviatedString(float f, std::string_view stringFormat = {});
std::string AbbreviatedString(int i);

// Whether two amounts would look the same.
bool AbbreviatedStringMatches(int a, int b);
bool AbbreviatedStringMatches(double a, double b);

std::string ToPercentString(float f, int numDecimalPlaces = 0); // 0.25 is 25%
std::string ToBonusString(double share);                        // 0.25 is +25%: what is added to a whole
} // namespace UvUtils
