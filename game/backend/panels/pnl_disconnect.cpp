/*
 * Shows a panel and keeps one callback for the tap that dismisses it.
 */
#include "game/backend/panels/pnl_disconnect.h"

#include "engine/core/value_types.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(PNL_Disconnect)
{
    c.Extends<UIPanel>();
    c.Operation("OnContinueClick", &PNL_Disconnect::OnContinueClick);
}

void PNL_Disconnect::Display(Callback<void()> newOnDismiss)
{
    onDismiss = std::move(newOnDismiss);
    GetPanelService().Show(PanelId());
}

// Hidden first: whoever is called may ask whether it is.
void PNL_Disconnect::OnContinueClick()
{
    GetPanelService().Hide(PanelId());
    // The member is emptied before the call, so a callback that calls Display again doesn't lose
    // the new one.
    if (auto dismissed = std::exchange(onDismiss, {}))
        dismissed();
}
