#pragma once

#include "engine/core/value_types.h"
#include "game/records/loc_id.h"

#include <glm/vec4.hpp>
#include <string>
#include <vector>

template <class T>
class Class;

// What stands in the place of "[0]", "[1]"… of a text: another text of the tables, or plain words.
// Numbers are written out by the caller.
class LocSubstring
{
public:
    static void Describe(Class<LocSubstring>& c);
    LocSubstring() = default;
    LocSubstring(LocID id) : locHashId(id) {}
    LocSubstring(LocSubstring text, std::vector<LocSubstring> substrings) // {"+[0]", {DurationText(60)}}
        : locHashId(text.locHashId), userDefinedSubstringText(std::move(text.userDefinedSubstringText)),
          locSubstringsForLocId(std::move(substrings))
    {
    }
    template <class Text>
        requires(std::convertible_to<const Text&, std::string_view>)
    LocSubstring(const Text& words) : userDefinedSubstringText(std::string_view(words)) {}

    // In the current language, each time anew.
    std::string SubString() const;

    friend bool operator==(const LocSubstring& a, const LocSubstring& b) { return a.SubString() == b.SubString(); }

    LocID locHashId;
    std::string userDefinedSubstringText;
    std::vector<LocSubstring> locSubstringsForLocId; // for the places in the substituted text itself
};

// A text with all that it needs: the usual way to hand one to a screen. It is no finished text, so that a label can
// follow the player's language by itself.
struct LocStruct
{
    LocID locId;
    std::string words; // where it is none of the tables
    std::vector<LocSubstring> locSubstrings;
    std::vector<glm::vec4> highlightedTextColours; // of "{0}"…"{/}", "{1}"…"{/}"

    LocStruct() = default;
    LocStruct(LocSubstring text)
        : locId(text.locHashId), words(std::move(text.userDefinedSubstringText)),
          locSubstrings(std::move(text.locSubstringsForLocId))
    {
    }
    template <class Id>
        requires(std::convertible_to<const Id&, LocID>)
    LocStruct(const Id& id, std::vector<LocSubstring> substrings = {}, std::vector<glm::vec4> colours = {})
        : locId(id), locSubstrings(std::move(substrings)), highlightedTextColours(std::move(colours))
    {
    }

    friend bool operator==(const LocStruct&, const LocStruct&) = default;
};

// Puts each substring in every place that has its number, in order. A place whose substring is empty stays visible.
std::string AppendSubstringToString(std::string text, const std::vector<LocSubstring>& substrings);

// Turns "{0}words{/}" into "<color=#RRGGBBAA>words</color>". Without colours the text stays as it is.
std::string ColourHighlights(std::string text, const std::vector<glm::vec4>& colours);

// Content names a text by its key; the number serves too. A key that no loaded table has is a problem.
template <>
struct ValueTypeFor<LocID> : PlainType<LocID>
{
    std::string Name() const override { return "the key of a text"; }
    Json WriteValue(const LocID& id) const override { return id.locId; }
    bool ReadValue(LocID& id, const Json& json, ValueReader& reader) const override;
};
