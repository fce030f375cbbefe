#include "game/ui/panels/dunmarrow_ui_panel.h"

#include "engine/core/value_types.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/ui_panel_ids.h"

DESCRIBE(HUD_Element)
{
    c.Extends<Component>();
}

DESCRIBE(DunmarrowUIPanel)
{
    c.Extends<UIPanel>();
    FIELDS(hudElementsToShow, HUDCurrencyToShow, FTUE_HUD_Override);
}

DunmarrowUIPanelService& DunmarrowUIPanel::GetPanelService()
{
    return Service::Get<DunmarrowUIPanelService>();
}

std::vector<HUDCurrencyState> DunmarrowUIPanel::AllCounters()
{
    return {{CurrencyTypes::Soft, true}, {CurrencyTypes::Capo, true}, {CurrencyTypes::Hard, true}};
}

void DunmarrowUIPanel::OnShowCalled()
{
    if (hudElementsToShow != HUDElements::IGNORE)
        GetPanelService().RefreshHUD();
    SetCameraInputsActive(false);
}

void DunmarrowUIPanel::OnHideCalled()
{
    bool othersAreOpen = std::ranges::any_of(GetPanelService().GetPanels<DunmarrowUIPanel>(),
                                             [this](const UIPanel* panel) { return panel != this && panel->IsOpen(); });
    if (!othersAreOpen && !GetPanelService().PanelIsActive(UIPanelIds::Darkenator))
        SetCameraInputsActive(true);
    if (hudElementsToShow != HUDElements::IGNORE)
        GetPanelService().RefreshHUD();
}

void DunmarrowUIPanel::SetCameraInputsActive(bool active)
{
    for (ICameraInput* scene : Service::GetAll<ICameraInput>())
        scene->SetCameraInputsActive(active);
}
