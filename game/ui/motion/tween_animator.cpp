/*
 * Components that run tweens on their own object. TweenAnimator plays one when enabled, if
 * autoPlay is set, and puts things back when disabled. RarityFlash sets a colour and then uses the
 * TweenAnimator beside it. ShowHideTweenAnimator stops one of its two tweens before it plays the
 * other. A TweenEntry hands out the same tween each time, so handlers added to it stay.
 */
#include "game/ui/motion/tween_animator.h"

#include "engine/core/value_types.h"
#include "engine/draw/flash_limit.h"
#include "engine/ui/image.h"
#include "game/ui/motion/tween_data.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(TweenAnimator)
{
    c.Extends<Component>();
    FIELDS(tween, autoPlay);
}

void TweenAnimator::Play()
{
    tween.Tween().Play(GetObject());
}

void TweenAnimator::PlayWithDelay(float seconds)
{
    // Kept in the tween, so a later plain Play waits as long too.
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
    // Stop goes first: Reset only puts values back, and a tween still running would move them
    // again.
    Stop();
    Reset();
}

DESCRIBE(RarityFlash)
{
    c.Extends<Component>();
}

void RarityFlash::Play(Rarity rarity)
{
    // A flash that is refused changes neither the colour nor whether the object is active.
    if (!FlashLimit::TryFlash(GetObject()))
        return;
    GetObject().Need<Image>().color = Constants().rarities.at(size_t(rarity)).pipColor;
    GetObject().SetActive(true);
    GetObject().Need<TweenAnimator>().Play();
}

void RarityFlash::End()
{
    GetObject().SetActive(false);
}

DESCRIBE(ShowHideTweenAnimator)
{
    c.Extends<Component>();
    FIELDS(onShow, onHide, autoPlayOnShow, disableGameobjectAfterOnHideTween);
}

void ShowHideTweenAnimator::OnCreate()
{
    // Raised only when hiding runs to its end, so a Show that stops it midway doesn't switch the
    // object off afterwards.
    onHide.Tween().OnComplete.Add(this, &ShowHideTweenAnimator::HideComplete);
}

void ShowHideTweenAnimator::OnEnable()
{
    if (autoPlayOnShow)
        Show();
}

void ShowHideTweenAnimator::Show()
{
    GetObject().SetActive(true);
    onHide.Tween().Stop();
    onShow.Tween().Play(GetObject());
}

void ShowHideTweenAnimator::Hide()
{
    if (!GetObject().IsActiveInTree())
        return;
    onShow.Tween().Stop();
    onHide.Tween().Play(GetObject());
}

Task<> ShowHideTweenAnimator::ShowAsync()
{
    Show();
    // Show has to come first, as Ended is done at once for a tween that isn't running. It is done
    // too when Hide stops the tween.
    return onShow.Tween().Ended();
}

Task<> ShowHideTweenAnimator::HideAsync()
{
    Hide();
    return onHide.Tween().Ended();
}

void ShowHideTweenAnimator::HideComplete()
{
    if (disableGameobjectAfterOnHideTween)
        GetObject().SetActive(false);
}
