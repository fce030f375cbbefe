/*
 * Cuts bracketed text and argument lists. ToBraceEnd and Parameterize both follow bracket depth,
 * the first for a chosen kind with a chosen escape character, the second for round ones with a
 * backslash. The functions that return a view point into the caller's text, which has to outlive
 * the result.
 */
#include "game/framework/helpers/text_utils.h"

#include "engine/core/errors.h"
#include "engine/core/text.h"

std::string UvUtils::TrimWhitespace(std::string s)
{
    std::erase(s, ' ');
    return s;
}

namespace StringHelper
{
std::string_view ToBraceEnd(std::string_view text, EBracketType type, char escape, bool* hasClosing)
{
    // EBracketType is the index, so both must keep the same order.
    static constexpr std::string_view brackets[] = {"()", "[]", "{}", "<>"};
    std::string_view bracket = brackets[int(type)];
    text = SkipFirst(text, 1);
    // The opening bracket is already cut off and counts as one. "(a(b)c)d" rises to 2, falls to 0
    // at the second closing bracket and gives "a(b)c".
    int depth = 1;
    size_t end = 0;
    for (; end < text.size(); ++end)
    {
        if (escape && text[end] == escape)
            ++end;
        else if (text[end] == bracket[0])
            ++depth;
        else if (text[end] == bracket[1] && --depth == 0)
            break;
    }
    if (hasClosing)
        *hasClosing = depth == 0;
    // An escape character at the very end moves end one past the size, which substr cuts back.
    return text.substr(0, end);
}

static void CheckCount(std::string_view text, int count)
{
    if (count < 0)
        throw ArgumentError("_count is less than 0");
    // Empty text passes with a count of any size, and both skips then return it as it is.
    if (!text.empty() && count > int(text.size()))
        throw ArgumentError(Format("\"{0}\" has fewer than {1} characters", text, count));
}

std::string_view SkipFirst(std::string_view text, int count)
{
    CheckCount(text, count);
    return text.empty() ? text : text.substr(count);
}

std::string_view SkipLast(std::string_view text, int count)
{
    CheckCount(text, count);
    return text.empty() ? text : text.substr(0, text.size() - count);
}

static bool IsWhole(std::string_view argument)
{
    int depth = 0;
    for (size_t i = 0; i < argument.size(); ++i)
    {
        bool escaped = i > 0 && argument[i - 1] == '\\';
        if (!escaped)
            depth += (argument[i] == '(') - (argument[i] == ')');
    }
    // A backslash at the end escapes the comma that was split off, so "a\,b" stays one argument
    // and keeps its backslash.
    return depth == 0 && !argument.ends_with('\\');
}

std::vector<std::string> Parameterize(std::string_view text)
{
    std::vector<std::string> arguments;
    std::string open; // the beginning of an argument whose brackets go on after a comma
    for (std::string_view part : Split(text, ','))
    {
        // The joined piece is judged anew from its beginning. Of "f(a,b),c", "f(a" stays open,
        // "f(a,b)" is whole, and "c" follows as the second argument.
        std::string argument(Trim(open + std::string(part)));
        open = IsWhole(argument) ? "" : argument + ",";
        if (open.empty() && !argument.empty())
            arguments.push_back(argument);
    }
    // A bracket that is never closed still gives an argument, without the comma added for the next
    // part.
    if (!open.empty())
        arguments.push_back(open.substr(0, open.size() - 1));
    return arguments;
}
} // namespace StringHelper
