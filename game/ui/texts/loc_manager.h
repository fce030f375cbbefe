#pragma once

#include "engine/core/class_info.h"
#include "engine/core/enum_names.h"
#include "engine/scene/component.h"
#include "game/ui/texts/loc_languages.h"
#include "game/ui/texts/loc_struct.h"
#include "game/ui/texts/loc_table.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

class TextMeshEffectSet;

// What a label is for. A language may give each its own font.
ENUM(LocalisationTextDisplayStyleTypes, Default, Header1, Header2, Header3, Header4, Header5, Header6, Header7, Header8,
     Header9, Header10, Body, Header11, Header12, Header13, Header14, Header15, Header16, Header17, Header18, Header19,
     Header20);

// What a language changes about labels. ":ja" leaves them their font, with its letters in the forms that Japanese
// readers know.
struct LocDisplayStyleFontInfo
{
    std::string font;
    float fontSizePercentage = 1; // of the label's own size: 0.9 is a little smaller

    static void Describe(Class<LocDisplayStyleFontInfo>& c);
    friend bool operator==(const LocDisplayStyleFontInfo&, const LocDisplayStyleFontInfo&) = default;
};

// content/settings/LocManagerSettings.json
class LocManagerSettings : public Object
{
public:
    static void Describe(Class<LocManagerSettings>& c);

    MEMBER_ENUM(EnglishOnlyModes, EnglishOnly, EnglishOnlyDuringLiveRelease, AllLanguages);
    EnglishOnlyModes EnglishOnlyMode = EnglishOnlyModes::AllLanguages;

    // A style without an entry takes the one of its language's Default, then that of English. Without any the label
    // keeps its own font.
    LocDisplayStyleFontInfo FindFont(LocLanguages language, LocalisationTextDisplayStyleTypes style) const;

    std::map<LocLanguages, std::map<LocalisationTextDisplayStyleTypes, LocDisplayStyleFontInfo>> fonts;
    Ref<TextMeshEffectSet> textMeshEffects; // of labels that name no others
};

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
