#pragma once

#include "engine/loop/task.h"
#include "engine/scene/component.h"
#include "game/ui/motion/tween_entry.h"

// Moves a panel when it opens and closes: a component beside it. Each task ends with its movement.
class IPanelAnimationHandler
{
public:
    virtual ~IPanelAnimationHandler() = default;
    virtual Task<> TurnOn() = 0;
    virtual Task<> TurnOff() = 0;
};

// Opens and closes a panel by the parameter "Enabled" of its animator. A panel with an animator gets one by itself.
class EngineAnimation_PanelAnimationHandler : public Component, public IPanelAnimationHandler
{
public:
    static void Describe(Class<EngineAnimation_PanelAnimationHandler>& c);

    Task<> TurnOn() override { return Turn(true); }
    Task<> TurnOff() override { return Turn(false); }

private:
    Task<> Turn(bool on);
};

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
