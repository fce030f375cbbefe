/*
 * Shows what the player is owed for his time away and lets him multiply it before he collects.
 * RefreshTimeOffline has to come first: it sets the settings and the first payout that the
 * multipliers use, fills the texts and starts the counting sum with its bar. A commercial or a
 * purchase changes the sum in LedgerPayout, and Stamp then shows the new one. The collect button
 * merely closes the panel; the money is paid in OnTurnOff.
 */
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
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/ui_loc_label_base.h"

#include <cmath>

DESCRIBE(PNL_OfflineEarnings)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(payoutText, timeAwayText, offlineTimeText, maxOfflineTimeText, offlineTimeSlider, capoTotalText,
           capoInfoText, longerNightsText, tooltipObj, multiplierButtonContent, adButton, adMultiplierTexts,
           premiumMultiplierText, premiumMultiplierCostText, stampText);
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
}

static LocSubstring InWholeMinutes(TimeSpan time)
{
    // Rounds down to whole minutes and turns them back into seconds: 90.7 minutes become 90,
    // passed on as 5400.
    return DurationText(std::floor(time.TotalMinutes()) * 60);
}

void PNL_OfflineEarnings::RefreshTimeOffline(const Ref<OfflineEarningsSettings>& newSettings)
{
    settings = newSettings;
    // Kept apart from the sum in LedgerPayout, which a multiplier changes, because OnGiveReward
    // may need the unmultiplied one after the panel has closed.
    firstPayout = LedgerPayout::Get();
    const LedgerPayout::Time& time = LedgerPayout::TimeAway();
    // The share of the bar that ends up filled: 30 minutes watched with a limit of 120 give 0.25,
    // and halfway through the count ShowProgress fills 0.125.
    watchedPart = float(time.watched.TotalSeconds() / time.limit.TotalSeconds());
    hasMissedSome = time.watched < time.away;

    timeAwayText->Set(InWholeMinutes(time.away));
    offlineTimeText->Set(InWholeMinutes(time.watched));
    maxOfflineTimeText->Set(InWholeMinutes(time.limit));
    capoTotalText->SetText(ToText(SaveGameService::SaveData().hiredCapos.size()));
    capoInfoText->SetSubstituteStrings({ToText(settings->TimePerCapo().TotalMinutes())});
    longerNightsText->SetSubstituteStrings({InWholeMinutes(time.longerNights)});
    longerNightsText->GetObject().SetActive(time.longerNights.ticks > 0);
    for (const auto& text : adMultiplierTexts)
        text->SetSubstituteStrings({ToText(settings->adMultiplier)});
    premiumMultiplierText->SetSubstituteStrings({ToText(settings->premiumMultiplier)});
    premiumMultiplierCostText->Show(CurrencyTypes::Hard, LedgerPayout::MultiplierCost(*settings));
    multiplierButtonContent->SetActive(true);
    adButton->SetActive(true);
    stampText->SetText("×" + ToText(settings->adMultiplier)); // as the commercial tells
    // IsMultiplied reads this object's state, so hiding it also marks the new sum as not yet
    // multiplied.
    stampText->GetObject().Parent()->SetActive(false);
    tooltipObj->SetActive(false);
    payoutText->Set(0, firstPayout);
    StopTasks(); // the bar of an earlier sum
    Run(RoutineExtensions::TransitionCallback(payoutText->LerpTime(), {this, &PNL_OfflineEarnings::ShowProgress}));
}

void PNL_OfflineEarnings::ShowProgress(float progress)
{
    offlineTimeSlider->SetFill(watchedPart * progress);
    Sound::Play("CURRENCY_LOOP");
    // The tooltip opens by itself only at the end of the count, and only if part of the time away
    // went unwatched.
    if (progress == 1 && hasMissedSome)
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
        LedgerPayout::Multiply(settings->adMultiplier);
        return Stamp(settings->adMultiplier);
    }
    // The first payout has been paid once, so only the difference is due: for 100 and a multiplier
    // of 3 that is 100 * (3 - 1) = 200.
    LedgerPayout::Pay(firstPayout * (settings->adMultiplier - 1)); // he has collected the rest
}

void PNL_OfflineEarnings::UI_PurchasePremiumMultiplier()
{
    // Without a successful purchase nothing changes, and the multiplier buttons stay.
    if (LedgerPayout::BuyMultiplier(*settings))
        Stamp(settings->premiumMultiplier);
}

bool PNL_OfflineEarnings::IsMultiplied() const
{
    return stampText->GetObject().Parent()->IsActive();
}

// Call it after the sum has been multiplied: it reads the new one from LedgerPayout and lets the
// text go there from the sum shown before. It also hides the multiplier buttons.
void PNL_OfflineEarnings::Stamp(float factor)
{
    multiplierButtonContent->SetActive(false);
    stampText->SetText("×" + ToText(factor));
    stampText->GetObject().Parent()->SetActive(true);
    Sound::Play("CURRENCY_Stamp");
    payoutText->Set(LedgerPayout::Get());
}

// The money

void PNL_OfflineEarnings::OnTurnOff()
{
    LedgerPayout::Collect();
}
