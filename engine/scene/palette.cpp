/*
 * Turns a written colour into four parts from 0 to 1. Hex digits are read directly, names come
 * from a table that the first Find fills from the theme. Load passes each value through Find as
 * well, so an entry can build on one that is already in the table.
 */
#include "engine/scene/palette.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

#include <charconv>
#include <map>

namespace Palette
{
static std::map<std::string, glm::vec4, std::less<>> colors;
static bool loaded = false;

static std::optional<glm::vec4> ReadHex(std::string_view digits)
{
    std::uint32_t value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    if (error != std::errc() || end != digits.data() + digits.size() || (digits.size() != 6 && digits.size() != 8))
        return std::nullopt;
    // Six digits get a full alpha, so that both lengths split alike: C9A052 becomes C9A052FF.
    if (digits.size() == 6)
        value = value << 8 | 0xFF;
    return glm::vec4(value >> 24, value >> 16 & 0xFF, value >> 8 & 0xFF, value & 0xFF) / 255.0f;
}

void Load()
{
    // Must come before the loop: Find calls Load while this is false, and the two would call each
    // other without end.
    loaded = true;
    colors.clear();
    const Json theme = Content::ReadJsonOrEmpty("theme.json");
    for (const auto& [name, value] : theme["colors"].All())
    {
        std::optional<glm::vec4> color = Find(value.AsText());
        if (color)
            colors[name] = *color;
        else
            Log::Error(Format("{0}: '{1}' is no colour", value.Location(), value.AsText()));
    }
}

std::optional<glm::vec4> Find(std::string_view text)
{
    if (!loaded)
        Load();
    if (text.starts_with('#'))
        return ReadHex(text.substr(1));
    std::string_view name = text;
    float alpha = 1;
    // In "brass 50%" the number begins behind the blank, and 0.5 multiplies the alpha that brass
    // has. Where no number can be read, percent stays 100.
    if (size_t blank = text.find(' '); blank != std::string_view::npos && text.ends_with('%'))
    {
        int percent = 100;
        std::from_chars(text.data() + blank + 1, text.data() + text.size(), percent);
        alpha = float(percent) / 100;
        name = text.substr(0, blank);
    }
    auto found = colors.find(name);
    if (found == colors.end())
        return std::nullopt;
    glm::vec4 color = found->second;
    color.a *= alpha;
    return color;
}
} // namespace Palette
