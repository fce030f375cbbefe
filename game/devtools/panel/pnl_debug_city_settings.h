#pragma once

#include "game/ui/panels/ui_panel.h"

class ButtonTabs;
class DebugTab;

// The developers' panel, at the left of whatever they do: it is no screen of the game, which goes on and takes taps.
// Its tabs are content, and made when somebody opens it for the first time: players never have them.
class PNL_DebugCitySettings : public UIPanel
{
public:
    static void Describe(Class<PNL_DebugCitySettings>& c);

    struct Tab
    {
        static void Describe(Class<Tab>& c);

        std::string name;
        std::string page;     // a template with a DebugTab
        Ref<DebugTab> opened; // once it has been
    };

    void ShowTab(int index);
    std::vector<std::string> TabNames() const;

protected:
    void OnTurnOn() override;

private:
    void MakeTabs();

    std::vector<Tab> tabs;
    Ref<ButtonTabs> tabsRoot;
    Ref<SceneObject> pagesRoot;
    int shown = 0;
};
