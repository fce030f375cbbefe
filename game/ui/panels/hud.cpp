/*
 * Shows and hides a part of the HUD by fading its CanvasGroup. SetVisible switches taps at once
 * and picks the way: a fade if the object can be seen, otherwise the end state directly. The
 * object is switched off only once its alpha has reached 0.
 */
#include "game/ui/panels/hud.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/screen.h"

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
    // Comes before the check below: an element that is still switched off would count as inactive
    // and never fade in.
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
        // Moves alpha towards the goal by one step at most and lands exactly on it, which ends the
        // loop. A frame of 0.03 s gives a step of 0.25, so 0 to 1 takes four frames.
        group.alpha = std::clamp(goal, group.alpha - step, group.alpha + step);
    }
    if (goal == 0)
        GetObject().SetActive(false);
}
