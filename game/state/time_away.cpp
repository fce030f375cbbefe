#include "game/state/time_away.h"

#include "engine/core/log.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/state/generic_save_data.h"
#include "game/state/openings.h"
#include "game/state/panels/pnl_offline_earnings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

// The ledger pays when the player has time for it, so long absences are added up until then.

void TimeService::ListenForReturns()
{
    EventManager::Listen<UserLoggedInEvent>({this, &TimeService::QueryLogin});
    EventManager::Listen("OnCityChanged", {this, [this](const AnyValue&) { arrivedIn = SaveGameService::number; }});
    auto onUserLoggingOut = [this]
    {
        NotePresence();
        isLoggedIn = false;
        arrivedIn = -1;
    };
    EventManager::Listen<UserLoggingOutEvent>({this, onUserLoggingOut});
    EventManager::Listen<OfflineTimeEvent>({this, &TimeService::OnOfflineTime});
    Doorman::Expect(Visitor::Ledger, {.isDue = {this, &TimeService::OwesForAbsence},
                                      .show = {this, &TimeService::ShowLedger},
                                      .comesToMansion = true});
}

void TimeService::QueryLogin()
{
    isLoggedIn = true;
    unpaidTimeAway = lastTimeAway = {};
    NoteAbsence(DateTime{SaveGameService::SaveData().AppCloseTime_Ticks});
}

// Whoever gets no further than the login was still away.
void TimeService::NotePresence()
{
    if (arrivedIn == SaveGameService::number)
        SaveGameService::SaveData().AppCloseTime_Ticks = TimeUTC().ticks;
}

bool TimeService::IsFirstToday(const std::string& what) const
{
    const DateTime last{GenericSaveData::GetInt(what, 0) * TimeSpan::ticksPerDay};
    if (IsToday(last))
        return false;
    GenericSaveData::SetInt(what, int(TimeUTC().ticks / TimeSpan::ticksPerDay));
    return true;
}

// The save notes which day has begun, together with what that has changed. So each begins once, whether he is here or
// comes back to it, and however a start before that ended.
void TimeService::CheckForNewDay()
{
    if (isLoggedIn && Openings::IsOpen(Feature::DailyPresents) && IsFirstToday("LastNewDay"))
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
    lastTimeAway = away;
    return true;
}

// What the server's answer adds to the clock is time in which the game stood still.
void TimeService::OnClockMoved(DateTime before)
{
    if (!isLoggedIn || !NoteAbsence(before))
        return;
    NotePresence();
    if (!Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::LoginRewards))
        EventManager::FireGuarded(OfflineTimeEvent{unpaidTimeAway, offlineSettings}, this);
}

// The ledger

bool EarnsAlone()
{
    return Openings::IsOpen(Feature::Ledger) && CityIncome::CurrencyPerMinute > 0 &&
           !SaveGameService::SaveData().hiredCapos.empty();
}

// Where nobody could earn anything, an absence is forgotten.
bool TimeService::OwesForAbsence()
{
    if (!EarnsAlone())
        unpaidTimeAway = {};
    return unpaidTimeAway.ticks > 0;
}

void TimeService::ShowLedger()
{
    const OfflineTimeEvent absence{std::exchange(unpaidTimeAway, {}), offlineSettings};
    if (auto ledger = dynamic_cast<PNL_OfflineEarnings*>(
            &Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::OfflineEarnings)))
        ledger->RefreshTimeOffline(absence);
}

// He has just come back, and finds the ledger in place of what he had open.
void TimeService::OnOfflineTime(const AnyValue&, const OfflineTimeEvent& event)
{
    if (!event.OfflineSettings || event.OfflineTime < event.OfflineSettings->TimeBeforeReset())
        return;
    unpaidTimeAway = std::max(unpaidTimeAway, event.OfflineTime);
    if (!TutorialState::IsScreenDark && EarnsAlone())
        EventManager::FireGuarded(BootBackToCityEvent{}, this);
    if (auto doorman = Service::TryGet<Doorman>())
        doorman->LetInAtOnce(Visitor::Ledger);
}

static constexpr const char* payoutKey = "OfflineEarnings_Payout";

double LedgerPayout::Get()
{
    return Json::Parse(GenericSaveData::GetString(payoutKey, "0")).AsDouble();
}

void LedgerPayout::Set(double payout)
{
    GenericSaveData::SetString(payoutKey, Json(payout).Dump());
}

bool LedgerPayout::BuyMultiplier(const OfflineEarningsSettings& settings)
{
    if (!Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, settings.premiumMultiplierCost,
                                               "offline_earnings_multiplier"))
        return false;
    Set(Get() * settings.premiumMultiplier);
    return true;
}

void LedgerPayout::Collect()
{
    const double payout = Get();
    if (payout <= 0)
        return;
    Set(0);
    const int coins = int(std::clamp(payout, 1.0, 10.0));
    EventManager::FireGuarded(FlyoutService::FlyoutEvent_RequestPlay{FlyoutTargets::Soft, coins}, nullptr);
    ITill::Active->PayMoney(CurrencyTypes::Soft, payout, "Gameplay", "OfflineEarnings");
}

TimeSpan WatchedTimeAway(const OfflineEarningsSettings& settings)
{
    TimeSpan allowance{settings.TimePerCapo().ticks * std::ssize(SaveGameService::SaveData().hiredCapos)};
    std::shared_ptr<Boost> longer;
    if (Service::Get<BoostService>().IsBoostActive(BoostType::IAP_OfflineEarningsCap, longer))
        allowance = allowance + TimeSpan::FromHours(longer->Amount(Service::Get<TimeService>().TimeUTC()));
    return allowance;
}

double EarnedInTime(DateTime from, TimeSpan time)
{
    const auto earnedUntil = [&](DateTime to, double perMinute)
    { return perMinute * Service::Get<BoostService>().IncomeMultiplier(from, to) * (to - from).TotalMinutes(); };
    const DateTime end = from + time;
    const DateTime favourEnd{SaveGameService::SaveData().PoliticianBribeEndTime_Ticks};
    return earnedUntil(end, CityIncome::CurrencyPerMinute_Unboosted) +
           earnedUntil(std::clamp(favourEnd, from, end), CityIncome::CurrencyPerMinute_Favour);
}
