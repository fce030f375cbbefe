/*
 * Holds the house screen together: Init wires camera, bubbles and actors, and each UpdateScene
 * turns a tap into a ray, the ray into a room and the room into a selection. The state shared by
 * the methods is selectedRoom, which FlagRoomAsSelected fills and ClearSelection empties.
 * MansionService and the bubbles over the rooms reach the scene through IMansionScene::Active, so
 * they see it from Init until OnDisable. Lessons are answered by pointing at a bubble found by its
 * name, and the arrows at the end step from the chosen room to a neighbour.
 */
#include "game/mansion/house/mansion_scene.h"

#include "engine/core/value_types.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "game/city/camera/camera_controller.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/mansion/house/mansion_art.h"
#include "game/mansion/house/mansion_capo_actor_manager.h"
#include "game/mansion/house/mansion_room_art.h"
#include "game/mansion/operation_service.h"
#include "game/records/audio_cues.h"
#include "game/state/currency_service.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/widgets/neighbour_arrows.h"

#include <algorithm>

DESCRIBE(MansionScene)
{
    c.Extends<GameScene>();
    c.Namespace("Dunmarrow.Mansion");
    // The rest of the fields are filled while the house runs: widgets in Init, selectedRoom and
    // tap by the player.
    FIELDS(art, mansionCamera, capoActorManager);
}

Task<> MansionScene::Init()
{
    co_await GameScene::Init();
    // No co_await follows, so the rest of Init runs through before anybody else can meet a house
    // with half its parts.
    Active = this;
    widgets = World::Current().FindObject("Widgets");
    // The canvas needs its camera before art->Init receives it to work with.
    widgets->Need<Canvas>().camera = mansionCamera->WorldSpaceUICamera();
    art->Init(*widgets);
    capoActorManager->RefreshAvailableIdlePoints();
    mansionCamera->LookAtAll(art->BubblePlaces());
    EventManager::Listen("ftue_first_coins", {this, &MansionScene::PointAtFirstCoins});
    EventManager::Listen("ftue_first_furniture", {this, &MansionScene::PointAtFirstFurniture});
    EventManager::Listen("ftue_first_errand", {this, &MansionScene::PointAtFirstErrand});
}

void MansionScene::OnDisable()
{
    // Another house may have made itself Active before this one goes; its entry must stay.
    if (Active == this)
        Active = nullptr;
}

void MansionScene::UpdateScene()
{
    CheckForSelection();
    // A window can close without ClearSelection being called, so this is asked on each update;
    // otherwise the camera would keep its focus on a room without a window.
    if (selectedRoom && !selectedRoom->IsPanelOpen()) // he has closed it by himself
        ClearSelection();
    capoActorManager->UpdateActors(*this);
}

void MansionScene::SetCameraInputsActive(bool active)
{
    mansionCamera->SetCameraInputsActive(active);
}

void MansionScene::ApplyShootoutResults(const ShootoutResult&)
{
    SelectRoom(MansionRoomType::Garden);
}

Task<> MansionScene::RefreshSingleRoom(MansionRoomType room)
{
    art->RefreshSingleRoom(room);
    co_return;
}

Task<> MansionScene::UpgradeFlow(MansionRoomType room, bool)
{
    if (selectedRoom && selectedRoom->Type() == room) // another one's window stays
        ClearSelection();
    // The flow is handed to art to run, so the task returned here doesn't last until the flow is
    // over.
    art->Run(art->UpgradeFlow(room));
    co_return;
}

// Lessons. Where a screen lies over the house, nothing in it can be tapped.

void MansionScene::PointAtFirstCoins()
{
    if (Service::Get<MansionService>().IsRoomAwaitingFirstCollection(MansionRoomType::Office))
        PointAtBubble("Office");
}

void MansionScene::PointAtFirstFurniture()
{
    const auto& service = Service::Get<MansionService>();
    const MansionRoomSettings& armory = art->Room(MansionRoomType::Armory).Settings();
    const bool canUpgrade = service.CanUpgrade(armory) &&
                            CurrencyService::CanAfford(CurrencyTypes::Mansion, service.GetUpgradeCost(armory));
    // While work goes on CanUpgrade is false, so the two cases exclude each other: either he can
    // pay for the first furniture, or he can cut its work short. From level 2 on the lesson has
    // nothing to show.
    const bool canSkip = service.GetUpgradeMinutesLeft(armory) > 0;
    if (service.GetRoomLevel(armory) == 1 && (canUpgrade || canSkip))
        PointAtBubble("Armory");
}

