#pragma once

#include "engine/ui/control.h"

//     "Button": { "click": "UI_OnContinue" }
class Button : public Control
{
public:
    static void Describe(Class<Button>& c);

    BoundOperation click;         // named by content: it stays when the listeners are removed
    bool costs = false;           // something: nobody presses it by accident (Form, CanvasGroup::paysFrom)
    bool takesDoubleClick = true; // else he means one click, since the first changes what the second would do

    void Click(); // as if pressed, also when it is hidden or switched off

    bool CanBePressed() const override;
    void OnClick(const Touch&) override;
};

// For an object that is held down: called when a finger comes down on it, and when it goes.
//     "PressEvents": { "press": ["SetUpgradeButtonHeldDown", true], "release": ["SetUpgradeButtonHeldDown", false] }
class PressEvents : public Component, public PointerListener
{
public:
    static void Describe(Class<PressEvents>& c);

    BoundOperation press;
    BoundOperation release;
    Signal<> pressed;
    Signal<> released;
    Ref<PressEvents> instead; // it stands for another one, whose operations and listeners are called

    void OnPress(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;
};
