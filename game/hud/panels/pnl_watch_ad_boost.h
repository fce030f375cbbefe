#pragma once

#include "game/hud/panels/pnl_watch_ad.h"
#include "game/records/boost.h"

class BoostSettings;
class Button;
class PriceLabel;
class TweenAnimator;

// A boost, with the time that it has left.
class PNL_WatchAd : public WatchAdPanel
{
public:
    static void Describe(Class<PNL_WatchAd>& c);

    void OnGiveReward() override;
    std::int64_t GetWaitSeconds() const;

protected:
    void OnShowCalled() override;
    void OnHideCalled() override;
    void OnUpdate() override;
    virtual BoostType Type() const;
    virtual int MaxMinutes() const;
    virtual void SetTexts(std::int64_t seconds);

private:
    Ref<BoostSettings> rewardBoost;
    Ref<Label> timer;
    Ref<Label> maxTime;
    Ref<Image> fillBar;
    std::int64_t shownSeconds = -1;
};

// More income, and still more while there is much time left. It stays open, so that he can add to it; gold fills it up.
class PNL_WatchAd_IncomeBoost : public PNL_WatchAd
{
public:
    static void Describe(Class<PNL_WatchAd_IncomeBoost>& c);

    void OnGiveReward() override;
    void UI_PayGoldBtnClicked();

protected:
    void OnShowCalled() override;
    void OnUpdate() override;
    BoostType Type() const override;
    int MaxMinutes() const override;
    void SetTexts(std::int64_t seconds) override;

private:
    Ref<UILocLabelBase> rulesText;
    std::vector<Ref<Image>> tierBars;
    std::vector<Ref<SceneObject>> tierMarks; // which of them runs
    Ref<UILocLabelBase> minutesText;         // that a commercial adds
    Ref<TweenAnimator> fillBarTweenAnimator;
    Ref<Button> payGoldBtn;
    Ref<PriceLabel> goldCostTxt;
};
