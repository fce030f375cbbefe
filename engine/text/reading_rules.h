#pragma once

#include "engine/core/enum_names.h"

#include <cstdint>
#include <string_view>
#include <vector>

// Automatic: each paragraph as its first letter asks.
ENUM(TextDirection, Automatic, LeftToRight, RightToLeft);

// How a character takes its place in a text, by the rules of its script.
struct ReadingRule
{
    bool mayStartLine = false;
    std::uint8_t level = 0; // odd: reads from right to left
    std::uint8_t paragraphLevel = 0;
};

// Gives one rule for each UTF-16 unit.
std::vector<ReadingRule> FindReadingRules(std::u16string_view text, TextDirection direction);

// Puts the parts of a line, given by their levels in reading order, in their order from left to right.
std::vector<int> OrderFromLeft(const std::vector<std::uint8_t>& levels);
