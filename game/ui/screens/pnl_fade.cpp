/*
 * Fades by moving the alpha of a canvas group from frame to frame. The static calls fetch the
 * panel from the panel service, let it run the animation and wait for the end. The counter fades
 * tells an older animation that a newer one has begun.
 */
#include "game/ui/screens/pnl_fade.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/ui/canvas_group.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/ui_panel_ids.h"

#include <cmath>

DESCRIBE(PNL_Fade)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(fadeContent, fadeDuration);
}

Task<> PNL_Fade::FadeIn(std::optional<float> duration)
{
    return Fade(0, 1, duration);
}

Task<> PNL_Fade::FadeDown(std::optional<float> duration)
{
    return Fade(1, 0, duration);
}

Task<> PNL_Fade::Fade(float startAlpha, float endAlpha, std::optional<float> duration)
{
    auto& panel = dynamic_cast<PNL_Fade&>(GetPanelService().Show(UIPanelIds::Fade));
    Task<> fade = panel.Animate(startAlpha, endAlpha, duration);
    panel.Run(fade);
    co_await fade;
}

Task<> PNL_Fade::Animate(float startAlpha, float endAlpha, std::optional<float> duration)
{
    const int own = ++fades;
    const float seconds = duration.value_or(fadeDuration);
    for (float passed = 0; passed <= seconds; passed += Time::Delta())
    {
        // At 0 the start value is taken without dividing, which also covers a duration of 0. A
        // quarter of the way from 1 to 0 gives 0.75.
        fadeContent->alpha = passed > 0 ? std::lerp(startAlpha, endAlpha, passed / seconds) : startAlpha;
        co_await NextFrame();
        // An overtaken fade leaves before it sets the alpha again or hides the panel that the
        // newer one is using.
        if (own != fades)
            co_return;
    }
    fadeContent->alpha = endAlpha;
    GetPanelService().Hide(UIPanelIds::Fade);
    if (endAlpha == 0)
        GetPanelService().HideHUD();
}
