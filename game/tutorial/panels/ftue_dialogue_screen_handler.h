#pragma once

#include "game/narrative/narrative_screen_handler.h"

class CanvasGroup;
class PNL_Darkenator;

// The narrator's lines: Tino says them during a lesson, and else they stand in the evening paper.
//
// While the arrow of a lesson is there, its last line stays and holds nobody: only the lesson ends it. It keeps out of
// the arrow's way, and is seen only as long as there is something to point at.
class FtueDialogueScreenHandler : public NarraratorDialogueScreenHandler
{
public:
    static void Describe(Class<FtueDialogueScreenHandler>& c);

    void Initialise(NarrativeController& newController) override;
    void StartHandler() override;
    void UpdateHandler() override;
    bool HoldsPlayer() const override { return !accompaniesArrow; }

protected:
    void OnEnable() override;
    void SetDialogueNode(const DialogueNode& line) override;

private:
    void StandAt(glm::vec2 place, float x);
    bool IsInTheWay() const; // he or his words
    void GetOutOfTheWay();
    void MatchVisibility();

    Ref<SceneObject> faceOfLesson;
    float roomForFace = 0;   // left of the box
    float roomForOffers = 0; // right of it, at the upper edge
    Ref<SceneObject> headOfPaper;
    Ref<CanvasGroup> canvasGroup;
    float alphaTransitionTime = 0; // seconds

    NarrativeController* controller = nullptr;
    PNL_Darkenator* darkenator = nullptr;
    bool accompaniesArrow = false;
};
