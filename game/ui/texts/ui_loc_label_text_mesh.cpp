/*
 * Puts a looked-up text into the Label beside it, in the font of the language, and lets it fade in
 * and carry effects. Refresh of the base first calls ApplyFontOverride, then SetTextContent, which
 * collects the effect spans and restarts a running fade. From then on OnLateUpdate does the work
 * of a frame: fading writes alpha into the meshes, and the effects change the letters after it.
 * For a text too long for its label, GetCulledTextResolutionChart says where to part it.
 */
#include "game/ui/texts/ui_loc_label_text_mesh.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "engine/text/upper_case.h"
#include "engine/ui/label.h"
#include "game/ui/texts/loc_manager.h"

#include <cmath>

DESCRIBE(UILocLabelTextMesh)
{
    c.Extends<UILocLabelBase>();
    FIELDS(assignedFontStyle, textMeshEffects, textState, FadeInType, FadeInSpeed);
}

Label& UILocLabelTextMesh::GetLabel() const
{
    return GetObject().Need<Label>();
}

void UILocLabelTextMesh::SetTextContent(const LocLabelText& text)
{
    Label& label = GetLabel();
    TextDirection direction = text.rightToLeft ? TextDirection::RightToLeft : TextDirection::Automatic;
    // The layout is only touched for a new direction or a message; wrapping, once turned on for a
    // message, stays on.
    if (direction != label.direction || text.isMessage)
    {
        label.direction = direction;
        label.wrap |= text.isMessage;
        label.overflow = text.isMessage ? TextOverflow::Overflow : label.overflow;
        label.OnFieldsChanged();
    }

    // Texts without a brace skip ParseEffects, so the old spans have to go here.
    textEffects.clear();
    label.SetText(text.text.find('{') == std::string::npos ? text.text : ParseEffects(text.text));
    if (textState == TextStates::FadingIn)
        SetTextState(textState);
}

const TextMeshEffectSet& UILocLabelTextMesh::EffectSet() const
{
    return textMeshEffects ? *textMeshEffects : *SettingsAssets::Get<LocManagerSettings>()->textMeshEffects;
}

std::string UILocLabelTextMesh::ParseEffects(std::string text)
{
    effects.clear();
    std::vector<TextEffectTag> tags;
    for (TextMeshEffect* effect : EffectSet().Effects())
    {
        effects.push_back(effect);
        // Both lists grow in step, because a span names its effect by index.
        tags.push_back({effect->GetObject().name, effect->bold, effect->italic, effect->size});
    }
    // Effects count letters, and capitals may be more of them.
    if (GetLabel().capitals)
        text = UpperCase(text);
    return ParseTextEffects(std::move(text), tags, textEffects, GetObject().Path());
}

// What the label is given meanwhile by code stays: it is only touched when its language wants another font.
void UILocLabelTextMesh::ApplyFontOverride()
{
    LocDisplayStyleFontInfo wanted =
        SettingsAssets::Get<LocManagerSettings>()->FindFont(LocManager::CurrentLanguage(), assignedFontStyle);
    if (wanted == fontOverride)
        return;
    Label& label = GetLabel();
    // The label's own font is saved only on the step away from the defaults; between two overrides
    // the label holds the earlier override's font.
    if (fontOverride == LocDisplayStyleFontInfo())
    {
        originalFont = label.Font();
        originalTextSize = label.FontSize();
    }
    fontOverride = wanted;
    bool isOwnFont = wanted.font.empty() || wanted.font.starts_with(':');
    // An original font "Main" and ":ja" give "Main:ja"; an empty name gives "Main" back.
    label.SetFont(isOwnFont ? originalFont + wanted.font : wanted.font);
    // A size of 25 at 0.9 becomes 22, while a percentage of 1 keeps a fractional size whole.
    label.SetFontSize(wanted.fontSizePercentage == 1 ? originalTextSize
                                                     : std::trunc(originalTextSize * wanted.fontSizePercentage));
}

void UILocLabelTextMesh::SetTextState(TextStates state)
{
    textState = state;
    if (state == TextStates::AllTextShown)
        return GetLabel().ResetMeshes();
    fadeInAmount = 0;
    visibleCharacterCount = 0;
    ShowFadeInAmount();
}

