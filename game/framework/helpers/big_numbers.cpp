/*
 * Turns amounts and shares into short display text. The int form goes through the float form, and
 * that hands what it doesn't settle itself to the double form, which picks the suffix. The
 * comparisons build both texts, so they follow each change to the format.
 */
#include "game/framework/helpers/big_numbers.h"

#include "engine/core/number_text.h"

#include <cmath>

namespace UvUtils
{
static std::string Suffix(int thousands)
{
    static constexpr std::string_view clickerAbbreviations[] = {"", "K", "M", "B", "T"};
    constexpr int named = std::size(clickerAbbreviations);
    if (thousands < named)
        return std::string(clickerAbbreviations[thousands]);
    // After the named suffixes come letter pairs, counted in base 26: 5 gives AA, 6 gives AB and
    // 31 gives BA.
    return {char('A' + (thousands - named) / 26), char('A' + (thousands - named) % 26)};
}

std::string AbbreviatedString(double d, std::string_view stringFormat)
{
    if (d <= 0)
        return "0";
    // NaN passes the test above, as it compares false. It and infinity must leave here, before a
    // logarithm is cast to int.
    if (!std::isfinite(d))
        return ToText(d);
    if (d < 1000)
        return stringFormat.empty() ? ToText(std::nearbyint(d), "0") : ToText(d, stringFormat);

    int thousands = int(std::log(d) / std::log(1000.0));
    double mantissa = d / std::pow(1000.0, thousands);
    // Cut, not rounded; the hair on top keeps an exact 1,150 from reading 1.14K.
    double shown = std::floor(mantissa * 100 + 1e-9) / 100;
    // For 1234, thousands is 1 and the mantissa 1.234, which is cut to 1.23 and reads 1.23K.
    return ToText(shown, mantissa < 10 ? "N2" : mantissa < 100 ? "N1" : "N0") + Suffix(thousands);
}

std::string AbbreviatedString(float f, std::string_view stringFormat)
{
    if (std::isnan(f))
        return "-1";
    if (f <= 0)
        return ToText(f);
    if (f < 1000 && !stringFormat.empty())
        return ToText(f, stringFormat);
    return AbbreviatedString(double(f));
}

std::string AbbreviatedString(int i)
{
    return AbbreviatedString(float(i));
}

bool AbbreviatedStringMatches(int a, int b)
{
    // 1231 and 1234 match, as both read 1.23K.
    return AbbreviatedString(a) == AbbreviatedString(b);
}
bool AbbreviatedStringMatches(double a, double b)
{
    return AbbreviatedString(a) == AbbreviatedString(b);
}

std::string ToPercentString(float f, int numDecimalPlaces)
{
    return ToText(f, "P" + ToText(numDecimalPlaces));
}

std::string ToBonusString(double share)
{
    return "+" + ToPercentString(float(share));
}
} // namespace UvUtils
