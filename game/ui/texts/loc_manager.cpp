/*
 * Holds the tables and the current language for the whole program and builds finished texts from
 * them. A lookup goes through FindText, which reads the game's table on first use, and then adds
 * words, substitutions and colours. Changes of language end in SetLanguage, which applies the
 * English-only setting and refreshes the labels in the world. A choice for this run goes before
 * the stored one, and SaveLanguageSelection ends it by storing the current language.
 */
#include "game/ui/texts/loc_manager.h"

#include "engine/core/content.h"
#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/device_info.h"
#include "engine/device/preferences.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "game/ui/texts/reading_order.h"
#include "game/ui/texts/text_mesh_effect.h"
#include "game/ui/texts/ui_loc_label_base.h"

#include <algorithm>

DESCRIBE(LocDisplayStyleFontInfo)
{
    FIELDS(font, fontSizePercentage);
}

DESCRIBE(LocManagerSettings)
{
    FIELDS(EnglishOnlyMode, fonts, textMeshEffects);
}

LocDisplayStyleFontInfo LocManagerSettings::FindFont(LocLanguages language,
                                                     LocalisationTextDisplayStyleTypes style) const
{
    using Style = LocalisationTextDisplayStyleTypes;
    for (auto [spoken, used] : {std::pair(language, style), std::pair(language, Style::Default),
                                std::pair(LocLanguages::English, Style::Default)})
        if (auto styles = fonts.find(spoken); styles != fonts.end())
            if (auto font = styles->second.find(used); font != styles->second.end())
                return font->second;
    // An empty font name and a size of 1, for when none of the three places has an entry.
    return {};
}

static constexpr const char* SelectedLanguagePlayerPrefKey = "CurrentLanguage";

// Empty means not read yet. Setting an empty list therefore brings back the game's own table at
// the next lookup.
static std::vector<LocTable> tables;
static LocLanguages currentLanguage = LocLanguages::English;
// Held in memory only; while it is set, SetStoredLanguage prefers it to the stored number.
static std::optional<LocLanguages> languageOfThisRun;

// The game's own table is read when the first text is needed.
static const std::vector<LocTable>& Tables()
{
    if (!tables.empty())
        return tables;
    std::optional<std::string> content = Content::ReadText("texts/Loc_Strings.tsv");
    // The list stays empty when this throws, so the next lookup tries to read the file again.
    if (!content)
        throw Error("Could not open Loc Table file Resources/Loc_Strings. Is the content folder complete?");
    tables.emplace_back("Loc_Strings", *content);
    return tables;
}

void LocManager::SetTables(std::vector<LocTable> newTables)
{
    // The new tables must be in place first, because SetStoredLanguage also refreshes the labels.
    tables = std::move(newTables);
    SetStoredLanguage();
}

bool LocManager::Knows(LocID id)
{
    // Row 0 stands for an unknown id. The empty id is known without any table.
    return id == LocID() || std::ranges::any_of(Tables(), [id](const LocTable& table) { return table.RowOf(id) != 0; });
}

LocLanguages LocManager::CurrentLanguage()
{
    return currentLanguage;
}

void LocManager::SetLanguage(LocLanguages language)
{
    using enum LocManagerSettings::EnglishOnlyModes;
    // Both other modes force English, whatever the build. The language asked for is then dropped,
    // and a later save stores English.
    bool speaksAll = SettingsAssets::Get<LocManagerSettings>()->EnglishOnlyMode == AllLanguages;
    currentLanguage = speaksAll ? language : LocLanguages::English;
    RefreshAllLocalizedText();
}

void LocManager::SaveLanguageSelection()
{
    // Otherwise the choice for this run would still win over the saved one at the next
    // SetStoredLanguage.
    languageOfThisRun.reset();
    Preferences::SetInt(SelectedLanguagePlayerPrefKey, int(currentLanguage));
    Preferences::Flush();
}

void LocManager::SetStoredLanguage()
{
    // Serves only as the default when no number is stored.
    int installed = int(GetInstalledLanguage(DeviceLanguages()));
    int stored = Preferences::GetInt(SelectedLanguagePlayerPrefKey, installed);
    // The stored number goes through LocLanguageFromNumber, so one outside the range still gives a
    // language that exists.
    SetLanguage(languageOfThisRun.value_or(LocLanguageFromNumber(stored)));
}

