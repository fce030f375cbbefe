/*
 * Runs the first week's envelopes and the badge that leads to them. The panel gives each envelope
 * one of three looks, and the one that is due also gets a callback to ClaimNext. A claim goes to
 * the calendar first, then the panel is redrawn, and then the opened envelope fades from one look
 * to the other. Panel and badge share TimeTillClaim for their countdown to midnight.
 */
#include "game/store/panels/pnl_login_rewards_first_week.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/routines.h"
#include "game/framework/services/service.h"
#include "game/state/openings.h"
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

// An envelope that is not due gets an empty callback by default, which replaces the one it had.
// Both alphas return to 1, because an earlier opening may have left them part of the way.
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
    rewardQuantityText->Set(reward.AmountText());
}

// Expects Show to have set the claimed look already. It switches the claimable look back on, so
// that the two can cross-fade for animTransitionTime.
void UI_LoginRewardFirstWeek::ShowOpening()
{
    claimableHierarchy->GetObject().SetActive(true);
    opening = RoutineExtensions::TransitionCallback(animTransitionTime, {this, &UI_LoginRewardFirstWeek::ShowOpened});
}

// At part 0.25 the claimable look has alpha 0.75 and the claimed one 0.25. At 1 the claimable look
// is switched off, not just transparent.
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
    FIELDS(loginRewardElements, footerHierarchy, timerTxt);
}

// None: an envelope is due
static std::optional<TimeSpan> TimeTillClaim()
{
    const bool isDue = LoginCalendar::FirstWeek().IsRewardNowClaimable();
    return isDue ? std::nullopt : std::optional(Service::Get<TimeService>().TimeUntilMidnight());
}

void PNL_LoginRewards_FirstWeek::Refresh()
{
    using enum UI_LoginRewardFirstWeek::DisplayType;
    // Remembered so that OnUpdate can tell when the drawn state no longer matches the calendar.
    showsClaimable = IsRewardNowClaimable();
    footerHierarchy->SetActive(!showsClaimable);
    const int next = calendar.RewardsClaimed();
    for (int day = 0; day < int(loginRewardElements.size()); ++day)
    {
        UI_LoginRewardFirstWeek& envelope = *loginRewardElements[size_t(day)];
        envelope.GetObject().SetActive(day < calendar.TotalRewardsCount());
        const LoginReward& reward = calendar.RewardOf(day);
        // With 2 rewards claimed, envelopes 0 and 1 are open. Envelope 2 can be tapped if its
        // reward is due, and otherwise looks like the later ones.
        if (day == next && showsClaimable)
            envelope.Show(IsClaimable, reward, {this, &PNL_LoginRewards_FirstWeek::ClaimNext});
        else
            envelope.Show(day < next ? IsClaimed : IsFutureReward, reward);
    }
}

void PNL_LoginRewards_FirstWeek::ClaimNext()
{
    if (!IsOpen() || !IsRewardNowClaimable())
        return;
    // Picked before the claim, while the count still names the envelope that was tapped.
    UI_LoginRewardFirstWeek& envelope = *loginRewardElements[size_t(calendar.RewardsClaimed())];
    ClaimReward(envelope.GetObject().Need<Rect>());
    if (!HasRewardsLeftToAttain())
        return UI_ClosePopup_Confirm();
    // Refresh must come before ShowOpening: it calls Show on the same envelope, which would drop
    // the running fade and reset its alphas.
    Refresh();
    envelope.ShowOpening();
}

// It may lie open over midnight.
void PNL_LoginRewards_FirstWeek::OnUpdate()
{
    // Compares on each update but redraws only on a change, so an opening in progress is not cut
    // short by the countdown.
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

void UI_Notification_FirstWeekLoginRewards::ShowIfApplicable()
{
    GetObject().SetActive(Openings::IsOpen(Feature::DailyPresents) &&
                          LoginCalendar::FirstWeek().HasRewardsLeftToAttain());
    // Makes the next update set the timer at once instead of waiting out the rest of a second.
    nextLook = 0;
}

void UI_Notification_FirstWeekLoginRewards::OnUpdate()
{
    // The countdown is worked out once a second, on unscaled time, so a change of game speed does
    // not alter its pace.
    if (Time::Unscaled() < nextLook)
        return;
    nextLook = Time::Unscaled() + 1;
    const auto time = TimeTillClaim();
    timerTxtHierarchy->SetActive(time.has_value());
    if (time)
        timerTxt->Set(DurationText(time->TotalSeconds()));
}

void UI_Notification_FirstWeekLoginRewards::UI_OnClick()
{
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::LoginRewardsFirstWeek);
}