void UILocLabelTextMesh::OnLateUpdate()
{
    // The end of a fade resets the meshes, so effects have to come after it to be seen in the same
    // frame.
    if (textState == TextStates::FadingIn)
        UpdateTextFadeIn();
    if (!textEffects.empty())
        ApplyEffects();
}

// Words that appear at a speed of their own slow down or hurry up the text while it is among them.
FadeInSpeeds UILocLabelTextMesh::CurrentFadeInSpeed() const
{
    FadeInSpeeds speed = FadeInSpeed;
    // At 0.25 of 40 letters this is 10. Of several spans around it, the last with a speed of its
    // own decides.
    float reached = std::nearbyint(fadeInAmount * float(GetLabel().Info().characters.size()));
    for (const TextEffectSpan& span : textEffects)
        if (span.startCharacterIndex <= reached && reached <= span.endCharacterIndex)
            speed = effects[span.effect]->fadeInSpeed.value_or(speed);
    return speed;
}

void UILocLabelTextMesh::UpdateTextFadeIn()
{
    if (FadeInSpeed == FadeInSpeeds::Instant)
        return ShowFadeInAmount(); // its owner says when
    float speed = EffectSet().Speed(CurrentFadeInSpeed());
    // 100 letters at 50 a second gain 0.5 each second; the lower limit of 1 avoids a division by
    // zero for an empty text.
    fadeInAmount += Time::Delta() * speed / std::max(float(GetLabel().Info().characters.size()), 1.0f);
    ShowFadeInAmount();
    if (fadeInAmount >= 1 || GetLabel().Info().characters.empty())
        SetTextState(TextStates::AllTextShown);
}

void UILocLabelTextMesh::ShowFadeInAmount()
{
    Label& label = GetLabel();
    const std::vector<TextCharacter>& characters = label.Info().characters;
    int shown = 0;
    for (size_t i = 0; i < characters.size(); ++i)
    {
        constexpr float softness = 0.05f; // on both sides, as a part of the text
        float place = characters.size() > 1 ? float(i) / float(characters.size() - 1) : 0;
        // In a fade, a letter at place 0.5 goes from unseen at 0.45 to full at 0.55. The limits
        // let the first letter start at 0 and the last be full at 1.
        float low = std::max(place - softness, 0.0f), high = std::min(place + softness, 1.0f);
        float alpha = FadeInType == FadeInTypes::Fade ? std::clamp((fadeInAmount - low) / (high - low), 0.0f, 1.0f)
                                                      : float(place < fadeInAmount);
        // Blanks count too, so this stands before the check for visible letters.
        shown += alpha == 1;
        if (!characters[i].visible)
            continue;
        glm::u8vec4* colours = &label.Meshes()[characters[i].mesh].colors[characters[i].firstVertex];
        for (int corner = 0; corner < 4; ++corner)
            colours[corner].a = std::uint8_t(alpha * characters[i].color.a);
    }
    // One call covers all letters that appeared in this step, and none comes when the count stays
    // or falls.
    if (FadeInType == FadeInTypes::Typewriter && shown > std::exchange(visibleCharacterCount, shown))
        OnCharacterFadeIn();
}

void UILocLabelTextMesh::ApplyEffects()
{
    Label& label = GetLabel();
    TextLayout& text = label.LaidOut(label.GetRect().LocalArea());
    for (const TextEffectSpan& span : textEffects)
        effects[span.effect]->ApplyEffect(text, span.startCharacterIndex, span.endCharacterIndex);
}

bool UILocLabelTextMesh::HasCulledText() const
{
    return GetLabel().Info().firstOverflowing >= 0;
}

CulledTextResolutionChart UILocLabelTextMesh::GetCulledTextResolutionChart() const
{
    const std::string& text = GetLabel().Text();
    if (!HasCulledText())
        return {text, text, ""};
    const TextInfo& info = GetLabel().Info();
    size_t culled = size_t(info.characters[info.firstOverflowing].byte);
    // "Hello big world", cut at the "r", gives "Hello big wo", "Hello big" and "world".
    size_t blank = text.find_last_of(" \n", culled);
    if (blank == std::string::npos) // one long word
        return {text.substr(0, culled), text.substr(0, culled), text.substr(culled)};
    return {text.substr(0, culled), text.substr(0, blank), text.substr(blank + 1)};
}
