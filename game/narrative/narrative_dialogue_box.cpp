/*
 * Shows one line of dialogue in a speech bubble, with the speaker's name above it, and passes taps
 * on to whoever showed the line. ShowDialogue stores the callback, picks the bubble, sets name and
 * text, and may narrow the box to fit. While enabled, the box also listens for
 * NarrativeContinueEvent, which counts as a tap; Hide disables it and drops the callback.
 */
#include "game/narrative/narrative_dialogue_box.h"

#include "engine/core/log.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/label.h"
#include "game/framework/events/event_manager.h"
#include "game/narrative/narrative_databases.h"
#include "game/narrative/narrative_nodes.h"
#include "game/narrative/narrative_screen_handler.h"
#include "game/records/audio_cues.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(NarrativeCharacterNameBox)
{
    c.Extends<Component>();
    FIELDS(text);
}

void NarrativeCharacterNameBox::ShowName(LocSubstring name)
{
    GetObject().SetActive(true);
    text->Set(std::move(name));
}

void NarrativeCharacterNameBox::Hide()
{
    GetObject().SetActive(false);
}

void NarrativeCharacterNameBox::ShowNameOf(const DialogueNode& line)
{
    const auto actors = SettingsAssets::Get<NarrativeActorDatabase>();
    switch (line.speaker.speakingActorType)
    {
    case SpeakingActorType::Player:
    case SpeakingActorType::SpecificActor:
    {
        auto speaker = actors->GetCharacterData(line.speaker.IdIn(*actors));
        // If the entry stands for nobody just now, the player's character lends his name, and only
        // without him are there question marks.
        if (!speaker)
            speaker = actors->PlayerCharacter();
        return ShowName(speaker ? speaker->CharacterName() : LocSubstring("???"));
    }
    case SpeakingActorType::Unknown:
        return ShowName("???");
    case SpeakingActorType::Narrator:
        return ShowName("");
    }
}

DESCRIBE(NarrativeDialogueBox)
{
    c.Extends<Component>();
    FIELDS(dialogueTextRef, widestText, nameBoxRef, speechBubbles, endOfDialogueIndicator);
    c.Operation("UI_WhenUserTapsOnDialogueBox", &NarrativeDialogueBox::UI_WhenUserTapsOnDialogueBox);
}

void NarrativeDialogueBox::OnEnable()
{
    EventManager::Listen<NarrativeContinueEvent>({this, &NarrativeDialogueBox::UI_WhenUserTapsOnDialogueBox});
}

void NarrativeDialogueBox::OnDisable()
{
    EventManager::RemoveListener<NarrativeContinueEvent>({this, &NarrativeDialogueBox::UI_WhenUserTapsOnDialogueBox});
}

void NarrativeDialogueBox::ShowDialogue(const DialogueNode& line, Callback<void()> onAdvance)
{
    onUserAdvancesDialogue = std::move(onAdvance);
    // Unscaled time, so that the guard against double clicks works the same when the game is
    // slowed or paused.
    shownSince = Time::Unscaled();
    for (const auto& [type, bubble] : speechBubbles)
    {
        bubble->SetActive(false); // so that one shout after the other swells
        bubble->SetActive(type == line.speechBubbleType);
    }
    if (nameBoxRef)
        nameBoxRef->ShowNameOf(line);
    if (endOfDialogueIndicator)
        endOfDialogueIndicator->SetActive(bool(onUserAdvancesDialogue));
    GetObject().SetActive(true);
    // The text must be set before FitText, which measures what the label holds.
    line.dialogueLocHandler.ShowTextOnComponent(*dialogueTextRef);
    if (widestText > 0)
        FitText();
    EventManager::FireGuarded(Au_Narrative_Text_Blip_Stop{}, this);
}

// Two lines of a text are about as long, so that no word stands alone.
void NarrativeDialogueBox::FitText()
{
    const Label& label = dialogueTextRef->GetLabel();
    const float height = label.PreferredSize(widestText).y;
    // Halves the gap between a width that is too narrow and one that fits, keeping the height the
    // text has at its widest. From 600 the gap shrinks to 300, 150, 75, 37.5, 18.75 and 9.375, so
    // six rounds are enough.
    float tooNarrow = 0, width = widestText;
    while (width - tooNarrow > 10)
    {
        const float middle = (tooNarrow + width) / 2;
        // The height alone isn't enough: a long word that can't be broken may stick out sideways
        // without adding a line.
        const glm::vec2 size = label.PreferredSize(middle);
        (size.y > height || size.x > middle ? tooNarrow : width) = middle;
    }
    Rect& box = GetObject().Need<Rect>();
    // Keeps the margin between box and label: with a box of 640, a label of 600 and a text width
    // of 350, the box becomes 390.
    box.SetSize({width + box.Size().x - label.GetRect().Size().x, box.Size().y});
}

void NarrativeDialogueBox::Hide()
{
    onUserAdvancesDialogue = {};
    GetObject().SetActive(false);
}

void NarrativeDialogueBox::UI_WhenUserTapsOnDialogueBox()
{
    static constexpr double doubleClickTime = 0.3;
    // For a line shown at 10.0 seconds, a tap at 10.2 is ignored and one at 10.4 goes through.
    if (Time::Unscaled() >= shownSince + doubleClickTime)
        onUserAdvancesDialogue();
}
