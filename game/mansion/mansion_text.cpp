/*
 * Rounds amounts, rates and minutes before they are turned into text.
 */
#include "game/mansion/mansion_text.h"

#include "engine/core/number_text.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/ui/texts/duration_text.h"

#include <cmath>

namespace MansionText
{
std::string Amount(double amount)
{
    return UvUtils::AbbreviatedString(std::floor(amount + 0.001)); // rates are no exact numbers
}

std::string Rate(double anHour)
{
    // From 9.995 two decimals would give 10.00, so the short form starts there.
    return anHour < 9.995 ? ToText(anHour, "0.##") : UvUtils::AbbreviatedString(anHour);
}

LocSubstring Duration(double minutes)
{
    // 1.5 minutes count as 2, half a minute as 30 seconds.
    return DurationText(minutes > 1 ? std::ceil(minutes - 0.001) * 60 : std::floor(minutes * 60));
}
} // namespace MansionText
