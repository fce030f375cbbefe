#pragma once

#include <glm/gtc/type_precision.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The look that tags give to the characters between them.
struct MarkupStyle
{
    bool bold = false;
    bool italic = false;
    float scale = 1;
    std::optional<glm::u8vec4> color;
};

// A text without its tags. The first three have an entry for each UTF-16 unit.
struct ParsedMarkup
{
    std::u16string characters;
    std::vector<int> bytes;   // where the character starts in the source
    std::vector<int> styleOf; // its place in `styles`
    std::vector<MarkupStyle> styles;
};

// Reads UTF-8 with <b>, <i>, <color=#RRGGBBAA> and <size=40> or <size=80%>, in capital letters too. Closing tags may
// come in any order. What is no tag stays text, and a broken byte becomes �.
ParsedMarkup ParseMarkup(std::string_view text, const MarkupStyle& base, float size, bool hasTags);
