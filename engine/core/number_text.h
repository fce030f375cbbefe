#pragma once

#include "engine/core/text.h"

// Numbers as the game writes and reads them on every device: "." before the decimals, "," between thousands.

// Formats: "F2" decimals, "N2" decimals and thousands, "P0" percent, "E" scientific, "G7" significant digits, "X2"
// hexadecimal, or a pattern of 0, # and one point such as "0.##". Exact halves round away from zero.
std::string ToText(double value, std::string_view format);
std::string ToText(float value, std::string_view format);
std::string ToText(std::int64_t value, std::string_view format);

template <std::integral T>
std::string ToText(T value, std::string_view format)
{
    return ToText(std::int64_t(value), format);
}

// Reads every usual way of writing a number: blanks around it, a sign before or after it, parentheses for a negative
// value, thousands, decimals, an exponent, the currency sign "¤". The output is 0 when the text is no such number.
namespace TryParseInvariantCulture
{
bool Int(std::string_view input, int& output);
bool Float(std::string_view input, float& output);
bool Double(std::string_view input, double& output);
} // namespace TryParseInvariantCulture

// The same, where a text that is no number is an error.
namespace ParseInvariantCulture
{
int Int(std::string_view input);
float Float(std::string_view input);
} // namespace ParseInvariantCulture

// Reads digits with at most a sign before them and blanks around them.
bool TryParseWholeNumber(std::string_view input, std::int64_t& output);
