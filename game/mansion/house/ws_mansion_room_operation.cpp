/*
 * Shows over the war room whether somebody is out or back. Each OnLateUpdate derives the visible
 * parts from the counts of OperationService and turns the gears by the clock, so the bubble keeps
 * no progress of its own. A tap goes to the scene, which selects the room.
 */
#include "game/mansion/house/ws_mansion_room_operation.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "game/framework/services/service.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/operation_service.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

DESCRIBE(WS_MansionRoomOperation)
{
    using T = WS_MansionRoomOperation;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(unlockedContent, restingContent, inProgressContent, leftGearIcon, rightGearIcon, rotateSpeed,
           claimableContent);
    c.Operation("UI_BtnClicked", &T::UI_BtnClicked);
}

void WS_MansionRoomOperation::Init(MansionRoomArt& room)
{
    mansionRoomArt = &room;
    // MansionScene::PointAtFirstErrand looks for the bubble under this name, not under that of the
    // room type.
    GetObject().name = "Operations";
    GetObject().Need<WorldSpaceToScreenSpace>().parent = &room.BubblePlace();
}

void WS_MansionRoomOperation::OnLateUpdate()
{
    if (!mansionRoomArt || !IMansionScene::Active)
        return;
    const bool isOpen = MansionService::GetRoomUnlockedState(mansionRoomArt->Settings()) == MansionRoomState::Unlocked;
    const bool isAnybodyOut = Service::Get<OperationService>().CountIn(OperationState::InProgress) > 0;
    unlockedContent->SetActive(isOpen);
    inProgressContent->SetActive(isAnybodyOut);
    restingContent->SetActive(!isAnybodyOut);
    // Independent of the two above: with one man out and another back, the gears and the sign are
    // seen together.
    claimableContent->SetActive(Service::Get<OperationService>().CountIn(OperationState::Completed) > 0);
    // The angle comes from the clock and isn't added up, so the frame rate doesn't matter: at 45
    // degrees a second it is 450 after 10 seconds, a full turn and a quarter.
    const float turn = float(Time::Now() * double(rotateSpeed));
    // Equal angles with opposite signs make the gears run against each other.
    leftGearIcon->SetLocalRotation(glm::angleAxis(glm::radians(-turn), glm::vec3(0, 0, 1)));
    rightGearIcon->SetLocalRotation(glm::angleAxis(glm::radians(turn), glm::vec3(0, 0, 1)));
}

void WS_MansionRoomOperation::UI_BtnClicked()
{
    IMansionScene::Active->SelectRoom(mansionRoomArt->Type());
}
