#include "game/ui/widgets/button_tabs.h"

#include "engine/core/value_types.h"

DESCRIBE(ButtonToggleElements)
{
    FIELDS(tab, body);
}

DESCRIBE(ButtonTabs)
{
    c.Extends<Component>();
    FIELDS(startToggledOn, defaultSelected, toggleElements);
    c.Operation("ButtonEvent_SetButtonAsActive", &ButtonTabs::ButtonEvent_SetButtonAsActive);
}

void ButtonTabs::OnCreate()
{
    for (const ButtonToggleElements& element : toggleElements)
        element.tab->changed.Add(this, &ButtonTabs::ShowBodies);
    if (!hasBeenSet)
        SetDefaultButtonActive();
}

void ButtonTabs::SetDefaultButtonActive(bool startDisabledOverride)
{
    startToggledOn &= !startDisabledOverride;
    ButtonEvent_SetButtonAsActive(startToggledOn ? defaultSelected : -1);
}

void ButtonTabs::ButtonEvent_SetButtonAsActive(int buttonIndex)
{
    hasBeenSet = true;
    for (int i = 0; i < int(toggleElements.size()); ++i)
        toggleElements[i].tab->SetSilently(i == buttonIndex);
    ShowBodies();
}

void ButtonTabs::SetButtonActive(int buttonIndex, bool active)
{
    if (buttonIndex < 0 || buttonIndex >= int(toggleElements.size()))
        return;
    hasBeenSet = true;
    toggleElements[buttonIndex].tab->SetSilently(active);
    ShowBodies();
}

void ButtonTabs::ShowBodies(bool)
{
    for (const ButtonToggleElements& element : toggleElements)
        if (element.body)
            element.body->SetActive(element.tab->IsOn());
}
