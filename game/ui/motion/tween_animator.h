#pragma once

#include "engine/loop/task.h"
#include "engine/scene/component.h"
#include "game/ui/motion/tween_entry.h"

enum class Rarity : std::int32_t;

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

// Lights up over a picture, in the colour of a rarity, and fades by the TweenAnimator beside it. However often it is
// played, it hurts nobody's eyes.
class RarityFlash : public Component
{
public:
    static void Describe(Class<RarityFlash>& c);

    void Play(Rarity rarity);
    void End();
};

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
