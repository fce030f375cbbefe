#pragma once

#include "engine/ui/world_tap.h"
#include "game/framework/start/game_scene.h"
#include "game/mansion/mansion_service.h"
#include "game/records/mansion_records.h"

class CameraController;
class MansionArt;
class MansionCapoActorManager;
class MansionRoomArt;

// The house while the player is there. A tap on a room chooses it: the camera goes there, and its window opens. A tap
// beside the window closes it.
class MansionScene : public GameScene, public IMansionScene
{
public:
    static void Describe(Class<MansionScene>& c);

    using GameScene::Init;
    Task<> Init() override;
    void UpdateScene() override;
    void ApplyShootoutResults(const ShootoutResult& result) override; // of a debt: whatever came of it, the next waits
    void SetCameraInputsActive(bool active) override;
    Task<> RefreshSingleRoom(MansionRoomType room) override;
    Task<> UpgradeFlow(MansionRoomType room, bool isFirstPurchase) override;

    MansionRoomArt* SelectedRoom() const { return selectedRoom.Get(); }
    void SelectRoom(MansionRoomType room) override;
    void FlagRoomAsSelected(MansionRoomArt& room);
    bool ClearSelection() override;
    // To the one side (below 0) or to the other, past rooms that have no window; null when there is no other.
    MansionRoomArt* GetNextAvailableRoomFromCurrent(int direction) const;

protected:
    void OnDisable() override;

private:
    void CheckForSelection();
    MansionRoomArt* RaycastForRoom(const Touch& touch) const;

    // Lessons ask what to tap next.
    void PointAtFirstCoins();
    void PointAtFirstFurniture();
    void PointAtFirstErrand();
    void PointAtBubble(std::string_view name) const;

    Ref<SceneObject> widgets; // the canvas of the bubbles
    Ref<MansionArt> art;
    Ref<CameraController> mansionCamera;
    Ref<MansionCapoActorManager> capoActorManager;
    Ref<MansionRoomArt> selectedRoom;
    WorldTap tap;
};
