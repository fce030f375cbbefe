#include "game/store/panels/pnl_login_rewards.h"

#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

// Both calendars

DESCRIBE(PNL_LoginRewardsBase)
{
    c.Extends<DunmarrowUIPanel>();
}

int PNL_LoginRewardsBase::RewardsClaimed() const
{
    return int((SaveGameService::SaveData().*record.claimed).size());
}

// Also when the clock was ahead and has been set back.
bool PNL_LoginRewardsBase::IsRewardNowClaimable() const
{
    return HasRewardsLeftToAttain() &&
           !Service::Get<TimeService>().IsToday({SaveGameService::SaveData().*record.timeLastClaimed});
}

void PNL_LoginRewardsBase::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    Refresh();
}

// The day counts before anything is granted, and one save holds both. So whatever fails, it is never given twice.
void PNL_LoginRewardsBase::ClaimReward(const LoginReward& reward, int number, const Rect& tile)
{
    UserCoreData& save = SaveGameService::SaveData();
    (save.*record.claimed).push_back(number);
    save.*record.timeLastClaimed = Service::Get<TimeService>().TimeUTC().ticks;
    SaveGameService::SaveGame();
    if (reward.rewardType != RewardType::None)
        RunGuarded("a login reward",
                   [&]
                   {
                       const RewardSource source{.name = record.name,
                                                 .from = tile.LocalToScreen(tile.LocalArea().Middle())};
                       Service::Get<RewardService>().Pay(reward.Contents(), source);
                   });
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
    availableContent->SetActive(day == today);
    claimedContent->SetActive(day < today);
    rewardContent->alpha = day < today ? 0.45f : 1;
    rewardIcon->SetPicture(reward.IconAddress());
    dayText->SetText(ToText(day + 1));
    rewardQuantityText->SetText(reward.AmountText());
    dayText->color = rewardQuantityText->color = day == today ? todaysTextColour : textColour;
}

DESCRIBE(UI_LoginRewardsWeek)
{
    c.Extends<Component>();
    FIELDS(weekText, rewardItems);
}

void UI_LoginRewardsWeek::Refresh(int week, int today, const std::vector<const LoginReward*>& month)
{
    weekText->SetSubstituteStrings({ToText(week + 1)});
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
    FIELDS(rewardSettings, weekRewards, weekView, progressBar, progressText);
    c.Operation("UI_ClaimReward", &PNL_LoginRewards::UI_ClaimReward);
}

PNL_LoginRewards::PNL_LoginRewards()
    : PNL_LoginRewardsBase(
          {"DailyLogin", &UserCoreData::loginRewards_Claimed, &UserCoreData::loginRewards_LastTimeClaimed})
{
}

// What stands in the save stays, unless the pools have changed and no longer have it.
void PNL_LoginRewards::DrawRewards()
{
    std::optional<std::vector<int>>& saved = SaveGameService::SaveData().loginRewards;
    std::vector<int> drawn = saved.value_or(std::vector<int>());
    drawn.resize(size_t(TotalRewardsCount()), -1);
    for (int day = 0; day < TotalRewardsCount(); ++day)
    {
        const int count = int(rewardSettings->GetRewardPoolAtDayIndex(day).size());
        int& number = drawn[size_t(day)];
        if (number < 0 || number >= count)
            number = count > 0 ? SharedRandom().Int(0, count) : 0;
    }
    if (saved == drawn)
        return;
    saved = std::move(drawn);
    SaveGameService::SaveGame();
}

const LoginReward& PNL_LoginRewards::RewardOf(int day) const
{
    static const LoginReward none;
    const auto pool = rewardSettings->GetRewardPoolAtDayIndex(day);
    return pool.empty() ? none : pool[size_t(SaveGameService::SaveData().loginRewards->at(size_t(day)))];
}

void PNL_LoginRewards::Refresh()
{
    DrawRewards();
    std::vector<const LoginReward*> month;
    for (int day = 0; day < TotalRewardsCount(); ++day)
        month.push_back(&RewardOf(day));
    const int today = RewardsClaimed();
    for (size_t week = 0; week < weekRewards.size(); ++week)
        weekRewards[week]->Refresh(int(week), today, month);

    const int below = int(weekRewards.size()) - 2; // weeks that have no room at first
    const int scrolled = std::min(today / MonthlyLoginRewardsSettings::daysPerWeek, below);
    weekView->SetNormalizedPosition({0, 1 - float(scrolled) / float(below)});
    progressBar->SetFill(float(today + 1) / float(TotalRewardsCount())); // with the day that is due
    progressText->SetText(Format("{0} / {1}", today + 1, TotalRewardsCount()));
}

void PNL_LoginRewards::UI_ClaimReward()
{
    if (IsOpen() && IsRewardNowClaimable())
    {
        DrawRewards(); // he may have been signed in anew
        const int day = RewardsClaimed(), daysPerWeek = MonthlyLoginRewardsSettings::daysPerWeek;
        UserCoreData& save = SaveGameService::SaveData();
        ClaimReward(RewardOf(day), save.loginRewards->at(size_t(day)),
                    weekRewards[size_t(day / daysPerWeek)]->TileOf(day % daysPerWeek));
        if (!HasRewardsLeftToAttain())
        {
            save.loginRewards.reset();
            save.loginRewards_Claimed.clear();
        }
    }
    UI_ClosePopup_Confirm();
}
