/*
 * Writes effect values as text and sets the present value beside the next one.
 */
#include "game/family/things/effect_definition.h"

#include "engine/core/number_text.h"

#include <cmath>

std::string NowAndNext(std::string_view now, std::string_view next)
{
    // An invisible mark that makes the text start left to right.
    static constexpr const char* leftToRight = "\u200E";
    static constexpr const char* arrow = "\u00A0→\u00A0"; // no line ends there
    return Format("{0}{1}{2}{3}", leftToRight, now, arrow, next);
}

std::vector<LocSubstring> ValuesWithNext(std::vector<LocSubstring> values, const std::vector<LocSubstring>& next)
{
    // Equal values stay as they are, and so do those without a partner in the shorter list.
    for (size_t i = 0; i < std::min(values.size(), next.size()); ++i)
        if (!(values[i] == next[i]))
            values[i] = NowAndNext(values[i].SubString(), "<color=#8BC945>" + next[i].SubString() + "</color>");
    return values;
}

std::string FormatValue(double value, ModValueStringFormat format)
{
    // Only normalised percentages are scaled: -0.125 becomes 12.5 and, without its sign, "12.5%".
    const double shown = format == ModValueStringFormat::NormalisedPercentage ? value * 100 : value;
    const std::string text = ToText(std::abs(shown), "0.##");
    if (format == ModValueStringFormat::Multiplier)
        return "×" + text;
    return format == ModValueStringFormat::Value ? text : text + "%";
}
