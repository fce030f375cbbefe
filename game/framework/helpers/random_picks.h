#pragma once

#include "engine/core/errors.h"
#include "engine/core/random.h"

#include <functional>
#include <iterator>
#include <utility>

// Draws from lists and arrays with the shared generator.
namespace UvUtils
{
template <class List>
int GetRandomIndex(const List& list)
{
    if (std::empty(list))
        throw ArgumentError("Nothing to draw from.");
    return SharedRandom().Int(0, int(std::size(list)));
}

template <class List>
auto& GetRandom(List& list)
{
    return list[GetRandomIndex(list)];
}

// Draws by weight: GetWeightedRandomIndex(chances, &CardChance::probability). When no weight counts it is the last
// one, and -1 when the list is empty.
template <class List, class Weight>
int GetWeightedRandomIndex(const List& list, Weight probability)
{
    float total = 0;
    for (const auto& item : list)
        total += std::invoke(probability, item);
    float drawn = SharedRandom().Float(0, total);
    float sum = 0;
    for (int i = 0; i < int(std::size(list)); ++i)
    {
        sum += std::invoke(probability, list[i]);
        if (drawn < sum)
            return i;
    }
    return int(std::size(list)) - 1;
}

template <class List, class Weight>
auto& GetWeightedRandomItem(List& list, Weight probability)
{
    int index = GetWeightedRandomIndex(list, probability);
    if (index < 0)
        throw ArgumentError("Nothing to draw from.");
    return list[index];
}

// Swaps every element with any one of the whole list, and returns the list.
template <class List>
List& Shuffle(List& list)
{
    for (auto& element : list)
        std::swap(element, GetRandom(list));
    return list;
}
} // namespace UvUtils
