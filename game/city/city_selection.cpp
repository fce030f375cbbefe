/*
 * Turns taps into a selected building and moves the camera with the selection, and brings the next
 * business into view unasked. CheckForSelection sends a tap through RaycastForBuilding to
 * SelectBuilding; ClearSelection takes the selection back and then decides where the view goes.
 * They share selectedBuilding, which is null while nothing is selected, and the focus of
 * cityCamera. WatchNextOffer keeps untouched, wasBusy and offered from one call to the next. The
 * navigation arrows end in SelectBuilding too, so a business reached by arrow is selected just
 * like a tapped one.
 */
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/box_collider.h"
#include "engine/ui/rect.h"
#include "engine/ui/screen.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/fsm_city_overview.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/hud.h"
#include "game/ui/widgets/neighbour_arrows.h"

#include <algorithm>

// Null gives false, so the result of GetNextBuilding can be passed in as it is. A rival's house
// gives false however much cash there is, which is why WatchNextOffer asks about rivals
// separately.
static bool CanBuy(const CityBuilding_Block* building)
{
    return building && !building->IsRivalOwned() &&
           CurrencyService::CanAfford(CurrencyTypes::Soft,
                                      Service::Get<CityOverviewService>().GetUnlockCost(building->Metadata()));
}

// Whoever hasn't fought yet doesn't know that a rival's house can be his.
static bool IsFirstFight(const CityBuilding_Block* building)
{
    return building && building->IsRivalOwned() && SaveGameService::SaveData().shootoutWinsTotal == 0;
}

// The next business comes into sight when he can have it, unless he has moved the view somewhere else. Whoever
// collects and upgrades is about to touch something: the city waits until he has paused.
void CityOverviewScene::WatchNextOffer()
{
    constexpr float pause = 2;
    untouched = Input::IsTouched() ? 0 : untouched + Time::Delta();
    if (CitySceneState::IsCityTransitionInProgress || cityCamera->HasFocus() || Doorman::IsAnythingOpen())
    {
        // Remembered until the first call after the transition, the focus or the window is over.
        // The exchange below reads and clears it, so hasClosedWindow is true for that one call
        // only.
        wasBusy = true;
        return;
    }
    const bool hasClosedWindow = std::exchange(wasBusy, false);
    CityBuilding_Block* next = GetNextBuilding();
    const bool canHave = next && next->IsInteractable() && (next->IsRivalOwned() || CanBuy(next));
    // While the pause isn't over, offered stays as it was, so the same business still counts as
    // new on a later call.
    const bool isNew = canHave && offered != next && untouched >= pause;
    // Marks a business as offered once, even if the view was moved and nothing is shown. It is
    // forgotten when he can't have it: at a price of 100 it is offered with 100 in cash, cleared
    // when he spends down to 40, and offered again when he is back at 100.
    if (!canHave || isNew)
        offered = canHave ? next : nullptr;
    // The first fight needs neither the pause nor an unmoved view, only a window that has just
    // closed.
    if ((isNew && !cityCamera->WasMoved()) || (hasClosedWindow && IsFirstFight(next)))
        ShowNextOffer();
}

void CityOverviewScene::CheckForSelection()
{
    // During a transition the tap isn't updated either, so nothing can be selected until it is
    // over.
    if (CitySceneState::IsCityTransitionInProgress)
    {
        ClearSelection();
        return;
    }
    tap.Update();
    if (tap.Begun() && !RaycastForBuilding(*tap.Begun()))
        EventManager::FireGuarded(TapOverNothingEvent{}, this);
    if (tap.Ended())
        EventManager::FireGuarded(ReleaseTapEvent{}, this);
    // ClearSelection runs only for a finished tap. If it had something to clear, that tap is used
    // up: choosing another building from here takes a second one.
    if (!tap.Tapped() || ClearSelection()) // whatever was tapped
        return;
    if (CityBuilding* building = RaycastForBuilding(*tap.Tapped()))
        SelectBuilding(*building);
}

CityBuilding* CityOverviewScene::RaycastForBuilding(const Touch& touch) const
{
    const Ray ray = cityCamera->GameCamera().ScreenToRay(touch.position);
    // Only the layer "Building" is hit, so other things in front don't stop the ray. Null means
    // that nothing was hit, or that the object hit yields no building.
    const std::optional<RayHit> hit = Raycast(ray, Layers::Mask("Building"));
    return hit ? hit->object->Find<CityBuilding>() : nullptr;
}

