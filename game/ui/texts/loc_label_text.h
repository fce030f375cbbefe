#pragma once

#include "game/ui/texts/loc_struct.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// What a label writes for a text of the tables.
struct LocLabelText
{
    std::string text;
    bool rightToLeft = false; // a text of digits and Latin letters reads left to right in every language
    bool isMessage = false;   // not the text but why there is none: the label makes room for all of it
};

// A text that can't be found is logged with the label's name. Developers then see the message, players the English
// text.
LocLabelText ResolveLabelText(const LocStruct& wanted, std::string_view labelName, bool developerBuild);

// An effect as texts know it: "{code}words{/code}", in any case.
struct TextEffectTag
{
    std::string code;
    bool bold = false;
    bool italic = false;
    float size = 1;
};

// The characters that an effect is drawn on, counted in the text as it is laid out: markup is none, a space is one.
struct TextEffectSpan
{
    int effect = 0;
    int startCharacterIndex = 0;
    int endCharacterIndex = 0; // the first one after

    friend bool operator==(const TextEffectSpan&, const TextEffectSpan&) = default;
};

// Takes the effects' tags out of a text and tells where they were: effect by effect, outer spans first.
std::string ParseTextEffects(std::string text, std::span<const TextEffectTag> effects,
                             std::vector<TextEffectSpan>& spans, std::string_view labelName);
