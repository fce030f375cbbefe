#pragma once

#include "engine/ui/pointer.h"
#include "game/narrative/narrative_graph.h"

class DialogueNode;
class NarrativeController;
class NarrativeDialogueBox;

// The dialogue shall go on. The box that speaks hears it.
struct NarrativeContinueEvent
{
};

// The player has tapped a dialogue on this device for the first time.
struct FirstInteractionEvent
{
    float gameLoadTime = 0; // seconds since the game was started
};

// Shows some kinds of nodes on its object, below the panel "Narrative". The controller offers each batch of nodes to
// the handlers in their order, and goes on when all that took some are ready.
class NarrativeScreenHandlerBase : public Component, public PointerListener
{
public:
    static void Describe(Class<NarrativeScreenHandlerBase>& c);

    virtual int Order() const { return 0; } // the lower chooses first
    virtual bool CanEnterScreenHandler(const NarrativeNodeBase& node) const = 0;
    virtual bool IsReadyToMoveOn() const = 0;
    // Whether taps and keys are for the dialogue alone.
    virtual bool HoldsPlayer() const { return true; }

    virtual void Initialise(NarrativeController&) {}
    virtual void OnNewNarrativeDialogueStarted() {} // whoever will show it
    virtual void StartHandler() {}                  // with its new nodes
    virtual void UpdateHandler() {}
    virtual void ExitHandler() {}

    void Show(NarrativeNodes nodes);
    void Exit();

    void UI_UserClickedOnScreen();
    bool CanDrag(glm::vec2) const override { return true; } // so that who wants to drag the city misses no line

protected:
    NarrativeNodes NodesToResolve;
};

// What the narrator says: a line in a box, and nobody to be seen.
class NarraratorDialogueScreenHandler : public NarrativeScreenHandlerBase
{
public:
    static void Describe(Class<NarraratorDialogueScreenHandler>& c);

    bool CanEnterScreenHandler(const NarrativeNodeBase& node) const override;
    bool IsReadyToMoveOn() const override { return isReadyToAdvanceFromDialogue; }
    void StartHandler() override;

protected:
    virtual void SetDialogueNode(const DialogueNode& line);
    void OnDialogueAdvanced() { isReadyToAdvanceFromDialogue = true; }

    Ref<NarrativeDialogueBox> playerCharacterDialogueBoxRef;

private:
    void LeaveOut();

    bool isReadyToAdvanceFromDialogue = false;
};
