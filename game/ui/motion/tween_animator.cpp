#include "game/ui/motion/tween_animator.h"

#include "engine/core/value_types.h"
#include "game/ui/motion/tween_data.h"

DESCRIBE(TweenAnimator)
{
    c.Extends<Component>();
    c.Field("tween", &TweenAnimator::tween);
    c.Field("autoPlay", &TweenAnimator::autoPlay);
}

void TweenAnimator::Play()
{
    tween.Tween().Play(GetObject());
}

void TweenAnimator::PlayWithDelay(float seconds)
{
    tween.Tween().delay = seconds;
    Play();
}

void TweenAnimator::Stop()
{
    tween.Tween().Stop();
}

void TweenAnimator::Reset()
{
    tween.Tween().Reset(GetObject());
}

bool TweenAnimator::IsAnimating()
{
    return tween.Tween().IsAnimating();
}

void TweenAnimator::OnEnable()
{
    if (autoPlay)
        Play();
}

void TweenAnimator::OnDisable()
{
    Stop();
    Reset();
}
