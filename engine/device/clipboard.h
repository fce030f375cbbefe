#pragma once

#include <string>

// What the player has copied, here or in another program. Without a display the game keeps a text of its own.
namespace Clipboard
{
std::string Text();
void SetText(const std::string& text);
} // namespace Clipboard
