#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/text.h"
#include "game/framework/helpers/any_value.h"

#include <string_view>
#include <vector>

// Gives what a name in a table cell stands for, or nothing when it isn't of its kind.
using CellNameReader = AnyValue (*)(std::string_view item);

// Lets cells hold one more kind of name. A name that two kinds know belongs to the one that came first.
class CellNames
{
public:
    explicit CellNames(CellNameReader reader);
};

// Reads members of an enumeration: one name, or several joined by commas into the union of their values.
template <NamedEnum T>
AnyValue ReadCellMembers(std::string_view item)
{
    std::int64_t value = 0;
    for (std::string_view name : Split(item, ','))
    {
        auto member = EnumFromText<T>(Trim(name));
        if (!member)
            return {};
        value |= std::int64_t(*member);
    }
    return T(value);
}

namespace UvUtils
{
// Reads "[1|2.5|Rare]": each item is an int, a float, a double, or what a known name stands for. A single other item
// fails the whole cell.
bool TryParseTypeMatrix(std::string_view input, std::string_view start, std::string_view end, char separator,
                        std::vector<AnyValue>& values);

// Reads rows of such items: "[Soft|100/Hard|5]". Every row is as long as the first: what a short one lacks stays
// empty, and a longer one fails the cell.
bool TryParse2DTypeMatrix(std::string_view input, std::string_view start, std::string_view end, char rowSeparator,
                          char itemSeparator, std::vector<std::vector<AnyValue>>& grid);
} // namespace UvUtils
