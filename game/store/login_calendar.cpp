/*
 * Runs two login calendars, a first week and a repeating month, on progress that lives in the
 * save. The number of claimed entries is also the index of the next day, so one list decides both
 * what comes next and when a calendar is over. ClaimReward takes the reward and its number from
 * the subclass, records and saves the claim, and then lets RewardService pay. The month keeps its
 * draws in the save too, so a day gives the same answer each time it is asked for. ClaimReward
 * doesn't look at the date: IsRewardNowClaimable has to be asked before it.
 */
#include "game/store/login_calendar.h"

#include "engine/core/random.h"
#include "engine/loop/guard.h"
#include "engine/scene/settings_assets.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

#include <algorithm>

// Both calendars

int LoginCalendar::RewardsClaimed() const
{
    // With three entries, days 0 to 2 are over and day 3 is next.
    return int((SaveGameService::SaveData().*record.claimed).size());
}

// Also when the clock was ahead and has been set back.
bool LoginCalendar::IsRewardNowClaimable() const
{
    // The first week stays full after its last day, so this is false from then on. The month
    // empties its list, and there the date alone decides.
    return HasRewardsLeftToAttain() &&
           !Service::Get<TimeService>().IsToday({SaveGameService::SaveData().*record.timeLastClaimed});
}

// The day counts before anything is granted, and one save holds both. So whatever fails, it is never given twice.
void LoginCalendar::ClaimReward(std::optional<glm::vec2> from)
{
    const int day = RewardsClaimed();
    // Read before the claim is recorded, because OnLastDay throws the month's draws away.
    const LoginReward reward = RewardOf(day);
    UserCoreData& save = SaveGameService::SaveData();
    (save.*record.claimed).push_back(NumberOf(day));
    // OnLastDay leaves this time alone, so a new month can't start on the day the old one ended.
    save.*record.timeLastClaimed = Service::Get<TimeService>().TimeUTC().ticks;
    if (!HasRewardsLeftToAttain())
        OnLastDay();
    SaveGameService::SaveGame();
    if (reward.rewardType != RewardType::None)
        RunGuarded("a login reward",
                   [&] { Service::Get<RewardService>().Pay(reward.Contents(), {.name = record.name, .from = from}); });
}

static const LoginReward& RewardOfPool(std::span<const LoginReward> pool, int number)
{
    // Static, since a reference to it is returned.
    static const LoginReward none;
    // A negative number becomes a huge size_t, so it ends at the empty reward as well.
    return size_t(number) < pool.size() ? pool[size_t(number)] : none;
}

// The first week

class FirstWeekCalendar : public LoginCalendar
{
public:
    FirstWeekCalendar()
        : LoginCalendar({"FirstWeekLoginRewards", &UserCoreData::loginRewards_FirstWeekClaimed,
                         &UserCoreData::loginRewards_FirstWeekLastTimeClaimed})
    {
    }

    int TotalRewardsCount() const override { return Settings().DayCount(); }
    const LoginReward& RewardOf(int day) override { return RewardOfPool(Settings().GetRewardPoolAtDayIndex(day), 0); }

protected:
    int NumberOf(int day) override { return day; }

private:
    static const StaticLoginRewardsSettings& Settings() { return *SettingsAssets::Get<StaticLoginRewardsSettings>(); }
};

LoginCalendar& LoginCalendar::FirstWeek()
{
    static FirstWeekCalendar calendar;
    return calendar;
}

// The month

class MonthCalendar : public LoginCalendar
{
public:
    MonthCalendar()
        : LoginCalendar(
              {"DailyLogin", &UserCoreData::loginRewards_Claimed, &UserCoreData::loginRewards_LastTimeClaimed})
    {
    }

    int TotalRewardsCount() const override
    {
        return MonthlyLoginRewardsSettings::daysPerWeek * MonthlyLoginRewardsSettings::weeks;
    }
    const LoginReward& RewardOf(int day) override
    {
        return RewardOfPool(Settings().GetRewardPoolAtDayIndex(day), NumberOf(day));
    }

protected:
    int NumberOf(int day) override;
    void OnLastDay() override
    {
        UserCoreData& save = SaveGameService::SaveData();
        // Without a list, the next NumberOf begins a new one. Saving is left to ClaimReward, which
        // does it right after this.
        save.loginRewards.reset();
        save.loginRewards_Claimed.clear();
    }

private:
    static const MonthlyLoginRewardsSettings& Settings() { return *SettingsAssets::Get<MonthlyLoginRewardsSettings>(); }
};

// Drawn when it is asked for first. It stays, unless the pools have changed and no longer have it.
int MonthCalendar::NumberOf(int day)
{
    std::optional<std::vector<int>>& drawn = SaveGameService::SaveData().loginRewards;
    if (!drawn)
        drawn.emplace();
    // -1 marks a day that isn't drawn yet. Days drawn before keep their number.
    drawn->resize(size_t(TotalRewardsCount()), -1);
    int& number = drawn->at(size_t(day));
    const int count = int(Settings().GetRewardPoolAtDayIndex(day).size());
    // An empty pool counts as one entry, so its 0 is accepted next time and doesn't cause another
    // draw and save.
    if (number >= 0 && number < std::max(count, 1))
        return number;
    number = count > 0 ? SharedRandom().Int(0, count) : 0;
    SaveGameService::SaveGame();
    return number;
}

LoginCalendar& LoginCalendar::Month()
{
    static MonthCalendar calendar;
    return calendar;
}

void SetLoginReward(int daysClaimed)
{
    UserCoreData& save = SaveGameService::SaveData();
    // The draws made so far become the claimed entries, and days past the end of the list count as
    // 0. Only their count matters to RewardsClaimed.
    std::vector<int> drawn = save.loginRewards.value_or(std::vector<int>());
    drawn.resize(size_t(daysClaimed));
    save.loginRewards_Claimed = std::move(drawn);
    SaveGameService::SaveGame();
}
