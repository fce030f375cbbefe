#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/errors.h"
#include "engine/core/flags.h"

#include <algorithm>
#include <iterator>
#include <numeric>
#include <span>

// Small questions to lists, maps and enumerations.
namespace UvUtils
{
template <class List>
auto& Last(List& list)
{
    if (std::empty(list))
        throw ArgumentError("An empty list has no last element.");
    return *std::prev(std::end(list));
}

// Takes the first element out of the list.
template <class List>
auto Dequeue(List& list)
{
    if (std::empty(list))
        throw ArgumentError("An empty list has no first element.");
    auto first = std::move(*std::begin(list));
    list.erase(std::begin(list));
    return first;
}

template <class List, class T>
bool Contains(const List& list, const T& element)
{
    return std::ranges::find(list, element) != std::end(list);
}

template <class List, class Condition>
int FindIndex(const List& list, Condition findCondition) // -1 when there is none
{
    auto found = std::ranges::find_if(list, findCondition);
    return found == std::end(list) ? -1 : int(std::distance(std::begin(list), found));
}

// The first element that meets the condition, or null.
template <class List, class Condition>
auto Find(List& list, Condition findCondition) -> decltype(&*std::begin(list))
{
    auto found = std::ranges::find_if(list, findCondition);
    return found == std::end(list) ? nullptr : &*found;
}

// The one after an element, or before it for a direction below 0. Beyond each end the other one follows. Null when the
// list lacks the element.
template <class List, class T>
auto Neighbour(List& list, const T& element, int direction) -> decltype(&*std::begin(list))
{
    auto found = std::ranges::find(list, element);
    if (found == std::end(list))
        return nullptr;
    if (direction >= 0)
        return &*(std::next(found) == std::end(list) ? std::begin(list) : std::next(found));
    return &*std::prev(found == std::begin(list) ? std::end(list) : found);
}

template <class List, class Condition>
bool Exists(const List& list, Condition p)
{
    return std::ranges::any_of(list, p);
}

// The sum of the elements up to this index, or of all when there are fewer.
inline int SumTo(std::span<const int> ints, int index)
{
    return std::accumulate(ints.begin(), ints.begin() + std::clamp(index + 1, 0, int(ints.size())), 0);
}

// The map's value, or an empty one when it lacks the key.
template <class Map, class Key>
typename Map::mapped_type GetOrDefault(const Map& map, const Key& key)
{
    auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

// All members, negative ones last.
template <NamedEnum T>
std::vector<T> GetEnumValues()
{
    std::vector<T> values;
    for (const EnumTable::Member& member : EnumTableOf(T()).Members())
        values.push_back(T(member.value));
    std::ranges::stable_sort(values, {}, [](T value) { return std::uint32_t(value); });
    return values;
}
} // namespace UvUtils

namespace EnumExtensions
{
// Whether the two share a bit: a flag of 0 is never set, one of several bits when any of them is.
template <FlagEnum T>
bool IsFlagSet(T _Value, T _Flag)
{
    return (_Value & _Flag) != T(0);
}

// The members that share a bit with the value, in ascending order.
template <FlagEnum T>
std::vector<T> GetFlags(T _Value)
{
    std::vector<T> flags = UvUtils::GetEnumValues<T>();
    std::erase_if(flags, [&](T flag) { return !IsFlagSet(_Value, flag); });
    return flags;
}
} // namespace EnumExtensions
