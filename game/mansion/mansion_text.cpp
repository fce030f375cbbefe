#include "game/mansion/mansion_text.h"

#include "engine/core/number_text.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/time_units.h"

#include <algorithm>
#include <cmath>

namespace MansionText
{
std::string Amount(double amount)
{
    return UvUtils::AbbreviatedString(std::floor(amount + 0.001)); // rates are no exact numbers
}

std::string Rate(double anHour)
{
    return anHour < 9.995 ? ToText(anHour, "0.##") : UvUtils::AbbreviatedString(anHour);
}

std::string Duration(double minutes)
{
    std::string text = UvUtils::FormatMinutesToTimeLetters(minutes > 1 ? std::ceil(minutes - 0.001) : minutes);
    std::erase(text, ',');
    return text.empty() ? "0s" : text;
}
} // namespace MansionText
