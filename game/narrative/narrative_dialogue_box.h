#pragma once

#include "engine/core/callback.h"
#include "engine/scene/component.h"

#include <map>

class DialogueNode;
class LocSubstring;
class UILocLabelBase;
class UILocLabelTextMesh;
enum class SpeechBubbleType : std::int32_t;

// Who speaks.
class NarrativeCharacterNameBox : public Component
{
public:
    static void Describe(Class<NarrativeCharacterNameBox>& c);

    void ShowName(LocSubstring name);
    void ShowNameOf(const DialogueNode& line);
    void Hide();

private:
    Ref<UILocLabelBase> text;
};

// A speech bubble: shows one line at a time, whole at once.
class NarrativeDialogueBox : public Component
{
public:
    static void Describe(Class<NarrativeDialogueBox>& c);

    // The callback is called with each tap until the next line, but not with the second one of a double click that
    // brought this one. Without a callback the line stays.
    void ShowDialogue(const DialogueNode& line, Callback<void()> onAdvance);
    void Hide();

    void UI_WhenUserTapsOnDialogueBox(); // or anywhere else, as long as it is seen

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void FitText();

    Ref<UILocLabelTextMesh> dialogueTextRef;
    float widestText = 0; // the box is as wide as its text, up to this; 0 keeps it as it is
    Ref<NarrativeCharacterNameBox> nameBoxRef;
    std::map<SpeechBubbleType, Ref<SceneObject>> speechBubbles;
    Ref<SceneObject> endOfDialogueIndicator; // invites to a tap

    Callback<void()> onUserAdvancesDialogue;
    double shownSince = 0;
};