// True only when the selection has changed; a locked building and the one already selected both
// give false. Going straight from one building to another skips ClearSelection, so there is no
// change to "Overview" and no save in between.
bool CityOverviewScene::SelectBuilding(CityBuilding& building)
{
    if (!building.IsInteractable())
    {
        TellWhatComesFirst();
        return false;
    }
    if (selectedBuilding == &building)
        return false;
    if (selectedBuilding)
        selectedBuilding->OnUnselected();
    // Set before OnSelected and the event, so that whoever reacts to them already finds the new
    // selection.
    selectedBuilding = &building;
    building.OnSelected();
    cityCamera->SetFocus_Building(building);
    EventManager::FireGuarded(Au_SetBuildingSelected{}, this);
    return true;
}

void CityOverviewScene::TellWhatComesFirst()
{
    const CityBuilding_Block* next = GetNextBuilding();
    if (!next)
        return;
    // Names the next business in line, not the one that was tapped.
    EventManager::FireGuarded(TextNotificationData{.locId = next->IsRivalOwned() ? "City_WinFirst" : "City_OpenFirst",
                                                   .SubString = next->Metadata().NameLocId,
                                                   .Duration = 3},
                              this);
    EventManager::FireGuarded(Au_SetLockedBuildingSelected{}, this);
}

// Nobody misses what is covered of its edge.
static bool IsBelowHud(const Area& badge)
{
    // A quarter is cut from each side: a badge from 0 to 100 is tested from 25 to 75. If its
    // middle is off the screen, the answer is false whatever the HUD covers.
    const Area core{badge.low + badge.Size() / 4.0f, badge.high - badge.Size() / 4.0f};
    const SceneObject& hud = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::HUD).GetObject();
    auto covers = [&](const HUD_Element* part) { return Rect::Of(part->GetObject())->ScreenArea().Touches(core); };
    return Area({0, 0}, Screen::Size()).Contains(core.Middle()) &&
           std::ranges::any_of(hud.FindAll<HUD_Element>(false), covers);
}

// isClosed decides only about Au_BuildingUnSelected, which is for purchasable buildings; all the
// rest happens either way. False means that nothing was selected and nothing has changed.
bool CityOverviewScene::ClearSelection(bool isClosed)
{
    if (!selectedBuilding)
        return false;
    if (isClosed && dynamic_cast<CityBuilding_Purchasable*>(selectedBuilding.Get()))
        EventManager::FireGuarded(Au_BuildingUnSelected{}, this);
    // Emptied before anybody is told: a listener that calls ClearSelection again gets false
    // instead of running all this twice.
    const Ref<CityBuilding> left = std::exchange(selectedBuilding, nullptr);
    left->OnUnselected();
    cityCamera->ClearFocus();
    EventManager::FireGuarded(Au_SetBuildingUnSelected{}, this);
    FSM_CityOverview::FSM().ChangeState("Overview"); // the missions are there again
    const CityBuilding_Block* next = GetNextBuilding();
    // The order matters. Leaving the next business itself must not lead straight back to it, so
    // that case comes before the one that would show it because he can pay. If none of the three
    // holds, no offer is shown.
    if (left.Get() == next) // he has read its price, and goes on with what he has
        ShowNextOffer(GetLastOwned());
    else if (CanBuy(next) || IsFirstFight(next)) // that must not be hidden below a counter
        ShowNextOffer();
    else if (next && IsBelowHud(cityCamera->BadgeOnScreen(next->GetObject())))
        ShowNextOffer(left.Get());
    SaveGameService::SaveGame();
    return true;
}

// Locked businesses and those of rivals are passed over. Null when there is none to go to.
CityBuilding_Block* CityOverviewScene::GetNextAvailableBuildingFromCurrent(int direction) const
{
    return NeighbourArrows::Next(purchasableBuildings, selectedBuilding, direction,
                                 [](const CityBuilding_Block& building)
                                 { return building.IsInteractable() && !building.IsRivalOwned(); });
}

// From business to business.
class UIBuildingNavigation : public NeighbourArrows
{
public:
    static void Describe(Class<UIBuildingNavigation>& c);

    void UI_NavigateBuilding(int direction)
    {
        if (CityBuilding_Block* next = Next(direction))
            CityOverviewService::CityScene()->SelectBuilding(*next);
    }

protected:
    bool LeadSomewhere() const override { return Next(1); }

private:
    static CityBuilding_Block* Next(int direction)
    {
        // Without a loaded city there is no neighbour, so UI_NavigateBuilding gets null and never
        // touches a scene that isn't there.
        const CityOverviewScene* scene = CityOverviewService::CityScene();
        return scene ? scene->GetNextAvailableBuildingFromCurrent(direction) : nullptr;
    }
};

DESCRIBE(UIBuildingNavigation)
{
    c.Extends<NeighbourArrows>();
    c.Namespace("Dunmarrow.City");
    c.Operation("UI_NavigateBuilding", &UIBuildingNavigation::UI_NavigateBuilding);
}
