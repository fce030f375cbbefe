/*
 * Draws the monthly login rewards from a LoginCalendar and hands a claim back to it. The base
 * panel redraws through the virtual Refresh whenever it is shown; the month's version collects the
 * rewards and passes them down to its weeks, which pass them to their days. Days count from 0 and
 * the number of claimed rewards serves as today, so lower days are claimed and the equal one comes
 * next.
 */
#include "game/store/panels/pnl_login_rewards.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/texts/ui_loc_label_base.h"

// Both calendars

DESCRIBE(PNL_LoginRewardsBase)
{
    c.Extends<DunmarrowUIPanel>();
}

void PNL_LoginRewardsBase::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    Refresh();
}

// The calendar gets the tile's middle in screen coordinates, so the caller has to pass the tile of
// the reward that is due.
void PNL_LoginRewardsBase::ClaimReward(const Rect& tile)
{
    calendar.ClaimReward(tile.LocalToScreen(tile.LocalArea().Middle()));
}

// The month's days

DESCRIBE(UI_LoginRewardsDay)
{
    c.Extends<Component>();
    FIELDS(availableContent, claimedContent, rewardContent, rewardIcon, dayText, rewardQuantityText, textColour,
           todaysTextColour);
}

void UI_LoginRewardsDay::Refresh(int day, int today, const LoginReward& reward)
{
    // With 3 rewards claimed, days 0 to 2 look claimed and day 3 is marked, under the label 4. The
    // mark does not depend on whether that reward can be claimed yet.
    availableContent->SetActive(day == today);
    claimedContent->SetActive(day < today);
    rewardContent->alpha = day < today ? 0.45f : 1;
    rewardIcon->SetPicture(reward.IconAddress());
    dayText->SetText(ToText(day + 1));
    rewardQuantityText->Set(reward.AmountText());
    for (Label* text : {dayText.Get(), &rewardQuantityText->GetObject().Need<Label>()})
        text->color = day == today ? todaysTextColour : textColour;
}

DESCRIBE(UI_LoginRewardsWeek)
{
    c.Extends<Component>();
    FIELDS(weekText, rewardItems);
}

void UI_LoginRewardsWeek::Refresh(int week, int today, const std::vector<const LoginReward*>& month)
{
    weekText->SetSubstituteStrings({ToText(week + 1)});
    // If a week has 7 days, week 2 starts at day 14. The month has to hold an entry for each tile
    // drawn here.
    int day = week * MonthlyLoginRewardsSettings::daysPerWeek;
    for (const Ref<UI_LoginRewardsDay>& item : rewardItems)
    {
        item->Refresh(day, today, *month[size_t(day)]);
        ++day;
    }
}

const Rect& UI_LoginRewardsWeek::TileOf(int dayOfWeek) const
{
    return rewardItems[size_t(dayOfWeek)]->GetObject().Need<Rect>();
}

// The month

DESCRIBE(PNL_LoginRewards)
{
    c.Extends<PNL_LoginRewardsBase>();
    FIELDS(weekRewards, weekView, progressBar, progressText);
    c.Operation("UI_ClaimReward", &PNL_LoginRewards::UI_ClaimReward);
}

void PNL_LoginRewards::Refresh()
{
    const int days = calendar.TotalRewardsCount(), today = calendar.RewardsClaimed();
    std::vector<const LoginReward*> month;
    for (int day = 0; day < days; ++day)
        month.push_back(&calendar.RewardOf(day));
    for (size_t week = 0; week < weekRewards.size(); ++week)
        weekRewards[week]->Refresh(int(week), today, month);

    const int below = int(weekRewards.size()) - 2; // weeks that have no room at first
    // With four weeks, below is 2: week 0 gives position 1, the top, week 1 gives 0.5, and weeks 2
    // and 3 both give 0, the bottom.
    const int scrolled = std::min(today / MonthlyLoginRewardsSettings::daysPerWeek, below);
    weekView->SetNormalizedPosition({0, 1 - float(scrolled) / float(below)});
    progressBar->SetFill(float(today + 1) / float(days)); // with the day that is due
    progressText->SetText(Format("{0} / {1}", today + 1, days));
}

void PNL_LoginRewards::UI_ClaimReward()
{
    if (IsOpen() && IsRewardNowClaimable())
    {
        // Taken before the claim, while the count still points at the tile that is due.
        const int day = calendar.RewardsClaimed(), daysPerWeek = MonthlyLoginRewardsSettings::daysPerWeek;
        ClaimReward(weekRewards[size_t(day / daysPerWeek)]->TileOf(day % daysPerWeek));
    }
    UI_ClosePopup_Confirm();
}
