/*
 * Draws the cards of rooms, and the lists made of them. Both list panels go through ShowRooms,
 * which fits the entries to the rooms and refreshes each. An entry in turn sets up the
 * UIMansionRoom on its own object, which finds out whether the room is unlocked and whether its
 * next work can be paid for. Nothing here updates by itself: a card stays as it was at the last
 * Refresh. A tap closes the surrounding panel and hands the room's type to the active scene.
 */
#include "game/mansion/panels/pnl_mansion_rooms_list.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/mansion_text.h"
#include "game/state/currency_kind.h"
#include "game/state/currency_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_icon_element.h"

DESCRIBE(UIMansionRoom)
{
    using T = UIMansionRoom;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(unlockableContent, ownedContent, canAffordNotification);
    c.Operation("UI_SelectRoom", &T::UI_SelectRoom);
}

void UIMansionRoom::Init(MansionRoomType newType)
{
    // Stored first, because isUnlocked and CanAfford look the room up by it.
    type = newType;
    unlockableContent->SetActive(!isUnlocked());
    ownedContent->SetActive(isUnlocked());
    canAffordNotification->SetActive(CanAfford());
}

bool UIMansionRoom::isUnlocked() const
{
    return MansionService::GetRoomUnlockedState(*Service::Get<MansionService>().FindRoomById(type)) ==
           MansionRoomState::Unlocked;
}

bool UIMansionRoom::CanAfford() const
{
    const MansionRoomSettings& room = *Service::Get<MansionService>().FindRoomById(type);
    // Money alone is not enough: the room must also have work that can be started now. A room that
    // allows none gets no mark, however much the player owns.
    return Service::Get<MansionService>().CanUpgrade(room) &&
           CurrencyService::CanAfford(CurrencyTypes::Mansion, Service::Get<MansionService>().GetUpgradeCost(room));
}

void UIMansionRoom::UI_SelectRoom()
{
    // The card looks upwards for the panel that it sits in, so the same card works in any list.
    // That panel closes even if no scene is active to lead to the room.
    GetObject().FindInParents<UIPanel>()->UI_ClosePopup_Cancel();
    if (IMansionScene::Active)
        IMansionScene::Active->SelectRoom(type);
}

DESCRIBE(UI_RoomListEntry)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(icon, nameLabel, levelLabel, requirementLabel, statLabel);
}

void UI_RoomListEntry::Refresh(const MansionRoomSettings& room)
{
    // The entry relies on a UIMansionRoom on the same object, which takes care of the lock and the
    // mark.
    GetObject().Need<UIMansionRoom>().Init(room.type);
    const bool makesSomething = room.currencyType != CurrencyTypes::Invalid;
    nameLabel->Set(MansionService::GetRoomName(room.type));
    // A room without levels hides the label; the text set below is then simply not seen.
    levelLabel->GetObject().SetActive(Service::Get<MansionService>().GetMaxLevelForRoom(room) > 0);
    levelLabel->Set({"Level_TD4pbY", {ToText(Service::Get<MansionService>().GetRoomLevel(room))}});
    requirementLabel->Set({"Mansion_OpensInCity", {ToText(room.cityLevelRequired)}});
    icon->GetObject().SetActive(makesSomething);
    statLabel->GetObject().SetActive(makesSomething);
    // Invalid stands for a room that makes nothing. Leaving here keeps CurrencyKind from being
    // asked for a currency that does not exist.
    if (!makesSomething)
        return;
    icon->SetIconDirectly(CurrencyKind::Of(room.currencyType).picture);
    statLabel->SetText(MansionText::Rate(Service::Get<MansionService>().GetCurrencyPerMinuteForRoom(room) * 60));
}

DESCRIBE(PNL_MansionRoomsList)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(roomItems);
    c.Operation("UI_BtnClose", &PNL_MansionRoomsList::UI_BtnClose);
}

// The entries come in by reference because the pool itself is fitted to the number of rooms. That
// has to happen before the loop, which uses the index of a room for its entry too.
static void ShowRooms(std::vector<Ref<UI_RoomListEntry>>& entries, const std::vector<MansionRoomSettings>& rooms)
{
    UvUtils::SetInstanceGroupToCount(entries, int(rooms.size()));
    for (size_t i = 0; i < rooms.size(); ++i)
        entries[i]->Refresh(rooms[i]);
}

void PNL_MansionRoomsList::Refresh()
{
    ShowRooms(roomItems, Service::Get<MansionService>().Settings().roomSettings);
}

void PNL_MansionRoomsList::UI_BtnClose()
{
    UI_ClosePopup_Cancel();
    Service::Get<MansionService>().ClearCameraFocus();
}

DESCRIBE(PNL_NewRooms)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(newRoomElements);
}

void PNL_NewRooms::Refresh(const std::vector<MansionRoomSettings>& rooms)
{
    // The caller decides which rooms are new; they are shown in the order given.
    ShowRooms(newRoomElements, rooms);
}

DESCRIBE(PNL_Mansion)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
}
