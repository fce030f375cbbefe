/*
 * Turns numbers into text and back by way of Decimal, a string of digits with a point position, so
 * that rounding and padding work on decimal digits instead of binary fractions. For writing, a
 * value becomes a Decimal, Write picks a layout from the first letter of the format, and Fixed or
 * Scientific lays the digits out. For reading, Read fills a Decimal, which Int and ReadReal
 * convert to the wanted type. Hexadecimal output and TryParseWholeNumber go without Decimal. Trim
 * strips outer zeros, and the layouts and range checks rely on that.
 */
#include "engine/core/number_text.h"

#include "engine/core/errors.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace
{
// 0.DIGITS times ten to the power of POINT. Zero has no digits.
struct Decimal
{
    bool negative = false;
    std::string digits;
    // 12.5 is "125" with point 2, and 0.05 is "5" with point -1.
    int point = 0;

    // Places outside the stored digits read as '0', which gives callers their padding on both
    // sides.
    char DigitAt(int place) const { return place >= 0 && place < int(digits.size()) ? digits[place] : '0'; }

    // Keeps this many digits from the first one on; the half of the last one kept rounds up.
    void Round(int count)
    {
        if (count >= int(digits.size()))
            return;
        // A count of 0 can still round up: 0.5 without decimals becomes 1. A negative count leaves
        // zero.
        bool up = count >= 0 && digits[count] >= '5';
        digits.resize(std::max(count, 0));
        // A carry turns each trailing 9 into a 0, which needs no storing. If all were 9, a 1
        // remains one place higher: 0.996 to two digits gives "1" with point 1.
        while (up && !digits.empty() && digits.back() == '9')
            digits.pop_back();
        if (up && digits.empty())
        {
            digits = "1";
            ++point;
        }
        else if (up)
            ++digits.back();
        Trim();
    }

    // Leading zeros move the point, trailing ones don't: "007" with point 3 becomes "7" with point
    // 1. Zero loses its sign, so -0.001 with two decimals is written "0.00".
    void Trim()
    {
        size_t zeros = std::min(digits.find_first_not_of('0'), digits.size());
        digits.erase(0, zeros);
        point -= int(zeros);
        while (!digits.empty() && digits.back() == '0')
            digits.pop_back();
        if (digits.empty())
        {
            negative = false;
            point = 0;
        }
    }
};

// Takes finite values only, because it expects an exponent in the text: 12.5 arrives as "1.25e+01"
// and becomes "125" with point 2.
template <class T>
Decimal ShortestDecimal(T value)
{
    char buffer[64];
    char* end = std::to_chars(buffer, buffer + sizeof buffer, std::fabs(value), std::chars_format::scientific).ptr;
    char* exponent = std::find(buffer, end, 'e');
    Decimal decimal{std::signbit(value)};
    std::copy_if(buffer, exponent, std::back_inserter(decimal.digits), [](char c) { return c != '.'; });
    // from_chars accepts a minus but no plus, so the plus is skipped.
    exponent += exponent[1] == '+' ? 2 : 1;
    std::from_chars(exponent, end, decimal.point);
    ++decimal.point;
    decimal.Trim();
    return decimal;
}

std::string Fixed(const Decimal& number, int wholeDigits, int leastDecimals, int mostDecimals, bool thousands)
{
    Decimal rounded = number;
    // The count runs from the first stored digit, so the point is added to the wanted decimals.
    rounded.Round(rounded.point + mostDecimals);
    int whole = std::max(rounded.point, wholeDigits);
    int decimals = std::max(leastDecimals, int(rounded.digits.size()) - rounded.point);
    std::string out = rounded.negative ? "-" : "";
    for (int left = whole; left > 0; --left)
    {
        out += rounded.DigitAt(rounded.point - left);
        // left counts the whole digits still to come, this one included: 1234567 gets its commas
        // at 7 and 4.
        if (thousands && left > 1 && left % 3 == 1)
            out += ',';
    }
    if (decimals > 0)
        out += '.';
    for (int i = 0; i < decimals; ++i)
        out += rounded.DigitAt(rounded.point + i);
    return out;
}

std::string Scientific(const Decimal& number, int leastDecimals, int exponentDigits)
{
    std::string out = number.negative ? "-" : "";
    out += number.DigitAt(0);
    int decimals = std::max(leastDecimals, int(number.digits.size()) - 1);
    if (decimals > 0)
        out += '.';
    for (int i = 1; i <= decimals; ++i)
        out += number.DigitAt(i);
    // One digit stands before the point here, none in Decimal, hence the 1 less. Zero would
    // otherwise show an exponent of -1.
    int exponent = number.digits.empty() ? 0 : number.point - 1;
    std::string power = std::to_string(std::abs(exponent));
    out += exponent < 0 ? "E-" : "E+";
    out.append(std::max(0, exponentDigits - int(power.size())), '0');
    return out + power;
}

std::string General(const Decimal& number, int longestWhole)
{
    // 0.0001 has point -3 and stays plain, while 0.00001 becomes "1E-05".
    if (number.point > longestWhole || number.point < -3)
        return Scientific(number, 0, 2);
    return Fixed(number, 1, 0, std::numeric_limits<short>::max(), false);
}

std::string Pattern(const Decimal& number, std::string_view pattern)
{
    size_t point = std::min(pattern.find('.'), pattern.size());
    std::string_view whole = pattern.substr(0, point);
    std::string_view decimals = pattern.substr(std::min(point + 1, pattern.size()));
    if (whole.find_first_not_of("0#") != whole.npos || decimals.find_first_not_of("0#") != whole.npos)
        throw ArgumentError(Format("Unknown number format \"{0}\"", pattern));
    size_t firstZero = std::min(whole.find('0'), whole.size());
    // Decimals up to the last 0 are required, those after it optional. Without a 0, npos + 1 wraps
    // to 0, so "0.##" writes 1.5 as "1.5" and 1 as "1".
    int leastDecimals = int(decimals.rfind('0') + 1);
    return Fixed(number, int(whole.size() - firstZero), leastDecimals, int(decimals.size()), false);
}

std::string Write(Decimal number, std::string_view format)
{
    int size = -1;
    if (format.size() > 1)
        std::from_chars(format.data() + 1, format.data() + format.size(), size);
    int decimals = size < 0 ? 2 : size;
    switch (format.empty() ? 'G' : format[0])
    {
    case 'F':
        return Fixed(number, 1, decimals, decimals, false);
    case 'N':
        return Fixed(number, 1, decimals, decimals, true);
    case 'P':
        // Moving the point multiplies by 100 exactly. Zero must keep its point at 0, or it would
        // be written with two whole digits.
        number.point += number.digits.empty() ? 0 : 2;
        return Fixed(number, 1, decimals, decimals, true) + "%";
    case 'E':
        decimals = size < 0 ? 6 : size;
        // Rounding comes before the layout because a carry changes the exponent: 9.99 with "E1"
        // gives "1.0E+001".
        number.Round(decimals + 1);
        return Scientific(number, decimals, 3);
    case 'G':
        if (size > 0)
            number.Round(size);
        return General(number, size > 0 ? size : 15);
    default:
        return Pattern(number, format);
    }
}

template <class T>
std::string WriteReal(T value, std::string_view format)
{
    if (std::isnan(value))
        return "NaN";
    if (std::isinf(value))
        return value > 0 ? "∞" : "-∞";
    return Write(ShortestDecimal(value), format);
}

// Walks over a text and takes what it finds there.
struct Reader
{
    std::string_view rest;

    bool Take(std::string_view part)
    {
        if (!rest.starts_with(part))
            return false;
        rest.remove_prefix(part.size());
        return true;
    }

    bool TakeDigits(std::string& digits)
    {
        size_t count = std::min(rest.find_first_not_of("0123456789"), rest.size());
        digits += rest.substr(0, count);
        rest.remove_prefix(count);
        return count > 0;
    }
};

// Takes the parts in a fixed order and succeeds if nothing is left over. On failure the number may
// be half filled, so callers must not use it.
bool Read(std::string_view input, Decimal& number)
{
    Reader reader{Trim(input)};
    bool currency = reader.Take("¤");
    bool parentheses = reader.Take("(");
    bool minus = !parentheses && reader.Take("-");
    bool sign = parentheses || minus || reader.Take("+");
    currency = currency || reader.Take("¤");

    reader.TakeDigits(number.digits);
    // Commas count only after a digit, and the size of the groups is not checked.
    while (!number.digits.empty() && reader.Take(","))
        reader.TakeDigits(number.digits);
    // Set before the decimals join the same string: "1,234.5" gives "12345" with point 4.
    number.point = int(number.digits.size());
    if (reader.Take("."))
        reader.TakeDigits(number.digits);
    if (number.digits.empty())
        return false;

    if (reader.Take("e") || reader.Take("E"))
    {
        bool down = reader.Take("-");
        if (!down)
            reader.Take("+");
        std::string power;
        if (!reader.TakeDigits(power))
            return false;
        constexpr int most = 99999; // no number is that large or small
        // A power too long for int leaves this preset value in place, and the limit keeps the sum
        // below from overflowing.
        int exponent = most;
        std::from_chars(power.data(), power.data() + power.size(), exponent);
        exponent = std::min(exponent, most);
        number.point += down ? -exponent : exponent;
    }

    reader.rest = Trim(reader.rest);
    // A sign after the number is accepted only if none stood before it, so "5-" is -5 but "-5-"
    // fails.
    if (!sign)
    {
        minus = reader.Take("-");
        if (!minus)
            reader.Take("+");
    }
    if (!currency)
        reader.Take("¤");
    if (parentheses && !reader.Take(")"))
        return false;
    number.negative = minus || parentheses;
    number.Trim();
    return reader.rest.empty();
}

template <class T>
bool ReadReal(std::string_view input, T& output)
{
    output = 0;
    Decimal number;
    if (!Read(input, number))
        return false;
    if (number.digits.empty())
        return true;
    // Rebuilt in a form from_chars understands, so "(12.5)" becomes "-0.125e2".
    std::string plain = (number.negative ? "-0." : "0.") + number.digits + "e" + std::to_string(number.point);
    auto error = std::from_chars(plain.data(), plain.data() + plain.size(), output).ec;
    return error == std::errc() || number.point < 0; // too small a number is 0, too large a one is none
}
} // namespace

