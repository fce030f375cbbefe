#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

// The hash of a text's key, fed one UTF-16 unit at a time: units at even and odd places go to two independent halves.
struct LocKeyHasher
{
    static constexpr std::uint32_t oddFactor = 1566083941;

    std::uint32_t halves[2] = {5381, 5381};
    int next = 0;

    constexpr void Add(char16_t unit)
    {
        halves[next] = halves[next] * 33 ^ unit;
        next ^= 1;
    }
    constexpr std::int32_t Result() const { return std::int32_t(halves[0] + halves[1] * oddFactor); }
};

std::int32_t LocKeyHash(std::string_view key);

// The same, and KeyOfText knows it from now on: whoever misses a text can say which.
std::int32_t RememberText(std::string_view key);
std::string KeyOfText(std::int32_t id); // its number where nobody has named it

// Names a text of the tables by the hash of its key. 0 is the empty text.
struct LocID
{
    std::int32_t locId = 0;

    constexpr LocID() = default;
    constexpr LocID(std::int32_t id) : locId(id) {}
    template <class Text>
        requires(std::convertible_to<const Text&, std::string_view>)
    LocID(const Text& key) : locId(RememberText(key)) {}

    friend constexpr bool operator==(LocID, LocID) = default;
};
