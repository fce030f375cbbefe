#pragma once

#include "engine/core/enum_names.h"

#include <string>
#include <vector>

// Looks through all shipped tables, for ./check. Each fault is a line "FILE:LINE:COLUMN: what is wrong".
//
// A column's tag, in the second line of the table, says what its cells hold; lists such as [1|2]/[3|4] are looked at
// value by value, and "N/A" stands for no value.
//     text           anything
//     integer        whole numbers
//     number         numbers
//     row of TABLE   names of rows, the first cells of that table
//     member of ENUM members of one of our enumerations
//     table, picture, template, key of a text   names of those in content
std::vector<std::string> CheckTables();

// What is wrong with a cell of a column that has this tag; empty when it is right.
std::string FaultOfCell(std::string_view cell, std::string_view tag);

// Lets tables name the members of an enumeration: whoever reads them has one of these.
//     static const TableEnum conditions("MissionCondition", EnumTableOf(MissionCondition()));
struct TableEnum
{
    TableEnum(std::string_view name, const EnumTable& members);
};
