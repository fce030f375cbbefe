#pragma once

#include "engine/scene/component.h"
#include "game/ui/motion/tween_entry.h"

// Plays a tween on its object, by itself when the object appears or when code says so. When the object goes, all is
// put back.
//     "TweenAnimator": { "tween": { "preset": "template:tweens/pulse" }, "autoPlay": false }
class TweenAnimator : public Component
{
public:
    static void Describe(Class<TweenAnimator>& c);

    void Play(); // from the beginning
    void PlayWithDelay(float seconds);
    void Stop();
    void Reset();
    bool IsAnimating();

    TweenEntry tween;
    bool autoPlay = true;

protected:
    void OnEnable() override;
    void OnDisable() override;
};
