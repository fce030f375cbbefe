#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"

struct DropdownOption
{
    std::string text;
    std::string picture;

    static void Describe(Class<DropdownOption>& c);
};

// Shows one of several options, and all of them to choose from while it is open.
class Dropdown : public Control
{
public:
    static void Describe(Class<Dropdown>& c);

    std::vector<DropdownOption> options; // Refresh after a change
    Ref<Label> label;
    Ref<Image> icon;
    Ref<SceneObject> list; // what opens
    Ref<Button> item;      // the first in the list, with a Label and maybe an Image below; the others are copies of it
    BoundOperation change; // called with the index
    Signal<int> changed;

    int Value() const { return value; }
    void Set(int index);
    void SetSilently(int index); // past the end shows the last
    void Refresh();

    void OnClick(const Touch&) override { Open(list && !list->IsActive()); }
    void OnSelected(bool selected) override;
    void OnFieldsChanged() override;

private:
    void Open(bool on);
    static void KeepOnScreen(Rect& rect);
    static void ShowOption(const DropdownOption& option, Label* text, Image* picture);
    int value = 0;
    int entriesSubscribed = 0; // in the list: their clicks choose
};
