/*
 * Shows how the missions stand, on a strip of the HUD and on a card that slides in over other
 * screens. Mission events drive both. The strip keeps no counts of its own but reads everything
 * anew from MissionService at each change. Progress goes to the strip while it is active, and
 * otherwise to the sliding card, except during "ShootOut". That card queues what it is told, and a
 * single coroutine plays the queue, one mission at a time.
 */
#include "game/missions/panels/hud_mission_controller.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/missions/mission_events.h"
#include "game/missions/mission_service.h"
#include "game/missions/panels/mission_view.h"
#include "game/records/audio_cues.h"
#include "game/records/game_events.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

// The strip

DESCRIBE(HUD_MissionController)
{
    c.Extends<HUD_Element>();
    FIELDS(spotlights, overallProgress, goalText, overallText, overallBarFill, nothingLeftText, missionsButton,
           nextCityButton, completeSpotlight);
    c.Operation("UI_ShowNextArea", &HUD_MissionController::UI_ShowNextArea);
}

void HUD_MissionController::Init()
{
    EventManager::Listen<Missions::Events::Add>({this, [this] { UpdateMissionsAndSpotlights(); }});
    auto onClaimed = [this](const Missions::Events::Claimed& event)
    {
        // The card must let go of the claimed mission first, or it could still slide in with it
        // later.
        completeSpotlight->Drop(event.mission);
        UpdateMissionsAndSpotlights();
    };
    EventManager::Listen<Missions::Events::Claimed>({this, onClaimed});
    EventManager::Listen<Missions::Events::Update>({this, &HUD_MissionController::OnMissionUpdate});
    EventManager::Listen<Missions::Events::Complete>({this, &HUD_MissionController::OnMissionComplete});
    // What is queued belongs to the city or the user being left, so it goes with them.
    for (const char* leaving : {"OnCityPurchased", "OnCityChanged"})
        EventManager::Listen(leaving, {this, [this] { completeSpotlight->Hide(); }});
    EventManager::Listen<UserLoggingOutEvent>({this, [this] { completeSpotlight->Hide(); }});
}

// It tells all that the card over other screens would.
void HUD_MissionController::Show()
{
    completeSpotlight->Hide();
    UpdateMissionsAndSpotlights();
}

void HUD_MissionController::UpdateMissionsAndSpotlights()
{
    // The index of a spotlight is the number of its pool. A pool with nothing left passes null on
    // to its view.
    for (size_t i = 0; i < spotlights.size(); ++i)
        spotlights[i]->Show(Service::Get<MissionService>().GetActiveMissionForPool(int(i)));
    const MissionService::Tally tally = Service::Get<MissionService>().GetTally();
    goalText->Set(tally.goal);
    overallText->SetText(tally.Text());
    overallBarFill->SetFill(tally.Share());
    const bool isLastCity = Service::Get<CityOverviewService>().IsOnFinalCity();
    // In the last city the bar stays at 9 of 10 and gives way to the text at 10 of 10; elsewhere
    // it always stays. The next line reads this state back, so it has to come second.
    overallProgress->SetActive(!isLastCity || tally.done < tally.wanted);
    nothingLeftText->SetActive(!overallProgress->IsActive());
    // Exactly one of the two buttons shows, and in the last city it is always the one for the
    // missions.
    const bool isWayOpen = Service::Get<MissionService>().HasCompletedRequiredMissions() && !isLastCity;
    nextCityButton->SetActive(isWayOpen);
    missionsButton->SetActive(!isWayOpen);
}

void HUD_MissionController::OnMissionUpdate(const Missions::Events::Update& event)
{
    if (Service::Get<DunmarrowUIPanelService>().IsHUDActive(HUDElements::Missions))
        return UpdateMissionsAndSpotlights();
    if (!GameFSM::FSM().IsInState("ShootOut")) // there is enough to look at
        completeSpotlight->Show(event.mission, event.progressAmount);
}

