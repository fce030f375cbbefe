#pragma once

#include "engine/core/enum_names.h"
#include "game/family/things/item_list_reader.h"
#include "game/ui/texts/loc_struct.h"

#include <algorithm>

// What an effect does and to whom, as a list of items tells it. How strong it is comes with each level.
template <NamedEnum EffectType, NamedEnum TargetType>
struct EffectDefinition
{
    EffectType Type{};
    TargetType Target{};
    bool CanStack = false;       // or a second one only begins the first anew
    std::string ParameterColumn; // with its strength, in the item's own table

    // None when one of the three says nothing.
    static std::optional<EffectDefinition> TryParse(std::string_view type, std::string_view target,
                                                    std::string_view canStack)
    {
        auto parsedType = EnumFromText<EffectType>(type);
        auto parsedTarget = EnumFromText<TargetType>(target);
        auto parsedCanStack = ItemListReader::ParseFlag(canStack);
        if (!parsedType || !parsedTarget || !parsedCanStack)
            return std::nullopt;
        return EffectDefinition{*parsedType, *parsedTarget, *parsedCanStack, ""};
    }
};

// The effects that an item has by its list: one, and perhaps a second. Where all have the same target, the list leaves
// it out.
template <class Definition>
std::vector<Definition> ReadEffects(ItemListReader& row, std::string_view onlyTarget = "")
{
    std::vector<Definition> effects;
    for (const std::string number : {"1", "2"})
    {
        std::string_view target = onlyTarget.empty() ? row.Cell("effecttarget" + number) : onlyTarget;
        auto effect =
            Definition::TryParse(row.Cell("effecttype" + number), target, row.Cell("effect" + number + "canstack"));
        if (effect)
        {
            effect->ParameterColumn = "effectparams" + number;
            effects.push_back(*effect);
        }
        else if (number == "1")
            row.Missing("effect 1");
    }
    return effects;
}

// An effect that is one number.
template <class Definition>
struct ValueEffect : Definition
{
    float ModValue = 0;
};

// Effects grow with the stars of whoever has them. Who has more stars than there are ranks has the last one.
template <class Rank>
const Rank& AtRank(const std::vector<Rank>& ranks, int rankIndex)
{
    return ranks[std::clamp(rankIndex, 0, int(ranks.size()) - 1)];
}

// "5% → 6%": the arrow points to the right in every language, and so do its figures.
std::string NowAndNext(std::string_view now, std::string_view next);

// The values of a description, and behind each that will change what it will be, in green.
std::vector<LocSubstring> ValuesWithNext(std::vector<LocSubstring> values, const std::vector<LocSubstring>& next);

// How a value is written in descriptions: "7", "15%", "52.5%" for 0.525, "×2.5". Never with a sign.
ENUM(ModValueStringFormat, Value, Percentage, NormalisedPercentage, Multiplier);
std::string FormatValue(double value, ModValueStringFormat format);
