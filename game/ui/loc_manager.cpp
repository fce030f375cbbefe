/*
 * Turns ids into texts of a language. The tables and the current language are shared by all
 * callers, and SetTables has to come before the first lookup. FindText takes the raw text from a
 * table, and the other lookups build on it: they insert substrings, colour highlights, fill in the
 * current language or translate a message line by line.
 */
#include "game/ui/loc_manager.h"

#include "engine/core/log.h"

#include <algorithm>

static std::vector<LocTable> tables;
static LocLanguages currentLanguage = LocLanguages::English;

void LocManager::SetTables(std::vector<LocTable> newTables)
{
    tables = std::move(newTables);
}

bool LocManager::Knows(LocID id)
{
    // Row 0 means that a table lacks the id. As long as there are no tables, any id passes.
    return tables.empty() || id == LocID() ||
           std::ranges::any_of(tables, [id](const LocTable& table) { return table.RowOf(id) != 0; });
}

LocLanguages LocManager::CurrentLanguage()
{
    return currentLanguage;
}

void LocManager::SetCurrentLanguage(LocLanguages language)
{
    currentLanguage = language;
}

static LocStatus FindText(LocID id, LocLanguages language, std::string& text)
{
    text.clear();
    if (id == LocID())
        return LocStatus::Success;
    // The first table with the id decides, even if it fails for this language: later ones aren't
    // asked.
    for (const LocTable& table : tables)
        if (int row = table.RowOf(id))
            return table.TryGetText(row, language, text);
    text = "Bad Loc Hash ID. This Loc Hash ID doesn't seem to exist in the Loc_Strings.csv file anymore. Please double "
           "check. You can likely fix this issue by reimporting the Localisation Table File from Google.";
    return LocStatus::BadLocHashId;
}

LocStatus LocManager::TryGetTextViaLocHashID(const LocStruct& wanted, LocLanguages language, std::string& text)
{
    LocStatus status = FindText(wanted.locId, language, text);
    if (status == LocStatus::Success)
    {
        text = AppendSubstringToString(std::move(text), wanted.locSubstrings);
        text = ColourHighlights(std::move(text), wanted.highlightedTextColours);
    }
    return status;
}

LocStatus LocManager::TryGetTextViaLocHashID(const LocStruct& wanted, std::string& text)
{
    return TryGetTextViaLocHashID(wanted, currentLanguage, text);
}

std::string LocManager::GetTextViaLocHashID(const LocStruct& wanted, std::optional<LocLanguages> language)
{
    std::string text;
    // The status is dropped, so for an unknown id the caller gets FindText's error message as the
    // text.
    TryGetTextViaLocHashID(wanted, language.value_or(currentLanguage), text);
    return text;
}

std::string LocManager::TranslateMessage(std::string_view message)
{
    std::string translated;
    for (size_t end; !message.empty(); message.remove_prefix(end))
    {
        // Without a further newline find gives npos, and end becomes the length of the rest.
        // "Hi\nYou" is cut at 2, then end grows to 3 to skip the newline.
        end = std::min(message.find('\n'), message.size());
        std::string_view line = message.substr(0, end);
        std::string text;
        // Each line is tried as a key; one that isn't found stays as it was written.
        translated += TryGetTextViaLocHashID(line, text) == LocStatus::Success ? text : std::string(line);
        if (end < message.size())
        {
            translated += '\n';
            ++end;
        }
    }
    return translated;
}

LocID LocManager::GetLocIdWithIdAsString(std::string_view key)
{
    // An empty key is only logged: the caller still gets an id made from it.
    if (key.empty())
        Log::Error("Cannot get a LocId with a null or empty string.");
    return key;
}
