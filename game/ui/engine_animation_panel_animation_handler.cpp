/*
 * Switches the animator's "Enabled" and lets the task end once the state it leads to has played
 * through.
 */
#include "game/ui/engine_animation_panel_animation_handler.h"

#include "engine/loop/waits.h"
#include "engine/scene/animator.h"

DESCRIBE(EngineAnimation_PanelAnimationHandler)
{
    c.Extends<Component>();
}

Task<> EngineAnimation_PanelAnimationHandler::Turn(bool on)
{
    Ref<Animator> animator(&GetObject().Need<Animator>());
    animator->SetBool("Enabled", on);
    animator->Evaluate(); // goes into the new state at once, if there is one

    // The animator may be destroyed during the wait, so the Ref is checked first, and its loss
    // ends the wait too.
    auto isOver = [animator]
    { return !animator || (!animator->IsInTransition() && animator->CurrentState().NormalizedTime() >= 1); };
    if (isOver())
        co_return;
    Task<> over = WaitUntil(isOver);
    co_await over;
}
