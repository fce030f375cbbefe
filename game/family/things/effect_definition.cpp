#include "game/family/things/effect_definition.h"

#include "engine/core/number_text.h"

#include <cmath>

std::vector<LocSubstring> ValuesWithNext(std::vector<LocSubstring> values, const std::vector<LocSubstring>& next)
{
    for (size_t i = 0; i < std::min(values.size(), next.size()); ++i)
        if (!(values[i] == next[i]))
            values[i].userDefinedSubstringText += "<color=#8BC945>>" + next[i].SubString() + "</color>";
    return values;
}

std::string FormatValue(double value, ModValueStringFormat format)
{
    // Seven digits are all that the value was stored with: beyond them 30% would read 30.000001%.
    float shown = std::abs(float(format == ModValueStringFormat::NormalisedPercentage ? value * 100 : value));
    int digits = shown < 1 ? 0 : int(std::log10(double(shown))) + 1;
    std::string text = ToText(shown, "F" + std::to_string(std::max(7 - digits, 0)));
    if (size_t point = text.find('.'); point != text.npos)
    {
        bool isWhole = text.find_first_not_of('0', point + 1) == text.npos;
        text.resize(isWhole ? point : std::min(text.size(), point + 3));
        if (!isWhole && text.size() < point + 3)
            text += '0';
    }
    if (format == ModValueStringFormat::Multiplier)
        return "x" + text;
    return format == ModValueStringFormat::Value ? text : text + "%";
}
