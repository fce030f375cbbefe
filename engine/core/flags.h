#pragma once

#include <cstdint>

template <class T>
inline constexpr bool isFlags = false;

// Marks an enumeration as a set of flags, whose members can be joined: EBriefcaseTypes::Perk | EBriefcaseTypes::Gear.
#define FLAGS(Name)                                                                                                    \
    template <>                                                                                                        \
    inline constexpr bool isFlags<Name> = true

template <class T>
concept FlagEnum = isFlags<T>;

template <FlagEnum T>
constexpr T operator|(T a, T b)
{
    return T(std::int32_t(a) | std::int32_t(b));
}

template <FlagEnum T>
constexpr T operator&(T a, T b)
{
    return T(std::int32_t(a) & std::int32_t(b));
}

template <FlagEnum T>
constexpr T operator~(T a)
{
    return T(~std::int32_t(a));
}
