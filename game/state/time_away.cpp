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
#include <cmath>

// His pay for an absence stands in the save as soon as the save says that he is back. The ledger shows it when he has
// time for it; whoever ends the game before has it at the next login.

void TimeService::ListenForReturns()
{
    EventManager::Listen<UserLoggedInEvent>({this, &TimeService::QueryLogin});
    EventManager::Listen("OnCityChanged", {this, &TimeService::OnCityChanged});
    auto onUserLoggingOut = [this]
    {
        NotePresence();
        isLoggedIn = false;
        arrivedIn = -1;
    };
    EventManager::Listen<UserLoggingOutEvent>({this, onUserLoggingOut});
    EventManager::Listen<OfflineTimeEvent>({this, &TimeService::OnOfflineTime});
    Doorman::Expect(Visitor::Ledger, {.isDue = [this] { return HasArrived() && LedgerPayout::Get() > 0; },
                                      .show = {this, &TimeService::ShowLedger},
                                      .comesToMansion = true});
}

void TimeService::QueryLogin()
{
    isLoggedIn = true;
    lastTimeAway = {};
    LedgerPayout::Collect();
}

// Whoever gets no further than the login was still away.
void TimeService::OnCityChanged()
{
    if (std::exchange(arrivedIn, SaveGameService::number) != SaveGameService::number)
        EndAbsence(DateTime{SaveGameService::SaveData().AppCloseTime_Ticks});
}

bool TimeService::HasArrived() const
{
    return arrivedIn == SaveGameService::number;
}

void TimeService::NotePresence()
{
    if (HasArrived())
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

// In one step, so that no save has his pay without his presence, nor the other way round.
void TimeService::EndAbsence(DateTime since)
{
    const TimeSpan away = TimeUTC() - since;
    if (since.ticks > 0 && away >= offlineSettings->TimeBeforeReset())
    {
        Log::Info(Format("[TimeService] Offline time query: time: {0} | leave time: {1} | Duration: {2}",
                         TimeUTC().TimeOfDay(), since.TimeOfDay(), away));
        LedgerPayout::Add(since, away, *offlineSettings);
        lastTimeAway = away;
    }
    NotePresence();
}

// What the server's answer adds to the clock is time in which the game stood still.
void TimeService::OnClockMoved(DateTime before)
{
    const TimeSpan away = TimeUTC() - before;
    if (HasArrived() && away >= offlineSettings->TimeBeforeReset())
        EventManager::FireGuarded(OfflineTimeEvent{away, offlineSettings}, this);
}

// He has just come back, and finds the ledger in place of what he had open. A fight and the day's present come first.
void TimeService::OnOfflineTime(const OfflineTimeEvent& event)
{
    if (!HasArrived() || event.OfflineTime < offlineSettings->TimeBeforeReset())
        return;
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto& page = panels.GetPanel<PNL_OfflineEarnings>(UIPanelIds::OfflineEarnings);
    if (page.IsOpen() && page.IsMultiplied())
        panels.Hide(UIPanelIds::OfflineEarnings); // it is paid; this absence has a page of its own
    EndAbsence(TimeUTC() - event.OfflineTime);
    if (page.IsOpen()) // he hasn't chosen yet, or is in the store for the gold that it takes
    {
        page.RefreshTimeOffline(offlineSettings);
        page.ComeByItself();
    }
    else if (!panels.PanelIsActive(UIPanelIds::LoginRewards))
        Service::Get<Doorman>().LetInAtOnce(Visitor::Ledger);
}

void TimeService::ShowLedger()
{
    if (auto ledger = dynamic_cast<PNL_OfflineEarnings*>(
            &Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::OfflineEarnings)))
        ledger->RefreshTimeOffline(offlineSettings);
}

// The ledger

bool EarnsAlone()
{
    return Openings::IsOpen(Feature::Ledger) && CityIncome::CurrencyPerMinute > 0 &&
           !SaveGameService::SaveData().hiredCapos.empty();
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

// What he has bought: all of it counts when it ran as he left.
static TimeSpan LongerNights(DateTime since)
{
    std::shared_ptr<Boost> longer;
    Service::Get<BoostService>().IsBoostActive(BoostType::IAP_OfflineEarningsCap, longer);
    const std::int64_t ranFor = since.ticks - longer->time->start;
    const bool counts = ranFor >= 0 && ranFor < longer->time->duration;
    return counts ? TimeSpan::FromHours(longer->Amount(since)) : TimeSpan();
}

void LedgerPayout::Add(DateTime since, TimeSpan away, const OfflineEarningsSettings& settings)
{
    if (!EarnsAlone())
        return;
    const TimeSpan limit = WatchedTimeAway(settings, since);
    const TimeSpan watched = std::min(away, limit);
    Set(Get() + EarnedInTime(since, watched));
    time = {time.away + away, time.watched + watched, time.limit + limit, time.longerNights + LongerNights(since)};
}

void LedgerPayout::Multiply(double factor)
{
    Set(Get() * factor);
    SaveGameService::SaveGame();
}

int LedgerPayout::MultiplierCost(const OfflineEarningsSettings& settings)
{
    static constexpr double goldPerHour = 3, least = 3;
    const double added = Get() * (settings.premiumMultiplier - 1) / (CityIncome::CurrencyPerMinute_NonZero * 60);
    const double cost = std::max(least, std::ceil(added * goldPerHour - 0.001)); // hours are no exact numbers
    return int(std::min(cost, settings.premiumMultiplierCost));
}

bool LedgerPayout::BuyMultiplier(const OfflineEarningsSettings& settings)
{
    if (!Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, MultiplierCost(settings),
                                               "offline_earnings_multiplier"))
        return false;
    Multiply(settings.premiumMultiplier);
    return true;
}

void LedgerPayout::Collect()
{
    const double payout = Get();
    Forget();
    Pay(payout);
}

void LedgerPayout::Forget()
{
    time = {};
    if (Get() > 0)
        Set(0);
}

void LedgerPayout::Pay(double payout)
{
    if (payout <= 0)
        return;
    const int coins = int(std::clamp(payout, 1.0, 10.0));
    EventManager::FireGuarded(FlyoutService::FlyoutEvent_RequestPlay{FlyoutTargets::Soft, coins}, nullptr);
    ITill::Active->PayMoney(CurrencyTypes::Soft, payout, "Gameplay", "OfflineEarnings");
}

TimeSpan WatchedTimeAway(const OfflineEarningsSettings& settings, DateTime since)
{
    const TimeSpan allowance{settings.TimePerCapo().ticks * std::ssize(SaveGameService::SaveData().hiredCapos)};
    return allowance + LongerNights(since);
}

double EarnedInTime(DateTime from, TimeSpan time)
{
    const double plain = CityIncome::CurrencyPerMinute_Unboosted;
    const double favoured = plain + CityIncome::CurrencyPerMinute_Favour;
    return time.TotalMinutes() * Service::Get<BoostService>().AverageIncome(plain, favoured, from, from + time);
}