void LocManager::SetLanguageOfThisRun(std::optional<LocLanguages> language)
{
    languageOfThisRun = language;
    SetStoredLanguage();
}

void LocManager::RefreshAllLocalizedText()
{
    // The language can be set before there is a world; it is kept, and there is nothing to refresh
    // yet.
    if (!World::Exists())
        return;
    for (UILocLabelBase* label : World::Current().FindAll<UILocLabelBase>())
        label->Refresh();
    // Comes after the labels, so that the rows meet them already in the new language.
    for (ReadingOrder* row : World::Current().FindAll<ReadingOrder>())
        row->Refresh();
}

static LocStatus FindText(LocID id, LocLanguages language, std::string& text)
{
    text.clear();
    // Counts as success, so that a text made only of words or substitutions can be built on an
    // empty start.
    if (id == LocID())
        return LocStatus::Success;
    for (const LocTable& table : Tables())
        if (int row = table.RowOf(id))
        {
            // The first table with this id decides. If it lacks the language, later tables are not
            // asked, and the caller gets the message instead.
            const LocStatus status = table.TryGetText(row, language, text);
            if (status == LocStatus::NoTextFoundForLanguage)
                text = Format("The text '{0}' has no {1} in Loc_Strings.tsv.", KeyOfText(id.locId), language);
            return status;
        }
    text = Format("Bad Loc Hash ID. There is no text '{0}' in Loc_Strings.tsv.", KeyOfText(id.locId));
    return LocStatus::BadLocHashId;
}

LocStatus LocManager::TryGetTextViaLocHashID(const LocStruct& wanted, LocLanguages language, std::string& text)
{
    LocStatus status = FindText(wanted.locId, language, text);
    if (status == LocStatus::Success)
    {
        // Words come before the substitutions, and the colours last, so that they work on the
        // completed text. A failure message is left as it is.
        text += wanted.words;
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
    TryGetTextViaLocHashID(wanted, language.value_or(currentLanguage), text);
    return text;
}

std::string LocManager::TranslateMessage(std::string_view message)
{
    std::string translated;
    // The body sets the end of the line before the loop removes it from the front.
    for (size_t end; !message.empty(); message.remove_prefix(end))
    {
        end = std::min(message.find('\n'), message.size());
        std::string_view line = message.substr(0, end);
        std::string text;
        // A line that is no key, or has no text in the current language, stays as it came.
        translated += TryGetTextViaLocHashID(line, text) == LocStatus::Success ? text : std::string(line);
        if (end < message.size())
        {
            translated += '\n';
            // Steps over the line feed, which was copied just before, so line breaks are kept,
            // also one at the end.
            ++end;
        }
    }
    return translated;
}

LocID LocManager::GetLocIdWithIdAsString(std::string_view key)
{
    // Logged only: the caller still gets the id made from the empty key.
    if (key.empty())
        Log::Error("Cannot get a LocId with a null or empty string.");
    return key;
}

DESCRIBE(LocNotifier)
{
    c.Extends<Component>();
    c.Operation("ChangeToNextLanguage", &LocNotifier::ChangeToNextLanguage);
    c.Operation("ChangeToPreviousLanguage", &LocNotifier::ChangeToPreviousLanguage);
    c.Operation("ChangeLanguage", &LocNotifier::ChangeLanguage);
}

void LocNotifier::ChangeToNextLanguage()
{
    // One past the last language is allowed here, as ChangeLanguage wraps it: from Thai, 12 + 1 =
    // 13 gives English.
    ChangeLanguage(int(LocManager::CurrentLanguage()) + 1);
}

void LocNotifier::ChangeToPreviousLanguage()
{
    ChangeLanguage(int(LocManager::CurrentLanguage()) - 1);
}

void LocNotifier::ChangeLanguage(int language)
{
    // Must come before saving, which stores the current language and not the number given here.
    LocManager::SetLanguage(LocLanguageFromNumber(language));
    LocManager::SaveLanguageSelection();
}
