/*
 * Fills the numbered places of a text and turns its highlight marks into colour tags. A
 * LocSubstring takes its words from the tables or from its own string, then hands them with its
 * own substitutes to AppendSubstringToString, so nested substitutes resolve from the inside out.
 * LocID values in JSON are read here too.
 */
#include "game/ui/texts/loc_struct.h"

#include "engine/core/text.h"
#include "game/ui/texts/loc_manager.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

DESCRIBE(LocSubstring)
{
    c.Field("text", &LocSubstring::locHashId);
    c.Field("words", &LocSubstring::userDefinedSubstringText);
    c.Field("substitutes", &LocSubstring::locSubstringsForLocId);
}

std::string LocSubstring::SubString() const
{
    std::string text = locHashId != LocID() ? LocManager::GetTextViaLocHashID(locHashId) : userDefinedSubstringText;
    return AppendSubstringToString(std::move(text), locSubstringsForLocId);
}

std::string AppendSubstringToString(std::string text, const std::vector<LocSubstring>& substrings)
{
    // Substitutes go in by rising number into the same text, so a "[1]" that came in with
    // substitute 0 is filled in the next round.
    for (size_t i = 0; i < substrings.size(); ++i)
        if (std::string words = substrings[i].SubString(); !words.empty())
            text = ReplaceAll(std::move(text), "[" + ToText(i) + "]", words);
    return text;
}

static std::string ColourTag(const glm::vec4& colour)
{
    // Rounding up makes 0.5 into 128, which is written as 80.
    auto byte = [](float channel) { return unsigned(std::ceil(std::clamp(channel, 0.0f, 1.0f) * 255)); };
    char tag[32];
    std::snprintf(tag, sizeof tag, "<color=#%02X%02X%02X%02X>", byte(colour.r), byte(colour.g), byte(colour.b),
                  byte(colour.a));
    return tag;
}

std::string ColourHighlights(std::string text, const std::vector<glm::vec4>& colours)
{
    if (colours.empty())
        return text;
    for (size_t i = 0; i < colours.size(); ++i)
        text = ReplaceAll(std::move(text), "{" + ToText(i) + "}", ColourTag(colours[i]));
    text = ReplaceAll(std::move(text), "{/}", "</color>");
    return text;
}

bool ValueTypeFor<LocID>::ReadValue(LocID& id, const Json& json, ValueReader& reader) const
{
    if (json.IsInteger())
    {
        FromJson(id.locId, json, reader);
        return true;
    }
    if (!json.IsText())
        return false;
    id = json.AsText().empty() ? LocID() : LocID(json.AsText());
    // An unknown key is reported but still kept, and the value counts as read.
    if (!LocManager::Knows(id))
        reader.Problem(json, Format("no text has the key '{0}'", json.AsText()));
    return true;
}
