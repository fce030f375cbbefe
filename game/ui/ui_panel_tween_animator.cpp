/*
 * Plays one of three tweens on its object: opening, closing or, once opening has completed,
 * idling. TurnOn and TurnOff both go through Turn, whose task tells when the tween has ended.
 */
#include "game/ui/ui_panel_tween_animator.h"

#include "engine/core/value_types.h"
#include "game/ui/tween_data.h"

DESCRIBE(UIPanelTweenAnimator)
{
    c.Extends<Component>();
    c.Field("onOpen", &UIPanelTweenAnimator::onOpen);
    c.Field("onClose", &UIPanelTweenAnimator::onClose);
    c.Field("onIdle", &UIPanelTweenAnimator::onIdle);
}

void UIPanelTweenAnimator::OnCreate()
{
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
    // The chosen one is stopped as well, so that no earlier run of it goes on.
    for (TweenEntry* other : {&onOpen, &onClose, &onIdle})
        other->Tween().Stop();
    way.Tween().Play(GetObject());
    return way.Tween().Ended();
}

// Idling counts too, so true doesn't mean that the panel is still opening or closing.
bool UIPanelTweenAnimator::IsAnimating()
{
    return onOpen.Tween().IsAnimating() || onClose.Tween().IsAnimating() || onIdle.Tween().IsAnimating();
}
