#pragma once

#include "engine/scene/component.h"
#include "game/ui/panel_animation.h"
#include "game/ui/tween_entry.h"

// Opens and closes a panel, or a part of one, with tweens. In between another one plays.
class UIPanelTweenAnimator : public Component, public IPanelAnimationHandler
{
public:
    static void Describe(Class<UIPanelTweenAnimator>& c);

    Task<> TurnOn() override;
    Task<> TurnOff() override;
    bool IsAnimating();

protected:
    void OnCreate() override;

private:
    Task<> Turn(TweenEntry& way);
    void PlayIdle();

    TweenEntry onOpen;
    TweenEntry onClose;
    TweenEntry onIdle;
};