void MansionScene::PointAtFirstErrand()
{
    const auto& service = Service::Get<OperationService>();
    const bool isOpen = art->Room(MansionRoomType::WarRoom).OpensPanel();
    // The state alone isn't enough: a chain that stands at its second quest may be Unlocked again,
    // but its number 2 tells that somebody has been out.
    const bool wasAnybodySent = service.GetState(0) != OperationState::Unlocked || service.GetQuestNumber(0) > 1;
    if (isOpen && !wasAnybodySent && !service.FindStaff(0).empty())
        PointAtBubble("Operations");
}

// The names are those that the bubbles give their objects in Init: the text of the room type, or
// "Operations" for the war room. A bubble renamed there is no longer found here.
void MansionScene::PointAtBubble(std::string_view name) const
{
    if (!Doorman::IsAnythingOpen())
        ILessons::Answer(widgets->FindChild(name));
}

// Selection

void MansionScene::CheckForSelection()
{
    // Begun and Tapped below speak of this update's touch, so the tap has to be brought up to date
    // first.
    tap.Update();
    // A touch that begins while panels move is dropped at once, so that letting go later doesn't
    // choose a room.
    if (tap.Begun() && Service::Get<DunmarrowUIPanelService>().PanelsAnimating())
        tap.Forget();
    else if (tap.Begun())
        EventManager::FireGuarded(Au_MansionClick{}, this);
    // ClearSelection runs only when there was a tap. If it closes something the tap is used up, so
    // going from one room to another by tapping the house takes two taps.
    if (!tap.Tapped() || ClearSelection()) // whatever was tapped
        return;
    if (MansionRoomArt* room = RaycastForRoom(*tap.Tapped()))
        room->OnSelect();
}

// The ray meets the Building layer alone. What it hits may be a part of a room, so the room is
// looked for among the parents; null means that nothing was hit or that the part belongs to no
// room.
MansionRoomArt* MansionScene::RaycastForRoom(const Touch& touch) const
{
    const Ray ray = mansionCamera->GameCamera().ScreenToRay(touch.position);
    const std::optional<RayHit> hit = Raycast(ray, Layers::Mask("Building"));
    return hit ? hit->object->FindInParents<MansionRoomArt>() : nullptr;
}

void MansionScene::SelectRoom(MansionRoomType room)
{
    // FlagRoomAsSelected simply overwrites selectedRoom, so the former room has to get its
    // OnUnselect before the new one is chosen.
    ClearSelection();
    art->Room(room).OnSelect();
}

void MansionScene::FlagRoomAsSelected(MansionRoomArt& room)
{
    selectedRoom = &room;
    EventManager::FireGuarded(CameraController::Event_RequestFocus{&room.GetObject()}, &room);
}

bool MansionScene::ClearSelection()
{
    if (!selectedRoom)
        return false;
    // The field is emptied before OnUnselect runs, so a ClearSelection called from in there finds
    // nothing and returns false instead of starting over.
    std::exchange(selectedRoom, nullptr)->OnUnselect();
    mansionCamera->ClearFocus();
    EventManager::FireGuarded(Au_RoomUnSelected{}, this);
    return true;
}

MansionRoomArt* MansionScene::GetNextAvailableRoomFromCurrent(int direction) const
{
    return NeighbourArrows::Next(art->Rooms(), selectedRoom, direction,
                                 [](const MansionRoomArt& room) { return room.OpensWindow(); });
}

// From room to room.
class UIMansionNavigation : public NeighbourArrows
{
public:
    static void Describe(Class<UIMansionNavigation>& c);

    void UI_NavigateMansion(int direction)
    {
        // The neighbour is counted from the chosen room, so it has to be found before
        // ClearSelection forgets that room.
        MansionRoomArt* next = Next(direction);
        if (!next)
            return;
        Scene()->ClearSelection();
        next->OnSelect();
    }

protected:
    bool LeadSomewhere() const override { return Next(1); }

private:
    // With no house Active is null and so is the cast; Next then returns null as well, and
    // UI_NavigateMansion leaves before it uses the scene.
    static MansionScene* Scene() { return dynamic_cast<MansionScene*>(IMansionScene::Active); }
    static MansionRoomArt* Next(int direction)
    {
        return Scene() ? Scene()->GetNextAvailableRoomFromCurrent(direction) : nullptr;
    }
};

DESCRIBE(UIMansionNavigation)
{
    c.Extends<NeighbourArrows>();
    c.Namespace("Dunmarrow.Mansion");
    c.Operation("UI_NavigateMansion", &UIMansionNavigation::UI_NavigateMansion);
}
