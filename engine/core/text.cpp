/*
 * Turns values into text, fills patterns, and cuts, changes and re-encodes strings without regard
 * to the locale. Trim and Split return views into the caller's text, which must outlive them; the
 * other functions build new strings. The two UTF conversions go through one code point at a time.
 */
#include "engine/core/text.h"

#include "engine/core/number_text.h"

#include <algorithm>
#include <charconv>

std::string ToText(double value)
{
    return ToText(value, "G");
}
std::string ToText(float value)
{
    return ToText(value, "G");
}
std::string ToText(bool value)
{
    return value ? "True" : "False";
}
std::string ToText(std::int64_t value)
{
    return std::to_string(value);
}
std::string ToText(std::uint64_t value)
{
    return std::to_string(value);
}

std::string FormatTexts(std::string_view pattern, const std::string* values, int count)
{
    std::string out;
    for (size_t at = 0; at < pattern.size(); ++at)
    {
        if (pattern[at] == '{')
        {
            int index = -1;
            const char* begin = pattern.data() + at + 1;
            const char* end = pattern.data() + pattern.size();
            // The index counts only if a closing brace follows it directly and a value exists for
            // it. With two values "{1}" is replaced, while "{7}" and "{x}" are copied as they
            // stand, starting with the brace.
            auto [after, error] = std::from_chars(begin, end, index);
            if (error == std::errc() && after < end && *after == '}' && index >= 0 && index < count)
            {
                out += values[index];
                // Stops on the closing brace, which the loop then steps over. Inserted values are
                // not scanned again, so braces inside them stay.
                at = size_t(after - pattern.data());
                continue;
            }
        }
        out += pattern[at];
    }
    return out;
}

std::string ToLower(std::string_view text)
{
    std::string out(text);
    // Bytes of multi-byte UTF-8 characters lie outside A to Z and pass unchanged.
    std::transform(out.begin(), out.end(), out.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    return out;
}

std::string ToUpper(std::string_view text)
{
    std::string out(text);
    std::transform(out.begin(), out.end(), out.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
    return out;
}

std::string ReplaceAll(std::string text, std::string_view old, std::string_view by)
{
    // The search goes on behind the inserted text, so replacing "a" by "aa" comes to an end.
    for (size_t at = text.find(old); at != text.npos; at = text.find(old, at + by.size()))
        text.replace(at, old.size(), by);
    return text;
}

std::string_view Trim(std::string_view text)
{
    constexpr std::string_view blank = " \t\r\n\v\f";
    size_t begin = text.find_first_not_of(blank);
    if (begin == std::string_view::npos)
        return {};
    return text.substr(begin, text.find_last_not_of(blank) - begin + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator)
{
    std::vector<std::string_view> parts;
    // Each separator closes one part and the rest is added after the loop: "a,,b" gives "a", ""
    // and "b", and an empty text gives one empty part.
    for (size_t at; (at = text.find(separator)) != text.npos; text.remove_prefix(at + 1))
        parts.push_back(text.substr(0, at));
    parts.push_back(text);
    return parts;
}

std::u16string ToUtf16(std::string_view utf8)
{
    std::u16string out;
    for (size_t i = 0; i < utf8.size();)
    {
        unsigned char lead = utf8[i];
        // The leading bits of the first byte tell the length; 0 marks a byte that can't start a
        // character. Such a byte becomes U+FFFD and is skipped alone, as does a sequence cut off
        // by the end of the text.
        int length = lead < 0x80 ? 1 : lead >> 5 == 6 ? 2 : lead >> 4 == 14 ? 3 : lead >> 3 == 30 ? 4 : 0;
        char32_t code = 0xFFFD;
        if (length == 1)
            code = lead;
        else if (length && i + length <= utf8.size())
        {
            // Keeps the payload bits of the lead and adds six from each further byte: E2 82 AC
            // gives 0x20AC.
            code = lead & (0x7F >> length);
            for (int k = 1; k < length; ++k)
                code = code << 6 | (utf8[i + k] & 0x3F);
        }
        i += length ? length : 1;
        if (code >= 0x10000)
        {
            // Beyond 16 bits a surrogate pair is needed: 0x1F600 less 0x10000 is 0xF600, which
            // splits into D83D and DE00.
            out += char16_t(0xD800 + ((code - 0x10000) >> 10));
            out += char16_t(0xDC00 + ((code - 0x10000) & 0x3FF));
        }
        else
            out += char16_t(code);
    }
    return out;
}

std::string ToUtf8(std::u16string_view utf16)
{
    std::string out;
    for (size_t i = 0; i < utf16.size(); ++i)
    {
        char32_t code = utf16[i];
        // Joins such a pair again and uses up its second unit: D83D DE00 gives 0x1F600.
        if (code >= 0xD800 && code < 0xDC00 && i + 1 < utf16.size())
            code = 0x10000 + ((code - 0xD800) << 10) + (utf16[++i] - 0xDC00);
        if (code < 0x80)
            out += char(code);
        else if (code < 0x800)
            out += {char(0xC0 | code >> 6), char(0x80 | (code & 0x3F))};
        else if (code < 0x10000)
            out += {char(0xE0 | code >> 12), char(0x80 | (code >> 6 & 0x3F)), char(0x80 | (code & 0x3F))};
        else
            out += {char(0xF0 | code >> 18), char(0x80 | (code >> 12 & 0x3F)), char(0x80 | (code >> 6 & 0x3F)),
                    char(0x80 | (code & 0x3F))};
    }
    return out;
}
