/*
 * Opens waiting cases one at a time, once the screen has been quiet for 0.6 seconds. OnUpdate
 * moves quietSince to now whenever IsQuiet fails, so an interruption starts the count again.
 */
#include "game/store/case_opener.h"

#include "engine/loop/time.h"
#include "game/city/city_overview_service.h"
#include "game/family/cases/case_reveal.h"
#include "game/records/global_state.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(CaseOpener)
{
    c.Extends<Component, IServiceStandard>();
    c.Inject(&panelService);
}

static constexpr double secondsOfQuiet = 0.6; // he may be about to do something

bool CaseOpener::IsQuiet() const
{
    return CityOverviewService::CityScene() && CityOverviewService::CityIndex() == 0 &&
           !CitySceneState::IsCityTransitionInProgress && !TutorialState::FTUERunning &&
           !panelService->AnyPanelIsActive<DunmarrowUIPanel>();
}

void CaseOpener::OnUpdate()
{
    if (!IsQuiet())
        quietSince = Time::Now();
    if (Time::Now() - quietSince < secondsOfQuiet)
        return;
    // Starts a new span even when nothing waits, so the list isn't asked for in every update and
    // two cases never open back to back.
    quietSince = Time::Now();
    CaseReveal::Briefcases waiting = CaseReveal::Waiting();
    if (waiting.empty())
        return;
    waiting.resize(1);
    CaseReveal::OpenBriefcases(waiting, true);
}
