#pragma once

#include "engine/scene/scene_object.h"
#include "game/narrative/narrative_actors.h"
#include "game/narrative/narrative_events.h"
#include "game/narrative/narrative_nodes.h"

class NarrativeScreenHandlerBase;

// Walks through a dialogue, batch of nodes by batch, and lets the screen handlers below its object show them. Each
// dialogue that begins ends with a NarrativeSceneExited, whatever comes between.
class NarrativeController : public Component
{
public:
    static void Describe(Class<NarrativeController>& c);
    static NarrativeController* Instance(); // the one of the panel "Narrative"; none before the panels are there
    void Initialise();

    // A dialogue that its owner was promised to keep goes on where it stood. Any other begins anew, and the one that is
    // played gives way.
    void SetDialogueScene(const Ref<NarrativeGraph>& graph, const Ref<Object>& owner,
                          ExitAnytimeSettings settings = {true, true});
    bool IsDialogueSceneActive() const { return bool(currentDialogueScene); } // it is played, or kept
    bool IsDialogueSceneActive(const Ref<NarrativeGraph>& graph, const Ref<Object>& owner) const;

    void UI_ExitNarrativeScene() { ExitNarrativeScene(NarrativeEvents::ExitReason::UserExit); }
    void ExitNarrativeScene(NarrativeEvents::ExitReason reason); // nothing happens when none is played
    bool CanGoBack() const;
    void GoBack(); // by Escape or the cross above it, if he may

    MEMBER_ENUM(ControllerState, NotInDialogueScene, PlayingDialogue, DialogueFinished);
    ControllerState CurrentState() const { return state; }
    const Ref<NarrativeGraph>& CurrentDialogueScene() const { return currentDialogueScene; }
    const Ref<Object>& CurrentDialogueSceneOwner() const { return currentDialogueSceneOwner; }
    const NarrativeNodes& CurrentNodes() const { return currentNodes; }
    NarrativeNodes NextNodes() const; // what follows these
    const NarrativeActors& Actors() const { return actors; }
    std::optional<ScreenEffectNode::ScreenEffect> CurrentScreenEffect() const { return currentScreenEffect; }
    const std::string& CurrentEnvironment() const { return currentEnvironment; } // behind it; none at first
    bool HoldsPlayer() const; // taps and keys are for the dialogue alone

protected:
    void OnUpdate() override;

private:
    struct ScreenHandlerTracker
    {
        NarrativeScreenHandlerBase* screenHandler = nullptr;
        NarrativeNodes nodesBeingHandled;
    };

    void Play(const char* what, const std::function<void()>& step);
    void Begin();
    void UpdateHandlers();
    void TryMoveOnToNextNodesBatch();
    void SetNodes(NarrativeNodes batch);
    void EnterNode(NarrativeNodeBase& node);
    bool HasUsedNodeBefore(const NarrativeNodeBase& node) const;
    std::vector<ScreenHandlerTracker> GetScreenHandlers() const;

    static inline WeakRef instance;

    std::vector<NarrativeScreenHandlerBase*> narrativeScreenHandlers; // by their order
    ControllerState state = ControllerState::NotInDialogueScene;
    Ref<NarrativeGraph> currentDialogueScene;
    Ref<Object> currentDialogueSceneOwner;
    ExitAnytimeSettings currentAnytimeExitSettings;

    NarrativeNodes currentNodes;
    std::vector<NarrativeNodes> nodesStack; // all batches before
    NarrativeNodes fallbackNodesWhenDialogueFinished;
    std::vector<ScreenHandlerTracker> currentScreenHandlers;
    std::optional<ScreenEffectNode::ScreenEffect> currentScreenEffect;
    std::string currentEnvironment;
    NarrativeActors actors;
};
