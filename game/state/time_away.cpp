#include "engine/core/log.h"
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/panels/pnl_offline_earnings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

// The ledger pays when the player has time for it, so long absences are added up until then.

void TimeService::ListenForReturns()
{
    EventManager::Listen<UserLoggedInEvent>([this] { QueryLogin().Forget(); });
    EventManager::Listen<OfflineTimeEvent>({this, &TimeService::OnOfflineTime});
    AppFocus::Changed().Add(this, &TimeService::OnFocusChanged);
}

Task<> TimeService::PollNow()
{
    if (timePollTask.IsDone())
        timePollTask = PollServerTime_UTC();
    return timePollTask;
}

// Coming back to the game

Task<> TimeService::QueryLogin()
{
    const UserCityData& city = SaveGameService::SaveData().CityData;
    lostFocusTime.reset();
    unpaidTimeAway = {};
    NoteAbsence(DateTime{city.CityLeaveTime_Ticks.value_or(0)}, TimeUTC());
    if (city.CityIndex > 1)
        co_await RefreshDailyLogin();
}

Task<bool> TimeService::RefreshDailyLogin()
{
    const DateTime appClosed{SaveGameService::SaveData().AppCloseTime_Ticks};
    co_await PollNow();
    const DateTime now = TimeUTC();
    if (appClosed.ticks <= 0 || appClosed > now || appClosed.Day() == now.Day())
        co_return false;
    EventManager::Fire(OnNewDayEvent{now - appClosed}, this);
    co_return true;
}

void TimeService::NoteAbsence(DateTime since, DateTime until)
{
    if (since.ticks <= 0)
        return;
    const TimeSpan away = until - since;
    Log::Info(Format("[TimeService] Offline time query: time: {0} | leave time: {1} | Duration: {2}", until.TimeOfDay(),
                     since.TimeOfDay(), away));
    if (away >= offlineSettings->TimeBeforeReset())
        unpaidTimeAway = unpaidTimeAway + away;
}

// Coming back to the window

void TimeService::OnFocusChanged(bool hasFocus)
{
    if (!GameFrameworkBootstrapper::FrameworkInitialised() || !CitySceneState::HasLoadedCityAtLeastOnce)
        return;
    if (hasFocus)
        Run(OnFocusGained());
    else if (!lostFocusTime)
        lostFocusTime = TimeUTC();
}

// The game has stood still, and only the server knows for how long.
Task<> TimeService::OnFocusGained()
{
    const double cameBack = Time::Unscaled();
    co_await PollNow();
    if (!lostFocusTime)
        co_return;
    NoteAbsence(*std::exchange(lostFocusTime, {}), TimeUTC() - TimeSpan::FromSeconds(Time::Unscaled() - cameBack));
    if (unpaidTimeAway.ticks > 0 && !panelService->PanelIsActive(UIPanelIds::LoginRewards))
        EventManager::Fire(OfflineTimeEvent{unpaidTimeAway, offlineSettings}, this);
}

// The ledger

static bool EarnsAlone()
{
    return SaveGameService::SaveData().CityData.CityIndex > 0 && CityIncome::CurrencyPerMinute > 0 &&
           !SaveGameService::SaveData().hiredCapos.empty();
}

// Where nobody could earn anything, an absence is forgotten; in all other cases it waits for a better moment.
bool TimeService::PaysForAbsence()
{
    if (TutorialState::FTUERunning || !CitySceneState::SceneActive)
        return false;
    if (!EarnsAlone())
        unpaidTimeAway = {};
    return EarnsAlone();
}

bool TimeService::QueryOfflineEarningsTime(TimeSpan& offlineTime)
{
    const bool pays = PaysForAbsence();
    offlineTime = unpaidTimeAway;
    return pays && unpaidTimeAway.ticks > 0;
}

// It is for the whole screen: what he had open is closed as if he had done it.
static void ClosePanelsForLedger(DunmarrowUIPanelService& panels)
{
    for (PanelID id :
         {UIPanelIds::CityOverview_PreShootout, UIPanelIds::Inventory, UIPanelIds::Store, UIPanelIds::MissionInfo,
          UIPanelIds::CityOverview_CitySelect, UIPanelIds::Shootout_CapoDetails, UIPanelIds::ItemEquip})
        if (panels.PanelIsActive(id))
            panels.Hide(id, id == UIPanelIds::MissionInfo ? UIPanel::PopupResult_Confirm : UIPanel::PopupResult_Cancel);
}

void TimeService::OnOfflineTime(const AnyValue&, const OfflineTimeEvent& event)
{
    if (!event.OfflineSettings || event.OfflineTime < event.OfflineSettings->TimeBeforeReset())
        return;
    if (!TutorialState::FTUERunning && EarnsAlone())
        EventManager::Fire(BootBackToCityEvent{}, this);
    if (!PaysForAbsence())
        return;
    unpaidTimeAway = {};
    ClosePanelsForLedger(*panelService);
    if (auto ledger = dynamic_cast<PNL_OfflineEarnings*>(&panelService->Show(UIPanelIds::OfflineEarnings)))
        ledger->RefreshTimeOffline(event);
}
