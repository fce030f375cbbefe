#pragma once

#include "engine/core/callback.h"
#include "engine/core/enum_names.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/text_mesh_effect.h"
#include "game/ui/texts/ui_loc_label_base.h"

class Label;

ENUM(FadeInTypes, Typewriter, Fade);
ENUM(TextStates, FadingIn, AllTextShown);

// How a text that is too long for its label could be shown in two rounds.
struct CulledTextResolutionChart
{
    std::string textThatWasDisplayed;
    std::string suggestedTextToDisplayThisRound;
    std::string suggestedTextToDisplayNextRound;
};

// Writes its text into the Label beside it, in the fonts of the language, with effects, at once or letter by letter:
//     "Label": { "size": 24 }, "UILocLabelTextMesh": { "text": "Button_Continue" }
// Until a text is set, it leaves the Label's own words alone.
class UILocLabelTextMesh : public UILocLabelBase
{
public:
    static void Describe(Class<UILocLabelTextMesh>& c);

    Label& GetLabel() const;

    // Appearing. FadingIn begins anew with each text; AllTextShown ends it.
    TextStates TextState() const { return textState; }
    void SetTextState(TextStates state);
    FadeInTypes FadeInType = FadeInTypes::Typewriter;
    FadeInSpeeds FadeInSpeed = FadeInSpeeds::Normal;
    float FadeInAmount() const { return fadeInAmount; } // 0 to 1
    Callback<void()> OnCharacterFadeIn;                 // in each frame in which the typewriter has come further

    bool HasCulledText() const;
    CulledTextResolutionChart GetCulledTextResolutionChart() const;

protected:
    void OnLateUpdate() override;
    void ApplyFontOverride() override;
    void SetTextContent(const LocLabelText& text) override;

private:
    std::string ParseEffects(std::string text);
    const TextMeshEffectSet& EffectSet() const;
    FadeInSpeeds CurrentFadeInSpeed() const;
    void UpdateTextFadeIn();
    void ShowFadeInAmount();
    void ApplyEffects();

    LocalisationTextDisplayStyleTypes assignedFontStyle = LocalisationTextDisplayStyleTypes::Default;
    Ref<TextMeshEffectSet> textMeshEffects; // in place of the game's

    LocDisplayStyleFontInfo fontOverride; // in place of the following two
    std::string originalFont;
    float originalTextSize = 0;

    std::vector<Ref<TextMeshEffect>> effects;
    std::vector<TextEffectSpan> textEffects;
    TextStates textState = TextStates::AllTextShown;
    float fadeInAmount = 0;
    int visibleCharacterCount = 0;
};
