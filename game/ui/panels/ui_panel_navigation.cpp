/*
 * Lets a button's click, named in data, drive UIPanelService: each operation hands the fields or
 * its argument to the service, which does the work and keeps the history.
 */
#include "engine/scene/component.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/panel_id.h"
#include "game/ui/panels/panel_value_types.h"
#include "game/ui/panels/ui_panel_service.h"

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
    // Applies to the two operations that lead forward; those that go back don't read it.
    bool pushNavigationState = true;
    PanelID panelToSwitchTo;
    PanelSet panelsToShow;
    PanelSet panelsToHide;
};

DESCRIBE(UIPanelNavigation)
{
    c.Extends<Component>();
    FIELDS(pushNavigationState, panelToSwitchTo, panelsToShow, panelsToHide);
    // Data refers to the operations by these strings, so changing one breaks the templates that
    // use it.
    c.Operation("SwitchPanels", &UIPanelNavigation::SwitchPanels);
    c.Operation("TransitionMultiple", &UIPanelNavigation::TransitionMultiple);
    c.Operation("NavigateBack", &UIPanelNavigation::NavigateBack);
    c.Operation("NavigateBackTo", &UIPanelNavigation::NavigateBackTo);
}

void UIPanelNavigation::SwitchPanels()
{
    // Panels with ignoreAutoHide stay open beside the new one.
    Service::Get<UIPanelService>().ShowOnly(panelToSwitchTo, pushNavigationState);
}

void UIPanelNavigation::TransitionMultiple()
{
    Service::Get<UIPanelService>().TransitionMultiple(panelsToShow, panelsToHide, pushNavigationState);
}

void UIPanelNavigation::NavigateBack()
{
    Service::Get<UIPanelService>().NavigateBack();
}

void UIPanelNavigation::NavigateBackTo(PanelID panel)
{
    // The id comes from the caller, not from a field.
    Service::Get<UIPanelService>().NavigateBackTo(panel);
}
