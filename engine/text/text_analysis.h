#pragma once

#include "engine/core/enum_names.h"

#include <cstdint>
#include <string_view>
#include <vector>

// Automatic: each paragraph as its first letter asks.
ENUM(TextDirection, Automatic, LeftToRight, RightToLeft);

// Where a line may break, and in which direction a character is read.
struct CharacterAnalysis
{
    bool canBreakBefore = false;
    std::uint8_t bidiLevel = 0;      // odd: reads from right to left
    std::uint8_t paragraphLevel = 0; // the same for its paragraph as a whole
};

// Finds line breaks and bidirectional levels, one entry for each UTF-16 unit.
std::vector<CharacterAnalysis> AnalyzeText(std::u16string_view text, TextDirection direction);

// Turns reading order into the order from left to right, for the bidirectional levels of one line.
std::vector<int> ReorderVisually(const std::vector<std::uint8_t>& levels);
