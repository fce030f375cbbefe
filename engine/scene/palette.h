#pragma once

#include <glm/vec4.hpp>
#include <optional>
#include <string>
#include <string_view>

// The colours of the game by name, from content/theme.json. Content writes a colour as "brass", "brass 50%" (half
// see-through), "#C9A052" or "#C9A05280".
namespace Palette
{
std::optional<glm::vec4> Find(std::string_view text);
void Load(); // reads the names again
} // namespace Palette
