#pragma once

#include "game/store/login_rewards.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class CanvasGroup;
class Image;
class Label;
class Rect;
class ScrollView;
class UILocLabelBase;
struct UserCoreData;

// A calendar. It gives one reward a day, in order: a day that the player misses costs him nothing.
class PNL_LoginRewardsBase : public DunmarrowUIPanel, public ILoginRewards
{
public:
    static void Describe(Class<PNL_LoginRewardsBase>& c);

    bool HasRewardsLeftToAttain() const override { return RewardsClaimed() < TotalRewardsCount(); }
    bool IsRewardNowClaimable() const override;

protected:
    // What differs between the calendars
    struct Record
    {
        const char* name; // in reports
        std::vector<int> UserCoreData::*claimed;
        std::int64_t UserCoreData::*timeLastClaimed;
    };
    explicit PNL_LoginRewardsBase(const Record& record) : record(record) {}
    virtual int TotalRewardsCount() const = 0;
    virtual void Refresh() = 0;

    int RewardsClaimed() const;
    // The next day's. What the save calls it is a number.
    void ClaimReward(const LoginReward& reward, int number, const Rect& tile);

    void OnShowCalled() override;

private:
    const Record record;
};

// A day of the month.
class UI_LoginRewardsDay : public Component
{
public:
    static void Describe(Class<UI_LoginRewardsDay>& c);

    void Refresh(int day, int today, const LoginReward& reward);

private:
    Ref<SceneObject> availableContent; // behind today's
    Ref<SceneObject> claimedContent;   // over one that he has had
    Ref<CanvasGroup> rewardContent;
    Ref<Image> rewardIcon;
    Ref<Label> dayText;
    Ref<Label> rewardQuantityText;
    glm::vec4 textColour{1};
    glm::vec4 todaysTextColour{1};
};

class UI_LoginRewardsWeek : public Component
{
public:
    static void Describe(Class<UI_LoginRewardsWeek>& c);

    void Refresh(int week, int today, const std::vector<const LoginReward*>& month);
    const Rect& TileOf(int dayOfWeek) const;

private:
    Ref<UILocLabelBase> weekText;
    std::vector<Ref<UI_LoginRewardsDay>> rewardItems;
};

// The month: a page on the wall, with rewards that are drawn when it begins. After the last day the next one begins.
class PNL_LoginRewards : public PNL_LoginRewardsBase
{
public:
    static void Describe(Class<PNL_LoginRewards>& c);
    PNL_LoginRewards();

    void UI_ClaimReward();

protected:
    int TotalRewardsCount() const override
    {
        return MonthlyLoginRewardsSettings::daysPerWeek * MonthlyLoginRewardsSettings::weeks;
    }
    void Refresh() override;

private:
    void DrawRewards();
    const LoginReward& RewardOf(int day) const;

    Ref<MonthlyLoginRewardsSettings> rewardSettings;
    std::vector<Ref<UI_LoginRewardsWeek>> weekRewards;
    Ref<ScrollView> weekView; // has room for two of them
    Ref<Image> progressBar;
    Ref<Label> progressText;
};