std::string ToText(double value, std::string_view format)
{
    return WriteReal(value, format);
}
std::string ToText(float value, std::string_view format)
{
    return WriteReal(value, format);
}

std::string ToText(std::int64_t value, std::string_view format)
{
    if (!format.starts_with('X'))
    {
        std::string digits = std::to_string(value);
        // The digits come from the text, not from a negated value, because the lowest 64-bit
        // integer has no positive counterpart.
        Decimal number{value < 0, digits.substr(value < 0), int(digits.size()) - (value < 0)};
        number.Trim();
        return Write(number, format);
    }
    char buffer[16];
    char* end = std::to_chars(buffer, buffer + sizeof buffer, std::uint64_t(value), 16).ptr;
    size_t size = 0;
    std::from_chars(format.data() + 1, format.data() + format.size(), size);
    std::string digits = ToUpper({buffer, end});
    // The maximum keeps the unsigned difference from wrapping when the number is longer than
    // asked: 10 with "X2" gives "0A", 255 with "X1" gives "FF".
    return std::string(std::max(size, digits.size()) - digits.size(), '0') + digits;
}

namespace TryParseInvariantCulture
{
bool Int(std::string_view input, int& output)
{
    output = 0;
    Decimal number;
    // More digits than the point means a fraction is left, so "1.5" fails while "5.0" and "1.5e1"
    // pass. At most ten digits keep the sum below within 64 bits.
    if (!Read(input, number) || int(number.digits.size()) > number.point || number.point > 10)
        return false;
    std::int64_t value = 0;
    for (int i = 0; i < number.point; ++i)
        value = value * 10 + number.DigitAt(i) - '0';
    value = number.negative ? -value : value;
    // Ten digits can still exceed an int, which shows when the value changes in the conversion.
    if (value != int(value))
        return false;
    output = int(value);
    return true;
}

bool Float(std::string_view input, float& output)
{
    return ReadReal(input, output);
}
bool Double(std::string_view input, double& output)
{
    return ReadReal(input, output);
}
} // namespace TryParseInvariantCulture

namespace ParseInvariantCulture
{
int Int(std::string_view input)
{
    int value;
    if (!TryParseInvariantCulture::Int(input, value))
        throw ArgumentError(Format("\"{0}\" is not a whole number", input));
    return value;
}

float Float(std::string_view input)
{
    float value;
    if (!TryParseInvariantCulture::Float(input, value))
        throw ArgumentError(Format("\"{0}\" is not a number", input));
    return value;
}
} // namespace ParseInvariantCulture

bool TryParseWholeNumber(std::string_view input, std::int64_t& output)
{
    output = 0;
    input = Trim(input);
    // from_chars refuses a plus, so one is removed here. In "+-5" it stays, or the text would pass
    // as -5.
    if (input.starts_with('+') && !input.starts_with("+-"))
        input.remove_prefix(1);
    const char* end = input.data() + input.size();
    auto [after, error] = std::from_chars(input.data(), end, output);
    if (error == std::errc() && after == end)
        return true;
    // from_chars may already have stored the 12 of "12a", so the output is cleared again.
    output = 0;
    return false;
}
