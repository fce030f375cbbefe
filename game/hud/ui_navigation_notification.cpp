/*
 * Runs the banner's slide in, wait and slide out as one coroutine held in notificationTask.
 * Showing, hiding and clearing each drop that task first, so that a single course of events at a
 * time moves the slide and sets the two flags.
 */
#include "game/hud/ui_navigation_notification.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_object.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(UI_NavigationNotification)
{
    c.Extends<Component>();
    FIELDS(messageText, slide);
}

void UI_NavigationNotification::ShowNotification(const LocStruct& message, float seconds)
{
    messageText->Set(message);
    // ShowFor is called before its result replaces the old task, so the old one is dropped here,
    // or both would exist at once for a moment.
    notificationTask = {};
    notificationTask = ShowFor(seconds);
}

bool UI_NavigationNotification::IsTelling(const LocStruct& message) const
{
    return IsShowing && !IsHiding && messageText->Reads(message);
}

void UI_NavigationNotification::HideNotification()
{
    notificationTask = {};
    notificationTask = SlideOut();
}

void UI_NavigationNotification::ClearNotification()
{
    notificationTask = {};
    IsShowing = IsHiding = false;
    slide->GetObject().SetActive(false);
}

Task<> UI_NavigationNotification::ShowFor(float seconds)
{
    IsShowing = true;
    IsHiding = false;
    while (!IsRunning()) // the HUD is hidden
        co_await NextFrame();
    slide->Show();
    co_await Delay(seconds);
    co_await SlideOut();
}

Task<> UI_NavigationNotification::SlideOut()
{
    IsHiding = true;
    co_await slide->HideAsync();
    IsShowing = IsHiding = false;
}
