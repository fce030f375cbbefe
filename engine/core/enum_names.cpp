/*
 * Turns the text of an enum declaration into a table of names and values and searches it in both
 * directions. The constructor cuts the text at commas and counts as the language does: a member
 * without a value gets the one before it plus one. Searches run in declaration order and the first
 * match wins, so of two names with the same value NameOf gives the earlier.
 */
#include "engine/core/enum_names.h"

#include "engine/core/errors.h"
#include "engine/core/text.h"

#include <algorithm>
#include <charconv>

static std::int64_t ReadNumber(std::string_view text, std::string_view enumName)
{
    text = Trim(text);
    std::int64_t value = 0;
    bool hex = text.starts_with("0x");
    // With base 16 from_chars takes no prefix, so 0x is stepped over: 0x10 gives 16.
    auto [end, error] = std::from_chars(text.data() + (hex ? 2 : 0), text.data() + text.size(), value, hex ? 16 : 10);
    if (error != std::errc() || end != text.data() + text.size())
        throw ArgumentError(Format("{0}: '{1}' is no number", enumName, text));
    return value;
}

EnumTable::EnumTable(std::string_view enumName, std::string_view declaration)
{
    std::int64_t next = 0;
    while (!Trim(declaration).empty())
    {
        size_t comma = std::min(declaration.find(','), declaration.size());
        std::string_view member = Trim(declaration.substr(0, comma));
        // The last member has no comma; the min keeps the cut within the text.
        declaration.remove_prefix(std::min(comma + 1, declaration.size()));
        if (size_t equals = member.find('='); equals != std::string_view::npos)
        {
            std::string_view value = member.substr(equals + 1);
            size_t shift = value.find("<<");
            // ReadNumber trims both sides of the shift: "1 << 3" gives 8, and a plain member after
            // it 9.
            next = shift == std::string_view::npos
                       ? ReadNumber(value, enumName)
                       : ReadNumber(value.substr(0, shift), enumName) << ReadNumber(value.substr(shift + 2), enumName);
            member = Trim(member.substr(0, equals));
        }
        members.push_back({std::string(member), next++});
    }
}

const std::string* EnumTable::NameOf(std::int64_t value) const
{
    auto found = std::find_if(members.begin(), members.end(), [&](const Member& m) { return m.value == value; });
    return found == members.end() ? nullptr : &found->name;
}

std::optional<std::int64_t> EnumTable::ValueOf(std::string_view name) const
{
    auto found = std::find_if(members.begin(), members.end(), [&](const Member& m) { return m.name == name; });
    return found == members.end() ? std::nullopt : std::optional(found->value);
}
