/*
 * Lets the player fill the places of a meeting in a room and start it. ShowRoom sets the room, the
 * cost and empty places. A tap on a place opens the select panel, which hands the chosen capo back
 * to Assign through a callback. The choices stay in cachedAssignedCapos until UI_BtnStartOperation
 * passes them to MansionService, so ShowRoom has to come before the buttons are used.
 */
#include "game/mansion/panels/pnl_mansion_room_assignment.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/city/city_events.h"
#include "game/family/cards/item_select.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/state/price_label.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(PNL_MansionRoomAssignment)
{
    using T = PNL_MansionRoomAssignment;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(roomNameTxt, startCostTxt, capoElements);
    c.Operation("UI_BtnSelectCapo", &T::UI_BtnSelectCapo);
    c.Operation("UI_BtnStartOperation", &T::UI_BtnStartOperation);
    c.Operation("UI_BtnClose", &T::UI_BtnClose);
}

void PNL_MansionRoomAssignment::ShowRoom(const MansionRoomSettings& room, double startCost)
{
    roomType = room.type;
    operationStartCost = startCost;
    // Emptied before RefreshSlots, so that no choice made for the previous room is drawn. The
    // capos' own assignedMansionRoom is left alone here; ClearAssignments is what resets it.
    cachedAssignedCapos = {};
    roomNameTxt->Set(MansionService::GetRoomName(room.type));
    startCostTxt->Show(CurrencyTypes::Soft, startCost);
    RefreshSlots();
}

void PNL_MansionRoomAssignment::RefreshSlots()
{
    // The loop counts the widgets, so capoElements may hold at most four, the size of
    // cachedAssignedCapos. An empty place hands null to Refresh.
    for (size_t i = 0; i < capoElements.size(); ++i)
        capoElements[i]->Refresh(cachedAssignedCapos[i]).Forget();
}

void PNL_MansionRoomAssignment::UI_BtnSelectCapo(int slotIndex)
{
    EventManager::FireGuarded(Au_ShowCapoSelectCanvas{}, this);
    GetPanelService().Show(UIPanelIds::Mansion_RoomCapoSelect);
    // The lambda keeps its own copy of slotIndex, since it runs only later, when a capo is tapped.
    // IsCapoAssigned goes along so that the list can mark those who already have a place.
    GetPanelService().GetPanel<PNL_MansionCapoSelect>().ShowCapos([this, slotIndex](const CapoRef& capo)
                                                                  { Assign(slotIndex, capo); },
                                                                  {this, &PNL_MansionRoomAssignment::IsCapoAssigned});
}

bool PNL_MansionRoomAssignment::IsCapoAssigned(const Capo& capo) const
{
    return UvUtils::Exists(cachedAssignedCapos, [&](const CapoRef& assigned) { return assigned.get() == &capo; });
}

void PNL_MansionRoomAssignment::Assign(int slotIndex, const CapoRef& capo)
{
    // A capo holds one place at most, so he leaves his old one first. If A moves from place 0 to
    // place 2, [A, B, -, -] becomes [-, B, A, -]. The other way round, the replace would wipe out
    // the new choice too.
    std::ranges::replace(cachedAssignedCapos, capo, nullptr);
    cachedAssignedCapos.at(size_t(slotIndex)) = capo;
    RefreshSlots();
}

void PNL_MansionRoomAssignment::ClearAssignments()
{
    // The exchange empties all places in one go and leaves the old ones to the loop, so the slots
    // are drawn empty below.
    for (const CapoRef& capo : std::exchange(cachedAssignedCapos, {}))
        if (capo)
            capo->assignedMansionRoom.reset();
    RefreshSlots();
}

void PNL_MansionRoomAssignment::UI_BtnStartOperation()
{
    auto& mansion = Service::Get<MansionService>();
    // The scene is redrawn only if the meeting did start and a scene is active; a refusal leaves
    // the choices as they are.
    if (mansion.StartMeeting(*mansion.FindRoomById(roomType), cachedAssignedCapos, operationStartCost) &&
        IMansionScene::Active)
        IMansionScene::Active->RefreshSingleRoom(roomType).Forget();
}

void PNL_MansionRoomAssignment::UI_BtnClose()
{
    Service::Get<MansionService>().ClearCameraFocus();
    UI_ClosePopup_Cancel();
}

// Who takes a place

DESCRIBE(PNL_MansionCapoSelect)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(capoSelect);
}

void PNL_MansionCapoSelect::ShowCapos(Callback<void(const std::shared_ptr<Capo>&)> onCapoSelected,
                                      Callback<bool(const Capo&)> isCapoAssigned)
{
    auto choose = [this, onCapoSelected](const std::shared_ptr<Capo>& capo)
    {
        // The choice is handed over before the panel closes, so the caller's places are up to date
        // by then.
        onCapoSelected(capo);
        UI_ClosePopup_Confirm();
    };
    capoSelect->ShowCapos({.onHiredCapoSelected = choose, .isSelected = isCapoAssigned});
    // Set once the list is filled, so that a position left from an earlier visit does not carry
    // over to the new one.
    GetObject().FindInChildren<ScrollView>()->SetNormalizedPosition({0, 1});
}
