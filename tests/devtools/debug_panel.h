/*
 * Lets a test use the developers' panel by the names of its tabs and rows. The usual order is
 * OpenTab() and then Press(), which finds the row, fills in the given fields and presses it. Both
 * let the game run on a little before they return, so that the panel can follow.
 */
#pragma once

#include "game/devtools/panel/debug_row.h"
#include "game/devtools/panel/pnl_debug_city_settings.h"
#include "tests/program/game_test.h"

// What developers do in their panel, over the city of a new game.
class DebugPanelTest : public GameTest
{
protected:
    DebugPanelTest()
    {
        RunUntil([this] { return IsInCity(); });
    }

    static PNL_DebugCitySettings& Panel()
    {
        return Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_DebugCitySettings>();
    }
    void OpenTab(const std::string& name)
    {
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_DebugSettings);
        const std::vector<std::string> names = Panel().TabNames();
        Panel().ShowTab(int(std::ranges::find(names, name) - names.begin()));
        Run(0.5);
    }
    static DebugRow& Row(const std::string& name)
    {
        for (DebugRow* row : Panel().GetObject().FindAll<DebugRow>())
            if (row->GetObject().name == name)
                return *row;
        throw std::out_of_range(name);
    }
    void Press(const std::string& name, const std::vector<std::string>& values = {})
    {
        DebugRow& row = Row(name);
        for (size_t i = 0; i < values.size(); ++i)
        {
            const bool isList = !row.Fields()[i].list.empty();
            // A list takes only what it offers. A failed ASSERT leaves Press() but not the test
            // that called it.
            ASSERT_TRUE(!isList || std::ranges::count(row.Choices(i), values[i])) << name << " has no " << values[i];
            row.SetValue(i, values[i]);
        }
        row.UI_PressRow();
        Run(0.1);
    }
};
