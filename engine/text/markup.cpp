/*
 * Turns UTF-8 text with simple tags into UTF-16 units, each with its byte in the source and the
 * number of its style. The parser walks the bytes once and offers whatever looks like a tag to a
 * record of open tags. A tag that is taken disappears and adds a style for what follows; one that
 * is refused is kept as plain text. Styles are only appended, so the last one is the one in force.
 */
#include "engine/text/markup.h"

#include "engine/core/text.h"

#include <algorithm>
#include <charconv>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace
{
std::optional<glm::u8vec4> ReadColor(std::string_view text)
{
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9))
        return std::nullopt;
    std::uint32_t value = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    // Reading stops at the first character that is no hex digit, so `end` must have reached the
    // end of the text.
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    // Six digits get full alpha: #ff8000 becomes ff8000ff, or 255, 128, 0, 255.
    if (text.size() == 7)
        value = value << 8 | 0xFF;
    return glm::u8vec4(value >> 24, value >> 16, value >> 8, value);
}

// Gives the factor to the text's own size.
std::optional<float> ReadSize(std::string_view text, float size)
{
    float value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    std::string_view rest(end, text.data() + text.size() - end);
    // Written as a negation so that NaN, which from_chars can read, is refused too.
    if (error != std::errc() || !(value > 0 && value < 10000) || (rest != "" && rest != "%"))
        return std::nullopt;
    // At a text size of 24, both "150%" and "36" give 1.5.
    return rest == "%" ? value / 100 : value / size;
}

// The tags that are open at some place of the text.
class OpenTags
{
public:
    OpenTags(const MarkupStyle& base, float size) : base(base), size(size) {}

    // False: this is no tag.
    bool Take(std::string_view tag)
    {
        if (tag == "b" || tag == "/b")
            return Count(bold, tag[0] != '/');
        if (tag == "i" || tag == "/i")
            return Count(italic, tag[0] != '/');
        if (tag == "/color")
            return Close(colors);
        if (tag == "/size")
            return Close(scales);
        if (tag.starts_with("color="))
            return Open(colors, ReadColor(tag.substr(6)));
        if (tag.starts_with("size="))
            return Open(scales, ReadSize(tag.substr(5), size));
        return false;
    }

    // The innermost colour and size win, and sizes do not multiply. Bold or italic from the base
    // cannot be closed by a tag.
    MarkupStyle Style() const
    {
        MarkupStyle style = base;
        style.bold |= bold > 0;
        style.italic |= italic > 0;
        if (!colors.empty())
            style.color = colors.back();
        if (!scales.empty())
            style.scale = scales.back();
        return style;
    }

private:
    static bool Count(int& open, bool opens)
    {
        // A stray closing tag stops at zero, so it cannot cancel an opening one that comes later.
        open = opens ? open + 1 : std::max(0, open - 1);
        return true;
    }

    template <class T>
    static bool Open(std::vector<T>& open, const std::optional<T>& value)
    {
        if (value)
            open.push_back(*value);
        // An unreadable value makes Take refuse the tag, which leaves it visible.
        return value.has_value();
    }

    template <class T>
    static bool Close(std::vector<T>& open)
    {
        if (!open.empty())
            open.pop_back();
        return true;
    }

    MarkupStyle base;
    float size;
    int bold = 0;
    int italic = 0;
    std::vector<glm::u8vec4> colors;
    std::vector<float> scales;
};
} // namespace

ParsedMarkup ParseMarkup(std::string_view text, const MarkupStyle& base, float size, bool hasTags)
{
    constexpr std::size_t longestTag = 20;
    OpenTags open(base, size);
    ParsedMarkup marked;
    marked.characters.reserve(text.size());
    marked.bytes.reserve(text.size());
    marked.styleOf.reserve(text.size());
    marked.styles.push_back(base);

    for (std::size_t at = 0; at < text.size();)
    {
        if (hasTags && text[at] == '<')
        {
            // The limit counts both brackets and keeps a lone '<' from searching the whole text.
            // For "<b>" the length is 2: the name is one character, and three are skipped.
            std::size_t length = text.substr(at, longestTag).find('>');
            if (length != std::string_view::npos && open.Take(ToLower(text.substr(at + 1, length - 1))))
            {
                marked.styles.push_back(open.Style());
                at += length + 1;
                continue;
            }
        }
        // Kept before U8_NEXT_OR_FFFD moves `at` past the character. Malformed bytes become
        // U+FFFD.
        int start = int(at);
        UChar32 character;
        U8_NEXT_OR_FFFD(text.data(), at, text.size(), character);
        if (character >= 0x10000)
            marked.characters += U16_LEAD(character);
        marked.characters += character < 0x10000 ? char16_t(character) : char16_t(U16_TRAIL(character));
        // Fills in one entry or two, so both halves of a surrogate pair share a byte and a style.
        marked.bytes.resize(marked.characters.size(), start);
        marked.styleOf.resize(marked.characters.size(), int(marked.styles.size()) - 1);
    }
    return marked;
}
