/*
 * Moves panels in two ways behind one interface: by the bool "Enabled" of an animator, or by
 * tweens for opening, closing and the time between. Both hand back a task that ends with the
 * movement, so a caller can wait without knowing which way is used.
 */
#include "game/ui/panels/panel_animation.h"
#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/animator.h"
#include "game/ui/motion/tween_data.h"

DESCRIBE(EngineAnimation_PanelAnimationHandler)
{
    c.Extends<Component>();
}

Task<> EngineAnimation_PanelAnimationHandler::Turn(bool on)
{
    Ref<Animator> animator(&GetObject().Need<Animator>());
    animator->SetBool("Enabled", on);
    animator->Evaluate(); // goes into the new state at once, if there is one

    // Asked again while waiting, so an animator that has gone in the meantime ends the wait. A
    // normalized time of 1 means that the state has played through once.
    auto isOver = [animator]
    { return !animator || (!animator->IsInTransition() && animator->CurrentState().NormalizedTime() >= 1); };
    if (isOver())
        co_return;
    Task<> over = WaitUntil(isOver);
    co_await over;
}

DESCRIBE(UIPanelTweenAnimator)
{
    c.Extends<Component>();
    FIELDS(onOpen, onClose, onIdle);
}

void UIPanelTweenAnimator::OnCreate()
{
    // The idle tween has no caller of its own: it follows when the opening one completes.
    onOpen.Tween().OnComplete.Add(this, &UIPanelTweenAnimator::PlayIdle);
}

void UIPanelTweenAnimator::PlayIdle()
{
    onIdle.Tween().Play(GetObject());
}

Task<> UIPanelTweenAnimator::TurnOn()
{
    return Turn(onOpen);
}

Task<> UIPanelTweenAnimator::TurnOff()
{
    return Turn(onClose);
}

Task<> UIPanelTweenAnimator::Turn(TweenEntry& way)
{
    // Stops all three, the wanted one included, so that two tweens never pull at the panel
    // together and a repeated call starts afresh. Ended is asked for only after Play, to belong to
    // the new run.
    for (TweenEntry* other : {&onOpen, &onClose, &onIdle})
        other->Tween().Stop();
    way.Tween().Play(GetObject());
    return way.Tween().Ended();
}

bool UIPanelTweenAnimator::IsAnimating()
{
    // The idle tween counts too, so this can be true long after TurnOn has ended.
    return onOpen.Tween().IsAnimating() || onClose.Tween().IsAnimating() || onIdle.Tween().IsAnimating();
}
