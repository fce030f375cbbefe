#include "game/state/panels/pnl_offline_earnings.h"

#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/routines.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/state/generic_save_data.h"
#include "game/state/price_label.h"
#include "game/state/save_game_service.h"
#include "game/state/time_away.h"
#include "game/state/time_service.h"
#include "game/ui/motion/ui_lerp_text.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PNL_OfflineEarnings)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(payoutText, timeAwayText, offlineTimeText, maxOfflineTimeText, offlineTimeSlider, capoTotalText,
           capoInfoText, tooltipObj, multiplierButtonContent, adButton, adMultiplierTexts, premiumMultiplierText,
           premiumMultiplierCostText, stampText);
    c.Operation("UI_CollectPayout", &PNL_OfflineEarnings::UI_CollectPayout);
    c.Operation("UI_PurchasePremiumMultiplier", &PNL_OfflineEarnings::UI_PurchasePremiumMultiplier);
    c.Operation("UI_ToggleTooltip", &PNL_OfflineEarnings::UI_ToggleTooltip);
    c.Operation("OnGiveReward", &PNL_OfflineEarnings::OnGiveReward);
}

// What he hasn't got yet stands in the save: so a game that ends at once doesn't cost him anything either.
static constexpr const char* payoutKey = "OfflineEarnings_Payout";

static double TotalPayout()
{
    return Json::Parse(GenericSaveData::GetString(payoutKey, "0")).AsDouble();
}

static void SetTotalPayout(double payout)
{
    GenericSaveData::SetString(payoutKey, Json(payout).Dump());
}

// He may be signed in anew, or quit, before he has collected.
void PNL_OfflineEarnings::OnInit()
{
    auto close = [this]
    {
        if (IsOpen())
            UI_CollectPayout();
    };
    EventManager::Listen<UserLoggingOutEvent>(close);
    EventManager::Listen<GameEndingEvent>(close);
    EventManager::Listen<UserLoggedInEvent>([this] { CollectPayout(); });
}

static std::vector<LocSubstring> HoursAndMinutes(TimeSpan time)
{
    return {ToText(time.Hours()), ToText(time.Minutes())};
}

void PNL_OfflineEarnings::RefreshTimeOffline(const OfflineTimeEvent& event)
{
    CollectPayout(); // of an absence before this one
    settings = event.OfflineSettings;
    const int capos = int(SaveGameService::SaveData().hiredCapos.size());
    const TimeSpan allowance = WatchedTimeAway(*settings);
    const TimeSpan watched = std::min(event.OfflineTime, allowance);
    firstPayout = EarnedInTime(Service::Get<TimeService>().TimeUTC() - event.OfflineTime, watched);
    SetTotalPayout(firstPayout);
    watchedPart = float(event.OfflineTime.TotalSeconds() / allowance.TotalSeconds());

    timeAwayText->SetSubstituteStrings(
        {ToText(int(event.OfflineTime.TotalHours())), ToText(event.OfflineTime.Minutes())});
    offlineTimeText->SetSubstituteStrings(HoursAndMinutes(watched));
    maxOfflineTimeText->SetSubstituteStrings(HoursAndMinutes(allowance));
    capoTotalText->SetText(ToText(capos));
    capoInfoText->SetSubstituteStrings({ToText(settings->TimePerCapo().TotalMinutes())});
    for (const auto& text : adMultiplierTexts)
        text->SetSubstituteStrings({ToText(settings->adMultiplier)});
    premiumMultiplierText->SetSubstituteStrings({ToText(settings->premiumMultiplier)});
    premiumMultiplierCostText->Show(CurrencyTypes::Hard, settings->premiumMultiplierCost);
    multiplierButtonContent->SetActive(true);
    adButton->SetActive(true);
    stampText->SetText("×" + ToText(settings->adMultiplier)); // as the commercial tells
    stampText->GetObject().Parent()->SetActive(false);
    tooltipObj->SetActive(false);
    payoutText->Set(0, TotalPayout());
    Run(RoutineExtensions::TransitionCallback(payoutText->LerpTime(), {this, &PNL_OfflineEarnings::ShowProgress}));
}

void PNL_OfflineEarnings::ShowProgress(float progress)
{
    offlineTimeSlider->SetFill(std::min(watchedPart * progress, 1.0f));
    Sound::Play("CURRENCY_LOOP");
    if (progress == 1 && watchedPart >= 1)
        tooltipObj->SetActive(true); // he could have more
}

void PNL_OfflineEarnings::UI_ToggleTooltip()
{
    tooltipObj->SetActive(!tooltipObj->IsActive());
}

// More

void PNL_OfflineEarnings::OnGiveReward()
{
    if (IsOpen())
        return Multiply(settings->adMultiplier);
    SetTotalPayout(firstPayout * (settings->adMultiplier - 1)); // he has collected the rest
    CollectPayout();
}

void PNL_OfflineEarnings::UI_PurchasePremiumMultiplier()
{
    if (Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, settings->premiumMultiplierCost,
                                              "offline_earnings_multiplier"))
        Multiply(settings->premiumMultiplier);
}

// Comes down like a stamp.
void PNL_OfflineEarnings::Multiply(float factor)
{
    multiplierButtonContent->SetActive(false);
    stampText->SetText("×" + ToText(factor));
    stampText->GetObject().Parent()->SetActive(true);
    Sound::Play("CURRENCY_Stamp");
    SetTotalPayout(TotalPayout() * factor);
    payoutText->Set(TotalPayout());
}

// The money

void PNL_OfflineEarnings::OnHideCalled()
{
    CollectPayout();
    DunmarrowUIPanel::OnHideCalled();
}

void PNL_OfflineEarnings::CollectPayout()
{
    const double payout = TotalPayout();
    if (payout <= 0)
        return;
    SetTotalPayout(0);
    const int coins = int(std::clamp(payout, 1.0, 10.0));
    EventManager::FireGuarded(FlyoutService::FlyoutEvent_RequestPlay{FlyoutTargets::Soft, coins}, this);
    ITill::Active->PayMoney(CurrencyTypes::Soft, payout, "Gameplay", "OfflineEarnings");
}
