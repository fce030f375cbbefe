/*
 * Shows how long a boost still runs, as a clock and a bar, and lets a commercial prolong it; the
 * income boost adds tiers and a way to fill it with gold. OnUpdate asks BoostService for the time
 * left and rewrites the texts only when the whole second has changed. The tiered panel overrides
 * Type and MaxMinutes, so the shared clock works from the tier settings and not from rewardBoost.
 */
#include "game/hud/panels/pnl_watch_ad_boost.h"

#include "engine/core/value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/framework/services/service.h"
#include "game/state/boost_service.h"
#include "game/state/price_label.h"
#include "game/state/time_service.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PNL_WatchAd)
{
    c.Extends<WatchAdPanel>();
    FIELDS(rewardBoost, timer, maxTime, fillBar);
}

BoostType PNL_WatchAd::Type() const
{
    return rewardBoost->type;
}

int PNL_WatchAd::MaxMinutes() const
{
    return rewardBoost->maxMinutes;
}

std::int64_t PNL_WatchAd::GetWaitSeconds() const
{
    // Whole seconds, the rest is cut off: 59.9 seconds left count as 59.
    return Service::Get<BoostService>().TimeLeft(Type()).ticks / TimeSpan::ticksPerSecond;
}

static std::string ClockText(std::int64_t seconds)
{
    // The seconds are read as a time of day, so 5400 give 01:30:00. It is meant for less than 24
    // hours.
    return ToText(DateTime{seconds * TimeSpan::ticksPerSecond}, "HH:mm:ss");
}

void PNL_WatchAd::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    maxTime->SetText("/ " + ClockText(MaxMinutes() * 60));
}

void PNL_WatchAd::OnHideCalled()
{
    // Dropped without an answer: in these panels only OnCloseClick and OnGiveReward send one.
    onInteracted = {};
    DunmarrowUIPanel::OnHideCalled();
}

void PNL_WatchAd::OnUpdate()
{
    const std::int64_t seconds = GetWaitSeconds();
    // shownSeconds begins at -1, so the first update writes the texts even if 0 seconds are left.
    if (std::exchange(shownSeconds, seconds) != seconds)
        SetTexts(seconds);
}

void PNL_WatchAd::SetTexts(std::int64_t seconds)
{
    timer->SetText(ClockText(seconds));
    // A panel may do without this bar.
    if (fillBar)
        fillBar->SetFill(float(seconds) / float(MaxMinutes() * 60));
}

void PNL_WatchAd::OnGiveReward()
{
    onInteracted(true);
    Service::Get<BoostService>().AddBoost(*rewardBoost);
    GetPanelService().Hide(PanelId());
}

// More income

DESCRIBE(PNL_WatchAd_IncomeBoost)
{
    c.Extends<PNL_WatchAd>();
    FIELDS(rulesText, tierBars, tierMarks, minutesText, fillBarTweenAnimator, payGoldBtn, goldCostTxt);
    c.Operation("UI_PayGoldBtnClicked", &PNL_WatchAd_IncomeBoost::UI_PayGoldBtnClicked);
}

static const MultiTierBoostSettings& Tiers()
{
    return AdService::CityIncomeBoostSettings();
}

BoostType PNL_WatchAd_IncomeBoost::Type() const
{
    return Tiers().type;
}

int PNL_WatchAd_IncomeBoost::MaxMinutes() const
{
    return Tiers().MaxMinutes();
}

void PNL_WatchAd_IncomeBoost::OnShowCalled()
{
    PNL_WatchAd::OnShowCalled();
    const auto& tiers = Tiers().boostTiers;
    // Needs at least one tier, as both the first and the last are read.
    rulesText->SetSubstituteStrings({ToText(tiers.front().boostMultiplier), DurationText(tiers.front().maxMinutes * 60),
                                     ToText(tiers.back().boostMultiplier)});
}

// The first bar fills with the first tier's minutes, the next one with what is above them.
void PNL_WatchAd_IncomeBoost::SetTexts(std::int64_t seconds)
{
    PNL_WatchAd::SetTexts(seconds);
    float above = float(seconds);
    // The bars, marks and tiers go together by index, so there must be a mark and a tier for each
    // bar.
    for (size_t i = 0; i < tierBars.size(); ++i)
    {
        // Take tiers of 60 and 120 minutes with 90 left: the first bar gets 5400 of 3600 seconds
        // and is clamped to full, the second gets the 1800 above that, of 7200, and is a quarter
        // full.
        const float room = float(Tiers().boostTiers.at(i).maxMinutes * 60);
        tierBars[i]->SetFill(std::clamp(above / room, 0.0f, 1.0f));
        // Marks the tier in which the time left ends. At exactly 3600 seconds that is still the
        // first one of the example, and at 0 it is none.
        tierMarks[i]->SetActive(above > 0 && above <= room);
        above -= room;
    }
}

void PNL_WatchAd_IncomeBoost::OnUpdate()
{
    PNL_WatchAd::OnUpdate();
    const auto* tier = Tiers().GetBoostTierSettingsFromActiveMinutes(int(GetWaitSeconds() / 60));
    // A commercial is open only if its whole time still fits. With 180 minutes at most and 30 for
    // each commercial, it is locked while more than 150 are left.
    const bool hasRoom = tier && MaxMinutes() * 60 - GetWaitSeconds() >= tier->minutesPerBoost * 60;
    watchAd->SetLocked(!hasRoom);
    minutesText->GetObject().SetActive(hasRoom);
    if (hasRoom)
        minutesText->Set(LocSubstring("+[0]", {DurationText(tier->minutesPerBoost * 60)}));
    auto& boosts = Service::Get<BoostService>();
    goldCostTxt->Show(CurrencyTypes::Hard, boosts.GetGoldCostToMaxTimer(Tiers()));
    payGoldBtn->SetInteractable(!boosts.IsFull(Tiers()));
}

void PNL_WatchAd_IncomeBoost::OnGiveReward()
{
    // The panel stays open and keeps the callback, so each further commercial sends true again.
    onInteracted(true);
    Service::Get<BoostService>().AddBoost(Tiers());
    fillBarTweenAnimator->Play();
}

void PNL_WatchAd_IncomeBoost::UI_PayGoldBtnClicked()
{
    if (Service::Get<BoostService>().BuyMaxTimer(Tiers()))
        fillBarTweenAnimator->Play();
}
