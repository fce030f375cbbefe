#pragma once

#include "engine/core/class_info.h"
#include "game/ui/texts/loc_languages.h"

#include <map>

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
