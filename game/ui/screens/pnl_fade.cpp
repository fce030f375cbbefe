#include "game/ui/screens/pnl_fade.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/ui/canvas_group.h"
#include "game/audio_hud/pnl_hud.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/ui_panel_ids.h"

#include <cmath>

DESCRIBE(PNL_Fade)
{
    c.Extends<DunmarrowUIPanel>();
    c.Field("fadeContent", &PNL_Fade::fadeContent);
    c.Field("fadeDuration", &PNL_Fade::fadeDuration);
}

PNL_Fade& PNL_Fade::Open()
{
    return dynamic_cast<PNL_Fade&>(GetPanelService().Show(UIPanelIds::Fade));
}

Task<> PNL_Fade::FadeIn(std::optional<float> duration)
{
    co_await Open().Lead(0, 1, duration);
}

Task<> PNL_Fade::FadeDown(std::optional<float> duration)
{
    bool hasEnded = co_await Open().Lead(1, 0, duration);
    if (hasEnded)
        GetPanelService().GetPanel<PNL_HUD>().SetHeaderObjectEnabled(HUDElements::NONE);
}

Task<bool> PNL_Fade::Lead(float start, float end, std::optional<float> duration)
{
    const int own = ++fades;
    const float seconds = duration.value_or(fadeDuration);
    for (float passed = 0; passed <= seconds; passed += Time::Delta())
    {
        fadeContent->alpha = passed > 0 ? std::lerp(start, end, passed / seconds) : start;
        co_await NextFrame();
        if (own != fades)
            co_return false;
    }
    fadeContent->alpha = end;
    GetPanelService().Hide(UIPanelIds::Fade);
    co_return true;
}
