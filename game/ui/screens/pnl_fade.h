#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class CanvasGroup;

// Fades the whole screen to black, and back. Of two fades at once the later one goes on, and the other is over. A fade
// goes on when nobody waits for it any more, and ends with its panel.
class PNL_Fade : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Fade>& c);

    // To black, or from black to a screen without HUD; then the panel closes. Without a duration it takes the panel's
    // own.
    static Task<> FadeIn(std::optional<float> duration = {});
    static Task<> FadeDown(std::optional<float> duration = {});

private:
    static Task<> Fade(float startAlpha, float endAlpha, std::optional<float> duration);
    Task<> Animate(float startAlpha, float endAlpha, std::optional<float> duration);

    Ref<CanvasGroup> fadeContent;
    float fadeDuration = 1;
    int fades = 0;
};
