/*
 * Places and fades the box with the narrator's line. StartHandler decides whether the line merely
 * accompanies the arrow of a lesson. That flag then settles how the line is shown, whether it
 * holds the player, and whether UpdateHandler moves it aside and fades it with the arrow.
 * PNL_Darkenator is asked where its arrows point and whether they can be seen.
 */
#include "game/tutorial/panels/ftue_dialogue_screen_handler.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "game/framework/services/service.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_dialogue_box.h"
#include "game/tutorial/panels/pnl_darkenator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(FtueDialogueScreenHandler)
{
    c.Extends<NarraratorDialogueScreenHandler>();
    FIELDS(faceOfLesson, roomForFace, roomForOffers, headOfPaper, canvasGroup, alphaTransitionTime);
}

void FtueDialogueScreenHandler::Initialise(NarrativeController& newController)
{
    // StartHandler and UpdateHandler use both pointers unchecked, so this has to come first.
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
    // The overlay must be open by now: Steps::Show_Darkenator enables it before it requests the
    // words. The answer stays the same until the next StartHandler.
    accompaniesArrow = isLesson && darkenator->IsOpen() && controller->NextNodes().empty();
    faceOfLesson->SetActive(isLesson);
    headOfPaper->SetActive(!isLesson);
    StandAt({0.5f, 0}, isLesson ? roomForFace : 0);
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

// The part of the room between counters and tabs: 0, 0 is its lower left corner. The box is x beside it.
void FtueDialogueScreenHandler::StandAt(glm::vec2 place, float x)
{
    Rect& box = playerCharacterDialogueBoxRef->GetObject().Need<Rect>();
    // Anchor and pivot are the same point, so the box touches the room there before x moves it.
    // With {1, 1} and x = -200, its right edge is 200 left of the room's.
    box.SetPlace({.anchorMin = place, .anchorMax = place, .pivot = place, .offset = {x, 0}, .size = box.Size()});
}

bool FtueDialogueScreenHandler::IsInTheWay() const
{
    const auto pictures = faceOfLesson->FindAll<Graphic>(false);
    return darkenator->PointsInto(playerCharacterDialogueBoxRef->GetObject().Need<Rect>().ScreenArea()) ||
           std::ranges::any_of(pictures, [this](const Graphic* part)
                               { return darkenator->PointsInto(part->GetRect().ScreenArea()); });
}

// From the tabs up to the counters on the right, or back. In the middle of a city stands the next house.
void FtueDialogueScreenHandler::GetOutOfTheWay()
{
    const Rect& box = playerCharacterDialogueBoxRef->GetObject().Need<Rect>();
    auto change = [&]
    {
        // The pivot tells where the box stands, and it is read afresh on each call. So a second
        // change undoes the first: 0 goes to 1, then back to 0.
        if (box.Place().pivot.y == 0)
            StandAt({1, 1}, -roomForOffers);
        else
            StandAt({0.5f, 0}, roomForFace);
    };
    if (!IsInTheWay())
        return;
    change();
    if (IsInTheWay()) // there, too: then he needn't wander about
        change();
}

void FtueDialogueScreenHandler::MatchVisibility()
{
    const bool isSeen = !accompaniesArrow || darkenator->IsAnyPointerVisible() || darkenator->IsDark();
    // With a transition of 0.5 seconds, a frame of 0.1 changes alpha by 0.2. A time of zero
    // switches at once.
    const float step = alphaTransitionTime > 0 ? Time::UnscaledDelta() / alphaTransitionTime : 1;
    canvasGroup->alpha = std::clamp(canvasGroup->alpha + (isSeen ? step : -step), 0.0f, 1.0f);
}
