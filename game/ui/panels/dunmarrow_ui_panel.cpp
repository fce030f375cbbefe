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

DESCRIBE(HUD_Element)
{
    c.Extends<Component>();
}

void HUD_Element::SetVisible(bool on)
{
    auto* group = GetObject().Find<CanvasGroup>();
    if (!group)
        group = &GetObject().Add<CanvasGroup>();
    group->interactable = group->blocksTaps = on;
    if (on)
        GetObject().SetActive(true);
    if (GetObject().IsActiveInTree() && Screen::IsSeen())
        fading = Fade(*group, on);
    else
    {
        fading = {};
        group->alpha = on;
        GetObject().SetActive(on);
    }
}

Task<> HUD_Element::Fade(CanvasGroup& group, float goal)
{
    static constexpr float seconds = 0.12f;
    while (group.alpha != goal)
    {
        co_await NextFrame();
        const float step = Time::UnscaledDelta() / seconds;
        group.alpha = std::clamp(goal, group.alpha - step, group.alpha + step);
    }
    if (goal == 0)
        GetObject().SetActive(false);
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
    RefreshCameraInputs();
}

void DunmarrowUIPanel::OnHideCalled()
{
    RefreshCameraInputs();
    if (hudElementsToShow != HUDElements::IGNORE)
        GetPanelService().RefreshHUD();
}

void DunmarrowUIPanel::RefreshCameraInputs()
{
    const bool active = !TutorialState::IsScreenDark && !GetPanelService().AnyPanelIsActive<DunmarrowUIPanel>();
    for (ICameraInput* scene : Service::GetAll<ICameraInput>())
        scene->SetCameraInputsActive(active);
}
