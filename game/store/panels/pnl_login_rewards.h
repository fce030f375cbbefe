/*
 * Declares the panels and tiles that show login rewards. The base panel holds a reference to one
 * calendar, answers questions from it and leaves the drawing to its subclass; the month's panel
 * binds the monthly calendar and splits it into weeks and days. The tiles keep no progress of
 * their own, so a new Refresh is what brings them up to date.
 */
#pragma once

#include "game/store/login_calendar.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class CanvasGroup;
class Image;
class Label;
class Rect;
class ScrollView;
class UILocLabelBase;

// Shows a calendar, whose rules decide.
class PNL_LoginRewardsBase : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_LoginRewardsBase>& c);

    bool HasRewardsLeftToAttain() const { return calendar.HasRewardsLeftToAttain(); }
    bool IsRewardNowClaimable() const { return calendar.IsRewardNowClaimable(); }

protected:
    explicit PNL_LoginRewardsBase(LoginCalendar& calendar) : calendar(calendar) {}
    // Runs at each showing, so it has to draw the whole state anew and not rely on what an earlier
    // call left.
    virtual void Refresh() = 0;
    void ClaimReward(const Rect& tile); // the next day's

    void OnShowCalled() override;

    // Not owned: the calendar has to outlive the panel.
    LoginCalendar& calendar;
};

// A day of the month.
class UI_LoginRewardsDay : public Component
{
public:
    static void Describe(Class<UI_LoginRewardsDay>& c);

    // Both day and today count from 0; the label shows day + 1.
    void Refresh(int day, int today, const LoginReward& reward);

private:
    Ref<SceneObject> availableContent; // behind today's
    Ref<SceneObject> claimedContent;   // over one that he has had
    Ref<CanvasGroup> rewardContent;
    Ref<Image> rewardIcon;
    Ref<Label> dayText;
    Ref<UILocLabelBase> rewardQuantityText;
    glm::vec4 textColour{1};
    glm::vec4 todaysTextColour{1};
};

class UI_LoginRewardsWeek : public Component
{
public:
    static void Describe(Class<UI_LoginRewardsWeek>& c);

    void Refresh(int week, int today, const std::vector<const LoginReward*>& month);
    // Takes a day within the week, from 0, not a day of the month.
    const Rect& TileOf(int dayOfWeek) const;

private:
    Ref<UILocLabelBase> weekText;
    std::vector<Ref<UI_LoginRewardsDay>> rewardItems;
};

// The month: a page on the wall.
class PNL_LoginRewards : public PNL_LoginRewardsBase
{
public:
    static void Describe(Class<PNL_LoginRewards>& c);
    PNL_LoginRewards() : PNL_LoginRewardsBase(LoginCalendar::Month()) {}

    void UI_ClaimReward();

protected:
    void Refresh() override;

private:
    std::vector<Ref<UI_LoginRewardsWeek>> weekRewards;
    Ref<ScrollView> weekView; // has room for two of them
    Ref<Image> progressBar;
    Ref<Label> progressText;
};
