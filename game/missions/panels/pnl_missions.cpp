/*
 * Two panels that leave the drawing of missions to MissionView: one for a single mission, one for
 * all cards with the tally of the city. Both start listening to mission events in OnInit and pass
 * them over while closed. What they show must therefore be brought up to date on opening:
 * PNL_Missions does so in OnTurnOn, while PNL_MissionInfo is given its mission through Refresh
 * before it is shown.
 */
#include "game/missions/panels/pnl_missions.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_events.h"
#include "game/missions/mission_service.h"
#include "game/missions/panels/mission_view.h"
#include "game/records/audio_cues.h"
#include "game/ui/texts/ui_loc_label_base.h"

using namespace Missions;

// One of them

DESCRIBE(PNL_MissionInfo)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(mission);
    c.Operation("UI_ClaimMission", &PNL_MissionInfo::UI_ClaimMission);
}

void PNL_MissionInfo::OnInit()
{
    EventManager::Listen<Events::Update>({this, [this] { RefreshWhileOpen(); }});
    EventManager::Listen<Events::Complete>({this, [this] { RefreshWhileOpen(); }});
}

void PNL_MissionInfo::RefreshWhileOpen()
{
    // The copy matters: CurrentMission returns a reference to the view's own field, and Show moves
    // that field out while it still reads its argument.
    if (IsOpen())
        mission->Show(MissionRef(mission->CurrentMission()));
}

void PNL_MissionInfo::Refresh(const MissionRef& newMission)
{
    mission->Show(newMission);
}

void PNL_MissionInfo::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    EventManager::FireGuarded(Au_MissionInfo{}, this);
}

void PNL_MissionInfo::UI_ClaimMission()
{
    if (!IsOpen()) // a second tap, while it closes
        return;
    // The claim comes before the closing, while the view still stands on the screen and can give
    // the place of its reward. The popup closes even if UI_Claim turns the tap down.
    mission->UI_Claim();
    UI_ClosePopup_Cancel();
}

// All of them

DESCRIBE(PNL_Missions)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(missions, progressBarText, progressBarImageFill, goalText, allMissionsCompleteText);
}

void PNL_Missions::OnInit()
{
    auto refresh = [this]
    {
        if (IsOpen())
            RefreshMissionsAndRewards();
    };
    // refresh is captured by value, since the local is gone when an event comes.
    auto onAdd = [this, refresh]
    {
        if (IsOpen())
            EventManager::FireGuarded(Au_MissionPanelAdd{}, this);
        refresh();
    };
    EventManager::Listen<Events::Add>({this, onAdd});
    // The sound is fired before the cards are redrawn, and only for an open panel.
    auto onClaimed = [this, refresh]
    {
        if (IsOpen())
            EventManager::FireGuarded(Au_MissionPanelRemove{}, this);
        refresh();
    };
    EventManager::Listen<Events::Claimed>({this, onClaimed});
    EventManager::Listen<Events::Update>({this, refresh});
    EventManager::Listen<Events::Complete>({this, refresh});
}

void PNL_Missions::OnTurnOn()
{
    EventManager::FireGuarded(Au_MissionPanelOn{}, this);
    RefreshMissionsAndRewards();
}

void PNL_Missions::OnTurnOff()
{
    EventManager::FireGuarded(Au_MissionPanelOff{}, this);
}

// Whoever a mission promises may have come out of a case: it pays his cards now.
void PNL_Missions::OnAboveClosed()
{
    RefreshMissionsAndRewards();
}

void PNL_Missions::RefreshMissionsAndRewards()
{
    // The cards match the pools by index: the first card shows pool 0. Where a pool returns no
    // mission, Show hides its card.
    for (size_t i = 0; i < missions.size(); ++i)
        missions[i]->Show(Service::Get<MissionService>().GetActiveMissionForPool(int(i)));
    // This goes by all active missions, not by whether a card is empty.
    allMissionsCompleteText->GetObject().SetActive(Service::Get<MissionService>().GetActiveMissions().empty());
    const bool isLastCity = Service::Get<CityOverviewService>().IsOnFinalCity();
    allMissionsCompleteText->Set(isLastCity ? "Missions_WhatGoesOn" : "Missions_AllDone");
    // Taken once, so that the goal, the text and the bar agree with each other.
    const MissionService::Tally tally = Service::Get<MissionService>().GetTally();
    goalText->Set(tally.goal);
    progressBarText->SetText(tally.Text());
    progressBarImageFill->SetFill(tally.Share());
}
