/*
 * Runs the panels that give something for a commercial, with money as the first kind. Whoever has
 * set onInteracted hears true when the reward is given and false when the panel is closed. The
 * money panel works out its amount as it shows and keeps it in rewardAmount, so that OnGiveReward
 * pays just what the label has promised.
 */
#include "game/hud/panels/pnl_watch_ad.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/store/reward_bundle.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/ui_loc_label_base.h"

#include <algorithm>
#include <cmath>

DESCRIBE(WatchAdPanel)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(watchAd);
    c.Operation("OnGiveReward", &WatchAdPanel::OnGiveReward);
    c.Operation("OnCloseClick", &WatchAdPanel::OnCloseClick);
}

void WatchAdPanel::OnCloseClick()
{
    if (!IsOpen())
        return;
    onInteracted(false);
    GetPanelService().Hide(PanelId());
}

// Money

DESCRIBE(PNL_WatchAd_FreeCash)
{
    c.Extends<WatchAdPanel>();
    FIELDS(cashAmount, earnedInText, rewardCurrency);
}

void PNL_WatchAd_FreeCash::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    const double minutes = AdService::Settings().FreeMoney(rewardCurrency).minutesOfIncome;
    const RewardBundle::Earnings earnings{
        .payoutType = PayoutType::EarningsPerMinute, .minutes = minutes, .fallback = 0};
    rewardAmount = earnings.Payout(rewardCurrency);
    cashAmount->SetText("+" + UvUtils::AbbreviatedString(rewardAmount));
    // Boosts don't change the cash, but he earns it sooner with them. A new city brings nothing at first.
    const double perMinute =
        rewardCurrency == CurrencyTypes::Soft ? CityIncome::CurrencyPerMinute : rewardAmount / minutes;
    // For currencies other than Soft the rate is the reward spread over its own minutes, so the
    // text gives those minutes back. Without income it is hidden, as there would be nothing to
    // divide by.
    earnedInText->GetObject().SetActive(perMinute > 0);
    // A reward of 5000 at 400 a minute takes 12.5 minutes, which is rounded to 13 and handed on as
    // 780 seconds. The least is one minute.
    if (perMinute > 0)
        earnedInText->SetSubstituteStrings({DurationText(std::max(1.0, std::round(rewardAmount / perMinute)) * 60)});
}

// However it closes
void PNL_WatchAd_FreeCash::OnHideCalled()
{
    // The callback is emptied in the same step as it is called, so it serves one showing only. It
    // gets false here even where OnGiveReward has sent true before.
    std::exchange(onInteracted, {})(false);
    DunmarrowUIPanel::OnHideCalled();
}

void PNL_WatchAd_FreeCash::OnGiveReward()
{
    // Pays the amount fixed when the panel was shown and doesn't work it out anew, even if the
    // income has changed since.
    Service::Get<RewardService>().Pay(RewardBundles::Money(rewardCurrency, rewardAmount),
                                      {.name = "Ad",
                                       .item = watchAd->AdName(),
                                       .from = Rect::Of(cashAmount->GetObject())->LocalToScreen({0, 0}),
                                       .kind = "Ad"});
    onInteracted(true);
    GetPanelService().Hide(PanelId());
}
