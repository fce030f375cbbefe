#pragma once

#include "engine/core/callback.h"
#include "game/store/panels/pnl_login_rewards.h"

// An envelope on the string.
class UI_LoginRewardFirstWeek : public Component
{
public:
    static void Describe(Class<UI_LoginRewardFirstWeek>& c);

    MEMBER_ENUM(DisplayType, IsFutureReward, IsClaimable, IsClaimed);

    void Show(DisplayType type, const LoginReward& reward, Callback<void()> whenOpened = {});
    void ShowOpening(); // one that has just been claimed
    void UI_OnRewardClicked() { whenClicked(); }

private:
    void ShowOpened(float part);

    Ref<SceneObject> isFutureRewardHierarchy;
    Ref<CanvasGroup> claimableHierarchy;
    Ref<CanvasGroup> claimedHierarchy;
    Ref<Image> rewardIcon;
    Ref<UILocLabelBase> rewardQuantityText;
    float animTransitionTime = 0.5f;
    Task<> opening;
    Callback<void()> whenClicked;
};

// The first week: seven envelopes, one a day, and none after them.
class PNL_LoginRewards_FirstWeek : public PNL_LoginRewardsBase
{
public:
    static void Describe(Class<PNL_LoginRewards_FirstWeek>& c);
    PNL_LoginRewards_FirstWeek() : PNL_LoginRewardsBase(LoginCalendar::FirstWeek()) {}

protected:
    void Refresh() override;
    void OnUpdate() override;

private:
    void ClaimNext();

    std::vector<Ref<UI_LoginRewardFirstWeek>> loginRewardElements;
    Ref<SceneObject> footerHierarchy; // with the way out: while an envelope is due, there is none
    Ref<UILocLabelBase> timerTxt;
    bool showsClaimable = false;
};

// Leads to the envelopes from the city's edge, and tells when the next one is due.
class UI_Notification_FirstWeekLoginRewards : public HUD_Element
{
public:
    static void Describe(Class<UI_Notification_FirstWeekLoginRewards>& c);

    void Show() override { ShowIfApplicable(); }
    void ShowIfApplicable();
    void UI_OnClick();

protected:
    void OnUpdate() override;

private:
    Ref<SceneObject> timerTxtHierarchy;
    Ref<UILocLabelBase> timerTxt;
    double nextLook = 0;
};
