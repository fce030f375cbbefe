/*
 * Keeps tabs and their pages in step. A change by the player arrives in the handler that Follow
 * adds, which shows the pages and then reports the index. The methods for code set the tabs
 * silently, so they show the pages themselves and report nothing.
 */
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
    for (int i = 0; i < int(toggleElements.size()); ++i)
        Follow(i);
    // A tab that code chose before creation must not give way to the default.
    if (!hasBeenSet)
        SetDefaultButtonActive();
}

void ButtonTabs::AddTab(Toggle& tab)
{
    toggleElements.push_back({.tab = &tab});
    Follow(int(toggleElements.size()) - 1);
}

void ButtonTabs::Follow(int index)
{
    // The handler keeps the index, not the tab, so elements must keep their order once followed.
    toggleElements[size_t(index)].tab->changed.Add(
        [this, index](bool isOn)
        {
            ShowBodies();
            if (isOn)
                selected(index);
        });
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

void ButtonTabs::ShowBodies()
{
    // A page stays while at least one tab that names it is on. If tabs 0 and 1 share a page and
    // only 0 is on, going by each tab alone would let tab 1 hide it again.
    auto isShown = [this](const Ref<SceneObject>& body)
    {
        return std::ranges::any_of(toggleElements, [&](const ButtonToggleElements& element)
                                   { return element.body == body && element.tab->IsOn(); });
    };
    for (const ButtonToggleElements& element : toggleElements)
        if (element.body)
            element.body->SetActive(isShown(element.body));
}
