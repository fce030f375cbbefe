#pragma once

#include "game/ui/texts/loc_struct.h"

// Amounts and times as the mansion writes them.
namespace MansionText
{
std::string Amount(double amount);    // what has been made in full
std::string Rate(double anHour);      // with two decimals below 10
LocSubstring Duration(double minutes); // "3 h 15 min": seconds count in the last minute only
} // namespace MansionText
