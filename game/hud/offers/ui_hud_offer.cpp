/*
 * Shows and hides an offer bubble and passes a tap on through offerCallback. isShowing turns false
 * as soon as hiding begins, not when the tween is through, and it guards showing, hiding and taps
 * alike. A timed offer adds an end time: ShowFor sets it, and UpdateOffer has to be called again
 * and again to move the bar and to learn that the time is over.
 */
#include "game/hud/offers/ui_hud_offer.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "game/framework/events/event_manager.h"
#include "game/ui/motion/tween_animator.h"

DESCRIBE(UI_HUDOffer)
{
    c.Extends<Component>();
    FIELDS(offerType);
    c.Operation("UI_OfferPressed", &UI_HUDOffer::UI_OfferPressed);
}

DESCRIBE(UI_HUDOfferTimed)
{
    c.Extends<UI_HUDOffer>();
    FIELDS(timeRemaining);
}

void UI_HUDOffer::Show()
{
    if (std::exchange(isShowing, true))
        return;
    PlaySound(PopupAction::Show);
    GetObject().Need<ShowHideTweenAnimator>().Show();
}

void UI_HUDOffer::Hide()
{
    if (!isShowing)
        return;
    // Where the object isn't active in the tree, sound and tween are skipped and it is just
    // switched off.
    if (!GetObject().IsActiveInTree())
        return HideInstant();
    isShowing = false;
    PlaySound(PopupAction::Hide);
    GetObject().Need<ShowHideTweenAnimator>().Hide();
}

void UI_HUDOffer::HideInstant()
{
    isShowing = false;
    GetObject().SetActive(false);
}

void UI_HUDOffer::UI_OfferPressed()
{
    if (!isShowing) // it is on its way out
        return;
    PlaySound(PopupAction::In);
    offerCallback(*this);
}

void UI_HUDOffer::PlaySound(PopupAction action)
{
    EventManager::FireGuarded(Au_PopupDetail{AudioCategory::Building, action, ToText(offerType)}, this);
}

// Time

void UI_HUDOfferTimed::ShowFor(float seconds)
{
    // Set before Show, which returns early for a bubble that already shows: a second call then
    // restarts the time without sound or tween.
    duration = seconds;
    endTime = Time::Now() + seconds;
    Show();
}

bool UI_HUDOfferTimed::UpdateOffer()
{
    const double left = endTime - Time::Now();
    // With 30 seconds given and 12 left, the bar stands at 0.4. The seconds must be more than 0,
    // as they divide here.
    timeRemaining->SetFill(float(left) / duration);
    return left > 0;
}
