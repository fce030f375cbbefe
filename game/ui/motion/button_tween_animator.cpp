/*
 * Switches a button between three tweens: idle from the start, onClick when it is selected,
 * onDeselect when another of its group is. Select and Deselect stop the tweens they replace before
 * playing the next. The selected flag keeps buttons that weren't selected from playing onDeselect.
 */
#include "game/ui/motion/button_tween_animator.h"

#include "engine/core/value_types.h"
#include "engine/scene/world.h"
#include "game/ui/motion/tween_data.h"

DESCRIBE(ButtonTweenAnimator)
{
    c.Extends<Component>();
    FIELDS(onClick, onDeselect, idle, continueIdleAfterClicked, buttonGroup, shouldClearTransition);
}

void ButtonTweenAnimator::OnCreate()
{
    Button& button = GetObject().Need<Button>();
    if (shouldClearTransition)
    {
        button.showsStates = false;
        button.pressedScale = 1;
    }
    button.clicked.Add(this, &ButtonTweenAnimator::Select);
    onClick.Tween().OnComplete.Add(this, &ButtonTweenAnimator::OnClickComplete);
}

void ButtonTweenAnimator::OnStart()
{
    PlayIdle();
}

void ButtonTweenAnimator::Select()
{
    selected = true;
    idle.Tween().Stop();
    onDeselect.Tween().Stop();
    onClick.Tween().Play(GetObject());
    // An empty name is no group: such buttons don't deselect each other.
    if (buttonGroup.empty())
        return;
    for (ButtonTweenAnimator* other : World::Current().FindAll<ButtonTweenAnimator>(true))
        if (other != this && other->buttonGroup == buttonGroup)
            other->Deselect();
}

void ButtonTweenAnimator::Deselect()
{
    if (!selected)
        return;
    selected = false;
    onClick.Tween().Stop();
    idle.Tween().Stop();
    onDeselect.Tween().Play(GetObject());
}

void ButtonTweenAnimator::PlayIdle()
{
    idle.Tween().Play(GetObject());
}

void ButtonTweenAnimator::OnClickComplete()
{
    // Comes only when onClick runs to its end. Stop doesn't raise OnComplete, so a button
    // deselected in mid-click doesn't go back to idle.
    if (continueIdleAfterClicked)
        PlayIdle();
}

bool ButtonTweenAnimator::IsAnimating()
{
    return onClick.Tween().IsAnimating() || idle.Tween().IsAnimating();
}
