#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"
#include "engine/text/text_layout.h"
#include "game/ui/texts/loc_label_text.h"

#include <optional>

// How fast a text appears. Instant: all at once, when its owner says so.
ENUM(FadeInSpeeds, Normal, Slow, Fast, Instant);

// Draws words of a text in a way of their own. The tables mark them by the name of the effect's object:
// "That is {gold}a lot{/gold} of money."
class TextMeshEffect : public Component
{
public:
    static void Describe(Class<TextMeshEffect>& c);

    // In each frame anew, from the letters as they were laid out. How far they can be seen through is not its business.
    virtual void ApplyEffect(TextLayout& text, int startCharacterIndex, int endCharacterIndex) const = 0;

    bool bold = false;
    bool italic = false;
    float size = 1;                          // of the letters, as a part of the others': lines make room for them
    std::optional<FadeInSpeeds> fadeInSpeed; // while the text appears within these words
};

// Only what all effects do.
class SimpleTextMeshEffect : public TextMeshEffect
{
public:
    static void Describe(Class<SimpleTextMeshEffect>& c);
    void ApplyEffect(TextLayout&, int, int) const override {}
};

class ColourTextMeshEffect : public TextMeshEffect
{
public:
    static void Describe(Class<ColourTextMeshEffect>& c);
    void ApplyEffect(TextLayout& text, int startCharacterIndex, int endCharacterIndex) const override;

    glm::vec4 colour{0};
};

// Each letter trembles by itself.
class ShakeTextMeshEffect : public ColourTextMeshEffect
{
public:
    static void Describe(Class<ShakeTextMeshEffect>& c);
    void ApplyEffect(TextLayout& text, int startCharacterIndex, int endCharacterIndex) const override;

    float shakeFrequency = 0; // how fast
    float shakeAmplitude = 0; // how far, in canvas units
    float baseScale = 1;
    float scaleShakeFrequency = 0;
    float scaleShakeAmplitude = 0;
};

// Larger letters, which also move away from the middle of the label by as much.
class TextSizeMeshEffect : public TextMeshEffect
{
public:
    static void Describe(Class<TextSizeMeshEffect>& c);
    void ApplyEffect(TextLayout& text, int startCharacterIndex, int endCharacterIndex) const override;

    float textScale = 1;
    glm::vec4 textColour{58 / 255.0f, 63 / 255.0f, 87 / 255.0f, 1};
};

// Lets the words of a text come down one after the other. How far it has come goes from 0 to 1; the answer is how many
// are there.
int StampWords(TextLayout& text, float part);

// The effects that a label's texts may use: those below its object. Where several meet, the later is drawn over the
// earlier.
class TextMeshEffectSet : public Component
{
public:
    static void Describe(Class<TextMeshEffectSet>& c);

    std::vector<TextMeshEffect*> Effects() const;
    float Speed(FadeInSpeeds speed) const; // characters a second

    float SlowFadeInSpeed = 10;
    float NormalFadeInSpeed = 50;
    float FastFadeInSpeed = 90;
};
