#pragma once

#include "engine/scene/component.h"
#include "game/ui/texts/loc_languages.h"
#include "game/ui/texts/loc_struct.h"
#include "game/ui/texts/loc_table.h"

#include <optional>
#include <string>
#include <vector>

// The texts of the game, in the language that the player reads. Labels and services ask here.
class LocManager
{
public:
    // Replaces the tables of the game, and speaks the stored language. A text is taken from the first table that knows
    // its id.
    static void SetTables(std::vector<LocTable> newTables);
    static bool Knows(LocID id);

    // Every label that is seen follows at once. The choice is kept on the device only when it is saved.
    static LocLanguages CurrentLanguage();
    static void SetLanguage(LocLanguages language);
    static void SaveLanguageSelection();
    static void SetStoredLanguage(); // the one that was saved, or else the device's
    static void SetLanguageOfThisRun(std::optional<LocLanguages> language); // goes before the stored one until a save
    static void RefreshAllLocalizedText();

    // The finished text, with its substitutions and colours. On failure it says what is missing.
    static LocStatus TryGetTextViaLocHashID(const LocStruct& wanted, LocLanguages language, std::string& text);
    static LocStatus TryGetTextViaLocHashID(const LocStruct& wanted, std::string& text);
    static std::string GetTextViaLocHashID(const LocStruct& wanted, std::optional<LocLanguages> language = {});

    // Services hand over their messages in English. A line that is itself a key of the tables becomes its text.
    static std::string TranslateMessage(std::string_view message);

    // For keys that come from data: a missing one is an error in that data.
    static LocID GetLocIdWithIdAsString(std::string_view key);
};

// Lets buttons change the language, and keeps the choice.
class LocNotifier : public Component
{
public:
    static void Describe(Class<LocNotifier>& c);

    void ChangeToNextLanguage();
    void ChangeToPreviousLanguage();
    void ChangeLanguage(int language); // after the last comes the first
};
