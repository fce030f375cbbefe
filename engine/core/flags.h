#pragma once

#include "engine/core/enum_names.h"

#include <algorithm>

// Marks an enumeration as a set of flags, whose members can be joined: EBriefcaseTypes::Perk | EBriefcaseTypes::Gear.
#define FLAGS(Name)                                                                                                    \
    constexpr Name operator|(Name a, Name b) { return Name(std::int32_t(a) | std::int32_t(b)); }                       \
    constexpr Name operator&(Name a, Name b) { return Name(std::int32_t(a) & std::int32_t(b)); }                       \
    constexpr Name operator~(Name a) { return Name(~std::int32_t(a)); }

template <class T>
concept Flags = std::is_enum_v<T> && requires(T a) {
    { a | a } -> std::same_as<T>;
};

namespace EnumExtensions
{
// Whether the two share a bit: a flag of 0 is never set, one of several bits when any of them is.
template <Flags T>
bool IsFlagSet(T value, T flag)
{
    return (value & flag) != T(0);
}

// The members that share a bit with the value, in ascending order.
template <Flags T>
std::vector<T> GetFlags(T value)
{
    std::vector<T> flags;
    for (const EnumTable::Member& member : EnumTableOf(value).Members())
        if (IsFlagSet(value, T(member.value)))
            flags.push_back(T(member.value));
    std::ranges::sort(flags);
    return flags;
}
} // namespace EnumExtensions
