#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// Text of plain values in the one fixed culture: "." before decimals, no grouping, "True" and "False".
std::string ToText(double value); // the shortest text that reads back as the same value
std::string ToText(float value);
std::string ToText(bool value);
std::string ToText(std::int64_t value);
std::string ToText(std::uint64_t value);

template <std::integral T>
    requires(!std::same_as<T, bool>)
std::string ToText(T value)
{
    if constexpr (std::is_signed_v<T>)
        return ToText(std::int64_t(value));
    else
        return ToText(std::uint64_t(value));
}

template <std::convertible_to<std::string_view> T>
std::string ToText(const T& text)
{
    return std::string(std::string_view(text));
}

std::string FormatTexts(std::string_view pattern, const std::string* values, int count);

// Puts the values where the pattern says {0}, {1}…; a number that has no value stays as it stands.
template <class... Values>
std::string Format(std::string_view pattern, const Values&... values)
{
    const std::string texts[sizeof...(Values) + 1] = {ToText(values)...};
    return FormatTexts(pattern, texts, int(sizeof...(Values)));
}

std::string ToLower(std::string_view text); // ASCII letters only
std::string ToUpper(std::string_view text);
std::string_view Trim(std::string_view text);
std::string ReplaceAll(std::string text, std::string_view old, std::string_view by);
std::vector<std::string_view> Split(std::string_view text, char separator); // empty parts included
template <std::same_as<std::string> T>
void Split(T&& text, char separator) = delete; // the parts would outlive it

// One text out of those that toText makes of the elements, with the separator between them.
template <class List, class F>
std::string Join(const List& list, std::string_view separator, F toText)
{
    std::string joined;
    bool isFirst = true;
    for (const auto& element : list)
    {
        if (!std::exchange(isFirst, false))
            joined += separator;
        joined += toText(element);
    }
    return joined;
}

std::u16string ToUtf16(std::string_view utf8);
std::string ToUtf8(std::u16string_view utf16);
