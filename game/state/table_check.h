#pragma once

#include "engine/core/enum_names.h"

#include <limits>
#include <string>
#include <vector>

// Looks through all shipped tables, for ./check. Each fault is a line "FILE:LINE:COLUMN: what is wrong".
//
// A column's tag, in the second line of the table, says what its cells hold; lists such as [1|2]/[3|4] are looked at
// value by value, and "N/A" stands for no value.
//     text           anything
//     integer, number  such numbers. "number from 1 to 4" and "fixed integer" say how far a server may change them,
//                      or that it may not (game/state/file_judge.h)
//     row of TABLE   names of rows: the first cells of that table, or those of its column "id"; "row of A or B"
//     member of ENUM members of one of our enumerations
//     table, picture, template, key of a text   names of those in content
std::vector<std::string> CheckTables();

struct FigureTag
{
    static std::optional<FigureTag> Read(std::string_view tag); // none when the column holds no numbers

    bool isFixed = false;
    bool isWhole = false;
    double least = -std::numeric_limits<double>::infinity();
    double most = std::numeric_limits<double>::infinity();
};

// The one of the tag's tables that has a row of this name; empty when none has.
std::string TableOfRow(std::string_view tag, std::string_view name);

// What is wrong with a cell of a column that has this tag; empty when it is right.
std::string FaultOfCell(std::string_view cell, std::string_view tag);

// Lets tables name the members of an enumeration: whoever reads them has one of these.
//     static const TableEnum conditions("MissionCondition", EnumTableOf(MissionCondition()));
struct TableEnum
{
    TableEnum(std::string_view name, const EnumTable& members);
};
