/*
 * Binds the settings of the panels to the names that content uses for them. The names are strings
 * of their own, so a renamed member leaves content valid, while a changed string does not.
 */
#include "game/ui/ui_panel_settings.h"

#include "game/ui/panel_value_types.h"
#include "game/ui/ui_canvas_settings.h"
#include "game/ui/ui_panel.h"

DESCRIBE(UIPanelSettings)
{
    c.Field("Landscape", &UIPanelSettings::Landscape);
    c.Field("LogInstantiationTimes", &UIPanelSettings::LogInstantiationTimes);
    c.Field("PushInitialState", &UIPanelSettings::PushInitialState);
    c.Field("UICameraTemplate", &UIPanelSettings::UICameraTemplate);
    c.Field("DefaultCanvas", &UIPanelSettings::DefaultCanvas);
    c.Field("StartupPanel", &UIPanelSettings::StartupPanel);
    c.Field("PanelTemplates", &UIPanelSettings::PanelTemplates);
}
