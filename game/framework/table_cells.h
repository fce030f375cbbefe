#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/text.h"

#include <any>
#include <string_view>
#include <vector>

// One item of a bracketed table cell: an int, a float, a double, or whatever a kind of name stands for:
//     if (auto rarity = std::any_cast<Rarity>(&value)) …
using CellValue = std::any;

// Gives what a name in a cell stands for, or nothing when it isn't of its kind.
using CellNameReader = CellValue (*)(std::string_view item);

// Lets cells hold one more kind of name. A name that two kinds know belongs to the one that came first.
class CellNames
{
public:
    explicit CellNames(CellNameReader reader);
};

// Reads members of an enumeration: one name, or several joined by commas into the union of their values.
template <NamedEnum T>
CellValue ReadCellMembers(std::string_view item)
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
// Reads "[1|2.5|Rare]". False and nothing read when a single item is neither a number nor a known name.
bool TryParseTypeMatrix(std::string_view input, std::string_view start, std::string_view end, char separator,
                        std::vector<CellValue>& values);

// Reads rows of such items: "[Soft|100/Hard|5]". Every row is as long as the first: what a short one lacks stays
// empty, and a longer one fails the cell.
bool TryParse2DTypeMatrix(std::string_view input, std::string_view start, std::string_view end, char rowSeparator,
                          char itemSeparator, std::vector<std::vector<CellValue>>& grid);
} // namespace UvUtils
