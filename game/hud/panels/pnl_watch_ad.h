#pragma once

#include "game/ads/btn_watch_ad.h"
#include "game/records/currency_types.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

// What the bubbles open: something for a commercial. OnGiveReward is called once the player has watched it. He gets it
// also when he has closed the panel meanwhile.
class WatchAdPanel : public DunmarrowUIPanel
{
public:
    static void Describe(Class<WatchAdPanel>& c);

    // For whoever wants to know what comes of it
    void SetInteractionCallback(Callback<void(bool hasWatched)> callback) { onInteracted = std::move(callback); }

    virtual void OnGiveReward() = 0;
    void OnCloseClick();

protected:
    Callback<void(bool hasWatched)> onInteracted;
    Ref<BTN_WatchAd> watchAd;
};

// Money: as much as the player earns in a while.
class PNL_WatchAd_FreeCash : public WatchAdPanel
{
public:
    static void Describe(Class<PNL_WatchAd_FreeCash>& c);

    void OnGiveReward() override;

protected:
    void OnShowCalled() override;
    void OnHideCalled() override;

private:
    Ref<Label> cashAmount;
    Ref<UILocLabelBase> earnedInText; // how long he would need for it
    CurrencyTypes rewardCurrency = CurrencyTypes::Soft;
    double rewardAmount = 0;
};
