#pragma once

#include "engine/loop/task.h"
#include "engine/scene/component.h"
#include "game/ui/motion/tween_entry.h"

// Shows its object with one tween and hides it with another.
class ShowHideTweenAnimator : public Component
{
public:
    static void Describe(Class<ShowHideTweenAnimator>& c);

    void Show();
    void Hide();
    Task<> ShowAsync(); // done when it has come
    Task<> HideAsync();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void HideComplete();

    TweenEntry onShow;
    TweenEntry onHide;
    bool autoPlayOnShow = true;
    bool disableGameobjectAfterOnHideTween = true;
};
