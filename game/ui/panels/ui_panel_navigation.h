#pragma once

#include "engine/scene/component.h"
#include "game/ui/panels/panel_id.h"

// For buttons that lead from panel to panel.
//     "UIPanelNavigation": { "panelToSwitchTo": "Missions/Missions" }, "Button": { "click": "SwitchPanels" }
class UIPanelNavigation : public Component
{
public:
    static void Describe(Class<UIPanelNavigation>& c);

    void SwitchPanels();
    void TransitionMultiple();
    void NavigateBack();
    void NavigateBackTo(PanelID panel);

private:
    bool pushNavigationState = true;
    PanelID panelToSwitchTo;
    PanelSet panelsToShow;
    PanelSet panelsToHide;
};
