#pragma once

#include "engine/ui/toggle.h"

// One tab of several, and the page that it opens.
struct ButtonToggleElements
{
    static void Describe(Class<ButtonToggleElements>& c);

    Ref<Toggle> tab;
    Ref<SceneObject> body;
};

// A row of tabs with their pages. Tabs that show different things on the same one name it, too.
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
    void AddTab(Toggle& tab);                                        // whose page is somebody else's care

    const std::vector<ButtonToggleElements>& Tabs() const { return toggleElements; }

    Signal<int> selected; // by the player: its index

protected:
    void OnCreate() override;

private:
    void Follow(int index);
    void ShowBodies();

    bool startToggledOn = true;
    int defaultSelected = 0;
    std::vector<ButtonToggleElements> toggleElements;
    bool hasBeenSet = false; // by code, before it was first seen
};
