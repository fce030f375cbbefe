#pragma once

#include "engine/core/enum_names.h"

#include <string>
#include <string_view>
#include <vector>

namespace UvUtils
{
std::string TrimWhitespace(std::string s); // without any blank, inside as well; other white space stays
}

// Cuts formulas and their arguments.
namespace StringHelper
{
ENUM(EBracketType, ROUND, SQUARE, CURLY, ANGLE);

// The text after its first character, which is taken for an opening bracket, up to the bracket that closes it, or to
// the end when none does. What follows the escape character is passed over.
std::string_view ToBraceEnd(std::string_view text, EBracketType type, char escape = '\0', bool* hasClosing = nullptr);

std::string_view SkipFirst(std::string_view text, int count); // throws when the text is shorter than that
std::string_view SkipLast(std::string_view text, int count);

// The arguments of a function call, parted by commas that stand in no round bracket, without empty ones.
std::vector<std::string> Parameterize(std::string_view text);
} // namespace StringHelper
