#include "game/ui/panels/ui_panel_settings.h"

#include "game/ui/panels/panel_value_types.h"
#include "game/ui/panels/ui_canvas_settings.h"
#include "game/ui/panels/ui_panel.h"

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
