/*
 * Shows one room as its saved state demands and answers when it is tapped. Refresh swaps the
 * furniture when the art index changes, while OnUpdate watches for work starting or ending and
 * fades the light towards the locked or unlocked level. The models are collected again after each
 * swap, because the light is set on them one by one. Selecting depends on the room's state: a
 * locked one refuses, an unlockable one is unlocked, and an unlocked one is selected until
 * OnUnselect.
 */
#include "game/mansion/house/mansion_room_art.h"

#include "engine/core/value_types.h"
#include "engine/draw/model.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/pointer.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/mansion/house/mansion_scene.h"
#include "game/mansion/house/ws_mansion_room_currency.h"
#include "game/mansion/house/ws_mansion_room_operation.h"
#include "game/records/audio_cues.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

DESCRIBE(MansionRoomArt)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(type, staticArt, bubblePlace, upgradeLoopingPfxTemplate, upgradeCompletePfxTemplate, lockedAlpha,
           unlockedAlpha, alphaMS);
}

const MansionRoomSettings& MansionRoomArt::Settings() const
{
    // The result is followed without a check, so the room's type must be known to MansionService.
    return *Service::Get<MansionService>().FindRoomById(type);
}

// Rooms that make something, and those that wait for a city.
bool MansionRoomArt::HasBubble() const
{
    return Settings().currencyType != CurrencyTypes::Invalid || Settings().cityLevelRequired > 1;
}

void MansionRoomArt::Init(SceneObject& widgets)
{
    Refresh();
    // Refresh collects models only when it has changed the art. A static room returns from it
    // early and needs this call to get its light.
    CollectModels();
    if (HasBubble())
    {
        bubble = &Instantiate("mansion/room_bubble", &widgets);
        bubble->Need<WS_MansionRoomCurrency>().Init(*this);
    }
    if (Settings().category == MansionRoomCategory::Operations)
        Instantiate("mansion/operation_bubble", &widgets).Need<WS_MansionRoomOperation>().Init(*this);
}

// Its look

bool MansionRoomArt::Refresh()
{
    // Stands before the early returns, so that static rooms and those with unchanged art show
    // their work too.
    ShowWork();
    if (staticArt)
        return false;
    const int index = Service::Get<MansionService>().GetArtStateIndex(Settings());
    // The index starts at -1, so the first call with an index of 0 or more puts in the furniture.
    if (index == prevArtStateIndex)
        return false;
    // The old furniture has to be gone before CollectModels searches the room, or its models would
    // be gathered as well.
    if (currentArtInstance)
        currentArtInstance->DestroyNow();
    currentArtInstance = &Instantiate("mansion/rooms/" + Settings().GetArtAddress(index), &GetObject());
    prevArtStateIndex = index;
    CollectModels();
    EventManager::FireGuarded("Mansion_Room_Upgrade_Complete", this);
    return true;
}

void MansionRoomArt::ShowWork()
{
    // A room without a record counts as one where nobody works. The effect is started only if none
    // runs, and the reference is emptied when it ends, so repeated calls change nothing.
    const MansionRoomData* record = MansionService::GetRoomData(type);
    const bool isUpgrading = record && record->IsUpgrading();
    if (isUpgrading && !roomLevelUpPfx && upgradeLoopingPfxTemplate)
        roomLevelUpPfx = &Instantiate(*upgradeLoopingPfxTemplate, &GetObject());
    if (!isUpgrading && roomLevelUpPfx)
        std::exchange(roomLevelUpPfx, nullptr)->Destroy();
}

Ref<SceneObject> MansionRoomArt::ShowSparks() const
{
    return upgradeCompletePfxTemplate ? &Instantiate(*upgradeCompletePfxTemplate, &GetObject()) : nullptr;
}

void MansionRoomArt::CollectModels()
{
    models.clear();
    for (Model* model : GetObject().FindAll<Model>())
        models.emplace_back(model);
    // New models take over the light that the room has now, so a swap in the middle of a fade
    // doesn't make it jump.
    SetRoomMaterial(currentAlpha);
}

void MansionRoomArt::SetRoomMaterial(float intensity)
{
    for (const Ref<Model>& model : models)
        if (model)
            model->intensity = intensity;
}

void MansionRoomArt::OnUpdate()
{
    if (!IMansionScene::Active)
        return;
    if (MansionService::GetRoomData(type) && MansionService::GetRoomData(type)->IsUpgrading() != bool(roomLevelUpPfx))
        ShowWork();
    const bool isUnlocked = MansionService::GetRoomUnlockedState(Settings()) == MansionRoomState::Unlocked;
    const float target = isUnlocked ? unlockedAlpha : lockedAlpha;
    if (currentAlpha == target)
        return;
    // The step is limited to alphaMS times the frame time. At speed 2 and 0.1 seconds a frame, a
    // fade from 0 to 0.75 goes 0.2, 0.4, 0.6, 0.75; the clamp shortens the last step so that it
    // doesn't overshoot.
    currentAlpha = currentAlpha + std::clamp(target - currentAlpha, -alphaMS * Time::Delta(), alphaMS * Time::Delta());
    SetRoomMaterial(currentAlpha);
}

// Taps

bool MansionRoomArt::OpensPanel() const
{
    return MansionService::GetRoomUnlockedState(Settings()) == MansionRoomState::Unlocked &&
           !MansionService::GetPanelOfRoom(Settings()).IsNone();
}

// One with arrows, that is: ladder and war room have screens of their own.
bool MansionRoomArt::OpensWindow() const
{
    return OpensPanel() && Settings().category != MansionRoomCategory::Operations &&
           Settings().category != MansionRoomCategory::DebtCollection;
}

bool MansionRoomArt::IsPanelOpen() const
{
    return Service::Get<DunmarrowUIPanelService>().GetPanel(MansionService::GetPanelOfRoom(Settings())).IsOpen();
}

void MansionRoomArt::OnSelect()
{
    const MansionRoomSettings& room = Settings();
    const MansionRoomState state = MansionService::GetRoomUnlockedState(room);
    if (state == MansionRoomState::Locked)
        return Pointer::Refuse(*bubble); // the house stands still
    if (isSelected)
        return;
    // Unlocking doesn't select the room, so the next tap is judged by its new state.
    if (state == MansionRoomState::Unlockable)
        return Service::Get<MansionService>().UnlockRoom(room);
    // Set before panel and scene are called, so a further OnSelect coming from them would end at
    // the check above. A room without a panel is selected too, and its events are fired.
    isSelected = true;
    if (OpensPanel())
    {
        Service::Get<MansionService>().ShowPanelOfRoom(room);
        dynamic_cast<MansionScene&>(*IMansionScene::Active).FlagRoomAsSelected(*this);
    }
    EventManager::FireGuarded("RoomSelected", this);
    EventManager::FireGuarded(Au_RoomSelected{}, this);
}

void MansionRoomArt::OnUnselect()
{
    // Does nothing for a room that wasn't selected, so callers may repeat it without a second
    // event.
    if (!std::exchange(isSelected, false))
        return;
    Service::Get<DunmarrowUIPanelService>().Hide(MansionService::GetPanelOfRoom(Settings()));
    EventManager::FireGuarded(Au_RoomUnSelected{}, this);
}
