#pragma once

#include "engine/ui/toggle.h"

// One tab of several, and the page that it opens.
struct ButtonToggleElements
{
    static void Describe(Class<ButtonToggleElements>& c);

    Ref<Toggle> tab;
    Ref<SceneObject> body;
};

// A row of tabs with their pages:
//     "ButtonTabs": { "toggleElements": [{ "tab": "Tabs/Guns", "body": "Guns" },
//                                        { "tab": "Tabs/Perks", "body": "Perks" }] }
class ButtonTabs : public Component
{
public:
    static void Describe(Class<ButtonTabs>& c);

    void ButtonEvent_SetButtonAsActive(int buttonIndex); // an index that no tab has: none
    void SetButtonActive(int buttonIndex, bool active);  // whatever the others are
    void SetAllButtonsInactive() { ButtonEvent_SetButtonAsActive(-1); }
    void SetDefaultButtonActive(bool startDisabledOverride = false); // true: from now on it starts with none

protected:
    void OnCreate() override;

private:
    void ShowBodies(bool = false);

    bool startToggledOn = true;
    int defaultSelected = 0;
    std::vector<ButtonToggleElements> toggleElements;
    bool hasBeenSet = false; // by code, before it was first seen
};
