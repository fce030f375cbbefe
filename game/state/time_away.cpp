#include "engine/core/log.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/generic_save_data.h"
#include "game/state/panels/pnl_offline_earnings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

// The ledger pays when the player has time for it, so long absences are added up until then.

void TimeService::ListenForReturns()
{
    EventManager::Listen<UserLoggedInEvent>({this, &TimeService::QueryLogin});
    EventManager::Listen<UserLoggingOutEvent>([this] { isLoggedIn = false; });
    EventManager::Listen<OfflineTimeEvent>({this, &TimeService::OnOfflineTime});
}

void TimeService::QueryLogin()
{
    isLoggedIn = true;
    unpaidTimeAway = {};
    NoteAbsence(DateTime{SaveGameService::SaveData().CityData.CityLeaveTime_Ticks.value_or(0)});
}

// The save notes which day has begun, together with what that has changed. So each begins once, whether he is here or
// comes back to it, and however a start before that ended.
void TimeService::CheckForNewDay()
{
    static const std::string lastDayKey = "LastNewDay";
    const int today = int(TimeUTC().ticks / TimeSpan::ticksPerDay);
    if (!isLoggedIn || SaveGameService::SaveData().CityData.CityIndex < 2 ||
        GenericSaveData::GetInt(lastDayKey, 0) == today)
        return;
    GenericSaveData::SetInt(lastDayKey, today);
    EventManager::FireGuarded(OnNewDayEvent{}, this);
}

bool TimeService::NoteAbsence(DateTime since)
{
    const TimeSpan away = TimeUTC() - since;
    if (since.ticks <= 0 || away < offlineSettings->TimeBeforeReset())
        return false;
    Log::Info(Format("[TimeService] Offline time query: time: {0} | leave time: {1} | Duration: {2}",
                     TimeUTC().TimeOfDay(), since.TimeOfDay(), away));
    unpaidTimeAway = unpaidTimeAway + away;
    return true;
}

// What the server's answer adds to the clock is time in which the game stood still.
void TimeService::OnClockMoved(DateTime before)
{
    if (isLoggedIn && NoteAbsence(before) && !panelService->PanelIsActive(UIPanelIds::LoginRewards))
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
    if (TutorialState::FTUERunning || !(CitySceneState::SceneActive || MansionSceneState::SceneActive))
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

void TimeService::PayForAbsence()
{
    TimeSpan away;
    if (QueryOfflineEarningsTime(away))
        EventManager::Fire(OfflineTimeEvent{away, offlineSettings}, this);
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
