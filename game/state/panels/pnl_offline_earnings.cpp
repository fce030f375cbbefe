#include "game/state/panels/pnl_offline_earnings.h"

#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/routines.h"
#include "game/framework/services/service.h"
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

// He may be signed in anew, or quit, before he has collected.
void PNL_OfflineEarnings::OnInit()
{
    auto close = [this]
    {
        if (IsOpen())
            UI_CollectPayout();
    };
    EventManager::Listen<UserLoggingOutEvent>({this, close});
    EventManager::Listen<GameEndingEvent>({this, close});
    EventManager::Listen<UserLoggedInEvent>([] { LedgerPayout::Collect(); });
}

static std::vector<LocSubstring> HoursAndMinutes(TimeSpan time)
{
    return {ToText(time.Hours()), ToText(time.Minutes())};
}

void PNL_OfflineEarnings::RefreshTimeOffline(const OfflineTimeEvent& event)
{
    LedgerPayout::Collect(); // of an absence before this one
    settings = event.OfflineSettings;
    const int capos = int(SaveGameService::SaveData().hiredCapos.size());
    const TimeSpan allowance = WatchedTimeAway(*settings);
    const TimeSpan watched = std::min(event.OfflineTime, allowance);
    firstPayout = EarnedInTime(Service::Get<TimeService>().TimeUTC() - event.OfflineTime, watched);
    LedgerPayout::Set(firstPayout);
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
    payoutText->Set(0, firstPayout);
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
    {
        LedgerPayout::Set(LedgerPayout::Get() * settings->adMultiplier);
        return Stamp(settings->adMultiplier);
    }
    LedgerPayout::Set(firstPayout * (settings->adMultiplier - 1)); // he has collected the rest
    LedgerPayout::Collect();
}

void PNL_OfflineEarnings::UI_PurchasePremiumMultiplier()
{
    if (LedgerPayout::BuyMultiplier(*settings))
        Stamp(settings->premiumMultiplier);
}

void PNL_OfflineEarnings::Stamp(float factor)
{
    multiplierButtonContent->SetActive(false);
    stampText->SetText("×" + ToText(factor));
    stampText->GetObject().Parent()->SetActive(true);
    Sound::Play("CURRENCY_Stamp");
    payoutText->Set(LedgerPayout::Get());
}

// The money

void PNL_OfflineEarnings::OnHideCalled()
{
    LedgerPayout::Collect();
    DunmarrowUIPanel::OnHideCalled();
}
