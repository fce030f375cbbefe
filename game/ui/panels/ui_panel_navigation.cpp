#include "game/ui/panels/ui_panel_navigation.h"

#include "game/framework/services/service.h"
#include "game/ui/panels/panel_value_types.h"
#include "game/ui/panels/ui_panel_service.h"

DESCRIBE(UIPanelNavigation)
{
    c.Extends<Component>();
    FIELDS(pushNavigationState, panelToSwitchTo, panelsToShow, panelsToHide);
    c.Operation("SwitchPanels", &UIPanelNavigation::SwitchPanels);
    c.Operation("TransitionMultiple", &UIPanelNavigation::TransitionMultiple);
    c.Operation("NavigateBack", &UIPanelNavigation::NavigateBack);
    c.Operation("NavigateBackTo", &UIPanelNavigation::NavigateBackTo);
}

void UIPanelNavigation::SwitchPanels()
{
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
    Service::Get<UIPanelService>().NavigateBackTo(panel);
}
