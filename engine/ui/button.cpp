/*
 * Runs what content and code attach to a press: Button calls its bound operation and then its
 * listeners, while PressEvents does so when the finger comes down and again when it goes.
 */
#include "engine/ui/button.h"

#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/ui/canvas_group.h"

DESCRIBE(Button)
{
    c.Extends<Control>();
    FIELDS(click, costs, takesDoubleClick);
}

bool Button::CanBePressed() const
{
    return Control::CanBePressed() && (!costs || CanvasGroup::AllowsPaying(GetObject()));
}

void Button::OnClick(const Touch&)
{
    // No return after the refusal: a grey button still clicks.
    if (IsGrey())
        Pointer::Refuse(GetObject());
    Click();
}

void Button::Click()
{
    // Held across the operation, since TellClicked uses this button afterwards.
    Ref<Button> self(this);
    RunGuarded("a click", *this, [this] { click.Call(*this); });
    TellClicked();
}

DESCRIBE(PressEvents)
{
    c.Extends<Component>();
    FIELDS(press, release, instead);
}

void PressEvents::OnPress(const Touch& touch)
{
    if (instead)
        return instead->OnPress(touch);
    press.Call(*this);
    pressed();
}

void PressEvents::OnRelease(const Touch& touch)
{
    if (instead)
        return instead->OnRelease(touch);
    release.Call(*this);
    released();
}
