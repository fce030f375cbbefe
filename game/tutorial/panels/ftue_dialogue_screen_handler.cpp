#include "game/tutorial/panels/ftue_dialogue_screen_handler.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/services/service.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_dialogue_box.h"
#include "game/tutorial/panels/pnl_darkenator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(FtueDialogueScreenHandler)
{
    c.Extends<NarraratorDialogueScreenHandler>();
    FIELDS(faceOfLesson, roomForFace, headOfPaper, canvasGroup, alphaTransitionTime);
}

void FtueDialogueScreenHandler::Initialise(NarrativeController& newController)
{
    controller = &newController;
    darkenator = &Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Darkenator>(UIPanelIds::Darkenator);
}

void FtueDialogueScreenHandler::OnEnable()
{
    canvasGroup->alpha = 0;
}

void FtueDialogueScreenHandler::StartHandler()
{
    const bool isLesson = bool(controller->CurrentDialogueSceneOwner().As<ILessons>());
    accompaniesArrow = isLesson && darkenator->IsOpen() && controller->NextNodes().empty();
    faceOfLesson->SetActive(isLesson);
    headOfPaper->SetActive(!isLesson);
    SetPosition(isLesson ? roomForFace : 0, 0);
    NarraratorDialogueScreenHandler::StartHandler();
}

void FtueDialogueScreenHandler::SetDialogueNode(const DialogueNode& line)
{
    if (accompaniesArrow)
        playerCharacterDialogueBoxRef->ShowDialogue(line, {});
    else
        NarraratorDialogueScreenHandler::SetDialogueNode(line);
}

void FtueDialogueScreenHandler::UpdateHandler()
{
    if (accompaniesArrow)
        GetOutOfTheWay();
    MatchVisibility();
}

// Beside the middle; 0 is the lower edge, 1 the upper one.
void FtueDialogueScreenHandler::SetPosition(float x, float normalisedY)
{
    Rect& box = playerCharacterDialogueBoxRef->GetObject().Need<Rect>();
    const glm::vec2 place{0.5f, normalisedY};
    box.SetPlace({.anchorMin = place, .anchorMax = place, .pivot = place, .offset = {x, 0}, .size = box.Size()});
}

void FtueDialogueScreenHandler::GetOutOfTheWay()
{
    const Rect& box = playerCharacterDialogueBoxRef->GetObject().Need<Rect>();
    if (darkenator->PointsInto(box.ScreenArea()))
        SetPosition(box.Offset().x, 1 - box.Place().pivot.y);
}

void FtueDialogueScreenHandler::MatchVisibility()
{
    const bool isSeen = !accompaniesArrow || darkenator->IsAnyPointerVisible() || darkenator->IsDark();
    const float step = alphaTransitionTime > 0 ? Time::UnscaledDelta() / alphaTransitionTime : 1;
    canvasGroup->alpha = std::clamp(canvasGroup->alpha + (isSeen ? step : -step), 0.0f, 1.0f);
}
