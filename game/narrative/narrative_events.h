#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/object.h"

#include <optional>
#include <string>

class NarrativeGraph;

// How the player may leave a dialogue before its end.
struct ExitAnytimeSettings
{
    bool isAllowedToExitAtAnytime = false; // by Escape
    bool shouldResetDialogueScene = false; // it begins anew next time, and doesn't go on
};

namespace NarrativeEvents
{
// Interrupted: another dialogue, or another screen, has taken its place. Whoever wants to tell it asks again.
ENUM(ExitReason, DialogueFinished, UserExit, Interrupted);

// Whoever wants a dialogue fires this; the panel "Narrative" plays it.
struct RequestNarrative
{
    Ref<NarrativeGraph> dialogueScene;
    Ref<Object> narrativeDialogueSceneOwner; // who asks, and knows the end by it
    std::optional<ExitAnytimeSettings> exitAnytimeSettings;
};

struct NarrativeSceneExited
{
    Ref<NarrativeGraph> dialogueScene;
    Ref<Object> narrativeDialogueOwner;
    ExitReason exitReason = ExitReason::DialogueFinished;
};
} // namespace NarrativeEvents

// How far the player has read in one of the first cities: for the reports.
struct NarrativeInteractionEvent
{
    std::string NarrativeInteraction; // "ADVANCED", or "DISMISSED" after the last line
    std::string NarrativeId;
    int NarrativeStep = 0;
};