void HUD_MissionController::OnMissionComplete(const Missions::Events::Complete& event)
{
    // Comes before the test for a fight, so that the strip is right even when the sounds are
    // skipped.
    UpdateMissionsAndSpotlights();
    if (GameFSM::FSM().IsInState("ShootOut")) // a fight has its own fanfare
        return;
    EventManager::FireGuarded(Au_MissionComplete{}, this);
    // The second cue is only for missions that fire an event of their own.
    if (!event.mission->EventID_OnComplete.empty())
        EventManager::FireGuarded(Au_MissionPanelComplete{}, this);
}

void HUD_MissionController::UI_ShowNextArea()
{
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_NextArea);
}

// The card over other screens

DESCRIBE(MissionCompleteSpotlight)
{
    c.Extends<Component>();
    FIELDS(card, slide, hideWaitTime, completeWaitTime);
}

void MissionCompleteSpotlight::Show(const MissionRef& mission, double added)
{
    // The mission on display is redrawn in place, even when nothing was added, and isn't queued
    // again.
    if (!refreshRoutine.IsDone() && shown == mission)
        return card->Show(mission);
    if (added <= 0) // it comes for progress only
        return;
    // Progress of a mission that still waits is summed: 2 and then 3 become one card with 5.
    auto* pending = UvUtils::Find(pendingNotifications, [&](const Pending& p) { return p.mission == mission; });
    if (pending)
        pending->added += added;
    else
        pendingNotifications.push_back({mission, added});
    // A running routine finds the new entry by itself; a second one would fight over the same
    // card.
    if (refreshRoutine.IsDone())
        refreshRoutine = ShowPending();
}

void MissionCompleteSpotlight::Hide()
{
    // An empty task counts as done, so the next Show can start afresh. "shown" may keep its old
    // mission: Show looks at it only while a routine runs, and ShowPending sets it for each card.
    refreshRoutine = {};
    pendingNotifications.clear();
    slide->GetObject().SetActive(false);
}

void MissionCompleteSpotlight::Drop(const MissionRef& mission)
{
    std::erase_if(pendingNotifications, [&](const Pending& pending) { return pending.mission == mission; });
    // Asks the card and not "shown", which is already null during the slide out, so a claimed
    // mission is cut off there too.
    if (refreshRoutine.IsDone() || card->CurrentMission() != mission)
        return;
    slide->GetObject().SetActive(false);
    // Goes on with the rest of the queue; if that is empty, the routine ends at once and the card
    // stays off.
    refreshRoutine = ShowPending();
}

Task<> MissionCompleteSpotlight::ShowPending()
{
    // Tested again after each card, so what was queued meanwhile follows without a new start.
    while (!pendingNotifications.empty())
    {
        const Pending next = UvUtils::Dequeue(pendingNotifications);
        card->Show(next.mission);
        card->ShowFromBefore(next.added);
        shown = next.mission;
        co_await slide->ShowAsync();
        co_await WaitUntilRead();
        // Cleared only after the wait, which reads it, and before the slide out, so that progress
        // arriving then is queued rather than drawn on a leaving card.
        shown = nullptr;
        co_await slide->HideAsync();
    }
}

Task<> MissionCompleteSpotlight::WaitUntilRead()
{
    // The arrival is taken once, the rest at each check. A bar that moves starts the wait over,
    // and a mission that is fulfilled meanwhile gets the longer one. With the default times,
    // arrival at 10 and a last move at 10.5, the card leaves at 11.5, or at 12.5 when the reward
    // waits.
    auto isRead = [this, arrival = Time::Unscaled()]
    {
        const bool isDone = Service::Get<MissionService>().AreRequirementsMet(*shown);
        const double since = std::max(arrival, card->LastMoved());
        return Time::Unscaled() >= since + (isDone ? completeWaitTime : hideWaitTime);
    };
    return WaitUntil(isRead);
}
