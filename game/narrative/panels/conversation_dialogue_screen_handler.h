#pragma once

#include "game/narrative/narrative_actors.h"
#include "game/narrative/narrative_screen_handler.h"

#include <glm/vec2.hpp>

class NarrativeCharacterController;

// One side of a conversation.
struct ConversationSide
{
    static void Describe(Class<ConversationSide>& c);

    std::vector<Ref<NarrativeCharacterController>> characters; // the first places are taken first
    Ref<NarrativeDialogueBox> dialogueBox;
    glm::vec2 spawnOffset{0}; // from where they come in, seen from their places
};

// People who talk: whoever joins comes in from his side, and who speaks has his words below him.
class ConversationDialogueScreenHandler : public NarrativeScreenHandlerBase
{
public:
    static void Describe(Class<ConversationDialogueScreenHandler>& c);

    int Order() const override { return 1; }
    bool CanEnterScreenHandler(const NarrativeNodeBase& node) const override; // a line of somebody who is seen
    bool IsReadyToMoveOn() const override { return isReadyToAdvanceFromDialogue; }

    void Initialise(NarrativeController& newController) override;
    void OnNewNarrativeDialogueStarted() override;
    void StartHandler() override;
    void UpdateHandler() override;
    void ExitHandler() override;

private:
    Task<> ShowLine(Ref<DialogueNode> line);
    bool BringBackOthers();
    bool SendAway();
    bool MoveAndLetIn();
    void Speak(const DialogueNode& line);
    void OnDialogueAdvanced();
    void HideEverybody();
    void HideAllDialogueBoxes();

    NarrativeCharacterController* FindPlaceOf(const std::string& characterId) const; // null when he isn't seen
    void ComeIn(const std::string& characterId, ActorStandingPositions side);

    std::map<ActorStandingPositions, ConversationSide> sides;
    float actorRevealSpawnDuration = 0.5f; // seconds
    float nonSpeakingBrightness = 0.8f;
    float transitionSpeed = 0.15f; // seconds

    NarrativeController* controller = nullptr;
    Task<> staging; // of the line
    std::string previousSpeakerId;
    int currentNodesResolved = 0;
    bool previouslyExitedScreenDuringThisDialogue = false; // others speak in between
    bool isReadyToAdvanceFromDialogue = false;
};
