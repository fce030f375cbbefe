#pragma once

#include "engine/scene/component.h"
#include "engine/ui/input.h"

#include <string_view>

class Button;
class Control;

// Makes the controls below it work without a mouse. Tab selects the next one, Shift+Tab the one before; Return or Space
// presses it. While the player writes, or has selected none, Return presses the main button: the one tagged "Main", or
// the only one there is; but never one that costs something.
class Form : public Component
{
public:
    static void Describe(Class<Form>& c);

    static Form* Uppermost(); // the keyboard is for this one; none when no form is seen
    void OnKey(std::string_view key, Modifiers held = {});

    // The control that the next key is for, marked by a ring, until the player selects another one.
    static Control* Focused(); // null: none is
    static void Focus(Control& control);

private:
    void SelectNext(bool backwards);
    Button* MainButton() const;
};
