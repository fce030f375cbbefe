#pragma once

#include "engine/ui/button.h"
#include "game/ui/motion/tween_entry.h"

// Plays tweens on the button beside it: while it is idle, when it is clicked, and when another one of its group is.
class ButtonTweenAnimator : public Component
{
public:
    static void Describe(Class<ButtonTweenAnimator>& c);

    void Select();
    void Deselect();
    bool IsAnimating();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void PlayIdle();
    void OnClickComplete();

    TweenEntry onClick;
    TweenEntry onDeselect;
    TweenEntry idle;
    bool continueIdleAfterClicked = true;
    std::string buttonGroup;           // of which one is selected at a time
    bool shouldClearTransition = true; // else the button also shows by itself that it is pressed
    bool selected = false;
};
