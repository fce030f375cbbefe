#include "game/store/panels/pnl_login_rewards_first_week.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/routines.h"
#include "game/framework/services/service.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/ui_loc_label_base.h"

// An envelope

DESCRIBE(UI_LoginRewardFirstWeek)
{
    c.Extends<Component>();
    FIELDS(isFutureRewardHierarchy, claimableHierarchy, claimedHierarchy, rewardIcon, rewardQuantityText,
           animTransitionTime);
    c.Operation("UI_OnRewardClicked", &UI_LoginRewardFirstWeek::UI_OnRewardClicked);
}

void UI_LoginRewardFirstWeek::Show(DisplayType type, const LoginReward& reward, Callback<void()> whenOpened)
{
    opening = {};
    whenClicked = std::move(whenOpened);
    isFutureRewardHierarchy->SetActive(type == DisplayType::IsFutureReward);
    claimableHierarchy->GetObject().SetActive(type == DisplayType::IsClaimable);
    claimedHierarchy->GetObject().SetActive(type == DisplayType::IsClaimed);
    claimableHierarchy->alpha = claimedHierarchy->alpha = 1;
    if (type != DisplayType::IsClaimed)
        return; // nobody sees what is in it
    rewardIcon->SetPicture(reward.IconAddress());
    rewardQuantityText->SetText(reward.AmountText());
}

void UI_LoginRewardFirstWeek::ShowOpening()
{
    claimableHierarchy->GetObject().SetActive(true);
    opening = RoutineExtensions::TransitionCallback(animTransitionTime, {this, &UI_LoginRewardFirstWeek::ShowOpened});
}

void UI_LoginRewardFirstWeek::ShowOpened(float part)
{
    claimableHierarchy->alpha = 1 - part;
    claimedHierarchy->alpha = part;
    claimableHierarchy->GetObject().SetActive(part < 1);
}

// The week

DESCRIBE(PNL_LoginRewards_FirstWeek)
{
    c.Extends<PNL_LoginRewardsBase>();
    FIELDS(rewardSettings, loginRewardElements, footerHierarchy, timerTxt);
}

PNL_LoginRewards_FirstWeek::PNL_LoginRewards_FirstWeek()
    : PNL_LoginRewardsBase({"FirstWeekLoginRewards", &UserCoreData::loginRewards_FirstWeekClaimed,
                            &UserCoreData::loginRewards_FirstWeekLastTimeClaimed})
{
}

std::optional<TimeSpan> PNL_LoginRewards_FirstWeek::TimeTillClaim() const
{
    return IsRewardNowClaimable() ? std::nullopt : std::optional(Service::Get<TimeService>().TimeUntilMidnight());
}

void PNL_LoginRewards_FirstWeek::Refresh()
{
    using enum UI_LoginRewardFirstWeek::DisplayType;
    showsClaimable = IsRewardNowClaimable();
    footerHierarchy->SetActive(!showsClaimable);
    const int next = RewardsClaimed();
    for (int day = 0; day < int(loginRewardElements.size()); ++day)
    {
        UI_LoginRewardFirstWeek& envelope = *loginRewardElements[size_t(day)];
        const auto pool = rewardSettings->GetRewardPoolAtDayIndex(day);
        envelope.GetObject().SetActive(!pool.empty());
        if (pool.empty())
            continue;
        if (day == next && showsClaimable)
            envelope.Show(IsClaimable, pool[0], {this, &PNL_LoginRewards_FirstWeek::ClaimNext});
        else
            envelope.Show(day < next ? IsClaimed : IsFutureReward, pool[0]);
    }
}

void PNL_LoginRewards_FirstWeek::ClaimNext()
{
    if (!IsOpen() || !IsRewardNowClaimable())
        return;
    const int day = RewardsClaimed();
    UI_LoginRewardFirstWeek& envelope = *loginRewardElements[size_t(day)];
    ClaimReward(rewardSettings->GetRewardPoolAtDayIndex(day)[0], day, envelope.GetObject().Need<Rect>());
    if (!HasRewardsLeftToAttain())
        return UI_ClosePopup_Confirm();
    Refresh();
    envelope.ShowOpening();
}

// It may lie open over midnight.
void PNL_LoginRewards_FirstWeek::OnUpdate()
{
    if (IsRewardNowClaimable() != showsClaimable)
        Refresh();
    if (const auto time = TimeTillClaim())
        timerTxt->SetSubstituteStrings({DurationText(time->TotalSeconds())});
}

// The badge

DESCRIBE(UI_Notification_FirstWeekLoginRewards)
{
    c.Extends<HUD_Element>();
    FIELDS(timerTxtHierarchy, timerTxt);
    c.Operation("UI_OnClick", &UI_Notification_FirstWeekLoginRewards::UI_OnClick);
}

static const PNL_LoginRewards_FirstWeek* FirstWeek()
{
    const auto& panels = Service::Get<DunmarrowUIPanelService>();
    return dynamic_cast<const PNL_LoginRewards_FirstWeek*>(&panels.GetPanel(UIPanelIds::LoginRewardsFirstWeek));
}

void UI_Notification_FirstWeekLoginRewards::ShowIfApplicable()
{
    GetObject().SetActive(Openings::IsOpen(Feature::DailyPresents) && FirstWeek() &&
                          FirstWeek()->HasRewardsLeftToAttain());
    nextLook = 0;
}

void UI_Notification_FirstWeekLoginRewards::OnUpdate()
{
    if (Time::Unscaled() < nextLook)
        return;
    nextLook = Time::Unscaled() + 1;
    const auto time = FirstWeek()->TimeTillClaim();
    timerTxtHierarchy->SetActive(time.has_value());
    if (time)
        timerTxt->SetText(DurationText(time->TotalSeconds()).SubString());
}

void UI_Notification_FirstWeekLoginRewards::UI_OnClick()
{
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::LoginRewardsFirstWeek);
}
