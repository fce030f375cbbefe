/*
 * Keeps the HUD and the city or mansion camera in step with a screen. Showing and hiding both ask
 * the panel service to work out the HUD anew and then set the camera input of all scenes. A screen
 * with IGNORE leaves the HUD alone but still stops the camera.
 */
#include "game/ui/panels/dunmarrow_ui_panel.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/screen.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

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
    RefreshCameraInputs();
}

void DunmarrowUIPanel::OnHideCalled()
{
    RefreshCameraInputs();
    if (hudElementsToShow != HUDElements::IGNORE)
        GetPanelService().RefreshHUD();
}

void DunmarrowUIPanel::ShowCounters(std::vector<HUDCurrencyState> counters)
{
    HUDCurrencyToShow = std::move(counters);
    // A closed screen only stores them: OnShowCalled brings them to the HUD later, unless the
    // screen has IGNORE.
    if (IsOpen())
        GetPanelService().RefreshHUD();
}

void DunmarrowUIPanel::RefreshCameraInputs()
{
    // While HideAllExcept runs, each hidden panel would come through here. The service calls this
    // once more when all are gone.
    if (GetPanelService().HidesMorePanels())
        return;
    const bool active = !TutorialState::IsScreenDark && !GetPanelService().AnyPanelIsActive<DunmarrowUIPanel>();
    for (ICameraInput* scene : Service::GetAll<ICameraInput>())
        scene->SetCameraInputsActive(active);
}
