/*
 * Collects offline earnings, claims finished mission cards and moves the automated player on to
 * the next city. Each query checks whether its moment has come and only then starts a task of
 * taps. The two longer tasks work through named panels, and the one for the next city also waits
 * until the new scene has settled.
 */
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/missions/panels/mission_view.h"
#include "game/records/global_state.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

static bool IsOpen(PanelID panel)
{
    return Service::Get<DunmarrowUIPanelService>().PanelIsActive(panel);
}

// The ledger

static Task<> Async_ClaimOfflineEarnings()
{
    using enum ProbabilityActionType;
    // The kind of boost was settled by the probability group beforehand; this task reads it and
    // doesn't roll again.
    const ProbabilityActionType boost =
        FSM_BalanceBot::offlineEarningsBoostProbabilityGroup.CurrentProbabilityActionType;
    const SceneObject& ledger = Finger::ObjectOf(UIPanelIds::OfflineEarnings);
    const char* button = boost == OfflineEarningsBoost_Free      ? "UI_WatchAd"
                         : boost == OfflineEarningsBoost_Premium ? "UI_PurchasePremiumMultiplier"
                                                                 : "";
    // The boost is tapped only if its button exists and is within reach. The payout below is
    // collected either way, so a missing offer can't hold up the panel.
    if (const SceneObject* offer = Finger::Find(ledger, button); offer && Finger::CanReach(*offer))
        co_await Finger::Tap(UIPanelIds::OfflineEarnings, button);
    co_await Finger::Tap(UIPanelIds::OfflineEarnings, "UI_CollectPayout");
}

bool FSM_BalanceBot::Query_City_OfflineEarnings()
{
    return IsOpen(UIPanelIds::OfflineEarnings) && RunAsyncTask(Async_ClaimOfflineEarnings(), "Claim Offline Earnings");
}

// On to the next city

static Task<> Async_PurchaseNextCity()
{
    // Must be read before the taps, since the wait below recognises the new city by its index
    // differing from this one.
    const int city = CityOverviewService::CityIndex();
    co_await Finger::Tap(UIPanelIds::HUD, "UI_ShowNextArea");
    co_await Finger::Tap(UIPanelIds::CityOverview_NextArea, "UI_ConfirmNextArea");
    auto isThere = [city]
    {
        // A changed index isn't enough: the scene must be active and the transition over, or the
        // next query would look for buildings in a half-changed city.
        return CityOverviewService::CityIndex() != city && CitySceneState::SceneActive &&
               !CitySceneState::IsCityTransitionInProgress;
    };
    co_await Errands::WaitFor("the next city", isThere);
}

bool FSM_BalanceBot::Query_City_NextCity()
{
    return Service::Get<MissionService>().HasCompletedRequiredMissions() &&
           !Service::Get<CityOverviewService>().IsOnFinalCity() && RunAsyncTask(Async_PurchaseNextCity(), "Next City");
}

// Rewards

bool FSM_BalanceBot::Query_City_MissionClaim()
{
    // A card may show no mission, so that is checked before the mission is used. One card is
    // claimed per call, and those that are met but have no button to press are passed over.
    for (const MissionView* card : Finger::ObjectOf(UIPanelIds::HUD).FindAll<MissionView>(false))
        if (card->CurrentMission() && Service::Get<MissionService>().AreRequirementsMet(*card->CurrentMission()) &&
            Finger::Find(card->GetObject(), "UI_ClaimOrShowInfo"))
            return RunAsyncTask(Finger::Tap(&card->GetObject(), "UI_ClaimOrShowInfo"), "Claim Mission");
    return false;
}
