/*
 * Gives the handlers that show nodes a common way in and out, and shows the narrator's lines. A
 * tap goes out as events instead of calling a box. The narrator's handler is ready to move on when
 * its box calls OnDialogueAdvanced, or at once if its line has no text.
 */
#include "game/narrative/narrative_screen_handler.h"

#include "engine/core/log.h"
#include "engine/device/preferences.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_object.h"
#include "game/framework/events/event_manager.h"
#include "game/narrative/narrative_dialogue_box.h"
#include "game/narrative/narrative_nodes.h"
#include "game/records/audio_cues.h"

DESCRIBE(NarrativeScreenHandlerBase)
{
    c.Extends<Component>();
    c.Operation("UI_UserClickedOnScreen", &NarrativeScreenHandlerBase::UI_UserClickedOnScreen);
}

void NarrativeScreenHandlerBase::Show(NarrativeNodes nodes)
{
    // StartHandler gets no argument and reads NodesToResolve, so the nodes must be in place before
    // it runs.
    NodesToResolve = std::move(nodes);
    GetObject().SetActive(true);
    StartHandler();
}

void NarrativeScreenHandlerBase::Exit()
{
    ExitHandler();
    GetObject().SetActive(false);
}

void NarrativeScreenHandlerBase::UI_UserClickedOnScreen()
{
    static constexpr const char* HasSentFirstInteractEventKey = "HasSentFirstInteractEvent";
    if (!Preferences::GetInt(HasSentFirstInteractEventKey))
    {
        // The mark is set before the event goes out, so a listener that led back here would not
        // send a second one.
        Preferences::SetInt(HasSentFirstInteractEventKey, 1);
        EventManager::FireGuarded(FirstInteractionEvent{float(Time::SinceStart())}, this);
        Log::Info("Sent first interaction event!");
    }
    EventManager::FireGuarded(NarrativeContinueEvent{}, this);
    EventManager::FireGuarded(Au_Narrative_Skip_Text{}, this);
}

DESCRIBE(NarraratorDialogueScreenHandler)
{
    c.Extends<NarrativeScreenHandlerBase>();
    FIELDS(playerCharacterDialogueBoxRef);
}

bool NarraratorDialogueScreenHandler::CanEnterScreenHandler(const NarrativeNodeBase& node) const
{
    auto line = dynamic_cast<const DialogueNode*>(&node);
    return line && line->speaker.speakingActorType == SpeakingActorType::Narrator;
}

void NarraratorDialogueScreenHandler::StartHandler()
{
    // Has to come before the loop: LeaveOut sets it to true during the loop, and a later reset
    // would leave the story waiting.
    isReadyToAdvanceFromDialogue = false;
    for (const Ref<NarrativeNodeBase>& node : NodesToResolve)
        if (auto line = node.As<DialogueNode>(); !line->dialogueLocHandler.GetStringToDisplay().empty())
            SetDialogueNode(*line);
        else
            LeaveOut();
}

void NarraratorDialogueScreenHandler::LeaveOut()
{
    Log::Error(GetObject().Path() + ": a line without a text is left out");
    // An earlier line may still stand in the box. Without the call below, the controller would
    // wait for a line that is never shown.
    playerCharacterDialogueBoxRef->Hide();
    OnDialogueAdvanced();
}

void NarraratorDialogueScreenHandler::SetDialogueNode(const DialogueNode& line)
{
    playerCharacterDialogueBoxRef->ShowDialogue(line, {this, &NarraratorDialogueScreenHandler::OnDialogueAdvanced});
}
