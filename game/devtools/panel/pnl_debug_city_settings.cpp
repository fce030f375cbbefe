/*
 * Shows one page of the developers' panel at a time. Choosing a tab button calls ShowTab, which
 * makes the page on first use, keeps it for later and refreshes it whenever it is shown. Opening
 * the panel again returns to the last tab.
 */
#include "game/devtools/panel/pnl_debug_city_settings.h"

#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/ui/widgets/button_tabs.h"

DESCRIBE(PNL_DebugCitySettings::Tab)
{
    FIELDS(name, page);
}

DESCRIBE(PNL_DebugCitySettings)
{
    c.Extends<UIPanel>();
    FIELDS(tabs, tabsRoot, pagesRoot);
}

void PNL_DebugCitySettings::OnTurnOn()
{
    // Without this test each opening would add the buttons and the listener again.
    if (tabsRoot->GetObject().Children().empty())
        MakeTabs();
    ShowTab(shown);
}

void PNL_DebugCitySettings::MakeTabs()
{
    for (const Tab& tab : tabs)
        tabsRoot->AddTab(Instantiate("debug/tab_button", {{"label", tab.name}}, &tabsRoot->GetObject()).Need<Toggle>());
    tabsRoot->selected.Add(this, &PNL_DebugCitySettings::ShowTab);
}

void PNL_DebugCitySettings::ShowTab(int index)
{
    shown = index;
    tabsRoot->ButtonEvent_SetButtonAsActive(index);
    for (int i = 0; i < int(tabs.size()); ++i)
        if (tabs[i].opened)
            tabs[i].opened->GetObject().SetActive(i == index);
    // An index outside the tabs throws here.
    Tab& tab = tabs.at(index);
    if (!tab.opened)
        tab.opened = &Instantiate(tab.page, pagesRoot.Get()).Need<DebugTab>();
    tab.opened->Refresh();
}

std::vector<std::string> PNL_DebugCitySettings::TabNames() const
{
    std::vector<std::string> names;
    std::ranges::transform(tabs, std::back_inserter(names), &Tab::name);
    return names;
}
