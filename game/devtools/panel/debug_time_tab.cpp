#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/framework/services/service.h"
#include "game/state/time_service.h"
#include "game/store/login_calendar.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

// The game's clock, how fast it goes, and the calendar of presents.
class DebugTimeTab : public DebugTab
{
public:
    static void Describe(Class<DebugTimeTab>& c);

    void UI_DecreaseTime() { ChangeSpeed(0.5f); }
    void UI_IncreaseTime() { ChangeSpeed(2); }
    void UI_SkipTime(const DebugValues& values);
    void UI_OpenLoginRewards() { ShowInstead(UIPanelIds::LoginRewards); }
    void UI_SetLoginReward(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
    void OnRefresh() override;

private:
    static void ChangeSpeed(float factor);
};

DESCRIBE(DebugTimeTab)
{
    c.Extends<DebugTab>();
    c.Operation("UI_DecreaseTime", &DebugTimeTab::UI_DecreaseTime);
    c.Operation("UI_IncreaseTime", &DebugTimeTab::UI_IncreaseTime);
    c.Operation("UI_SkipTime", &DebugTimeTab::UI_SkipTime);
    c.Operation("UI_OpenLoginRewards", &DebugTimeTab::UI_OpenLoginRewards);
    c.Operation("UI_SetLoginReward", &DebugTimeTab::UI_SetLoginReward);
}

// The days of a month, by how many came before
std::vector<DebugOption> DebugTimeTab::Options(const std::string&) const
{
    std::vector<DebugOption> days;
    for (int week = 0; week < MonthlyLoginRewardsSettings::weeks; ++week)
        for (int day = 0; day < MonthlyLoginRewardsSettings::daysPerWeek; ++day)
            days.push_back({ToText(int(days.size())), Format("Week {0} - Day {1}", week + 1, day + 1)});
    return days;
}

void DebugTimeTab::OnRefresh()
{
    Row("Slower").SetName("Speed of the game: x" + ToText(Service::Get<TimeService>().DebugSpeed()));
}

void DebugTimeTab::ChangeSpeed(float factor)
{
    auto& time = Service::Get<TimeService>();
    time.SetDebugTimeMultiplier(time.DebugSpeed() * factor, true);
}

// A field that is no number counts as none. The clock stays within this century or before it, where the automated
// player's begins: beyond it dates have no room.
void DebugTimeTab::UI_SkipTime(const DebugValues& values)
{
    auto& time = Service::Get<TimeService>();
    const double seconds =
        values.Whole(0).value_or(0) * 3600.0 + values.Whole(1).value_or(0) * 60.0 + values.Whole(2).value_or(0);
    const double days = seconds / 86400;
    const DateTime now = time.TimeUTC();
    const double first = (DateTime() - now).TotalDays(), last = (DateTime::From(2100, 1, 1) - now).TotalDays();
    if (days > first && days < last)
        time.SkipTime(TimeSpan::FromSeconds(seconds), false);
}

// He sees it at once, also when the calendar was open.
void DebugTimeTab::UI_SetLoginReward(const DebugValues& values)
{
    SetLoginReward(values.Whole(0).value_or(0));
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::LoginRewards);
    ShowInstead(UIPanelIds::LoginRewards);
}
