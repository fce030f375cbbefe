#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"

struct DropdownOption
{
    std::string text;
    std::string picture;

    static void Describe(Class<DropdownOption>& c);
};

// Shows one of several options, and all of them to choose from when it is tapped.
class Dropdown : public Control
{
public:
    static void Describe(Class<Dropdown>& c);

    std::vector<DropdownOption> options; // call Refresh after a change
    Ref<Label> label;
    Ref<Image> icon;
    Ref<SceneObject> list; // what opens
    Ref<SceneObject> item; // the first in the list: others are copies of it, with a Label, an Image and a Button below
    BoundOperation change; // gets the index, unless content fixes another argument
    Signal<int> changed;

    int Value() const { return value; }
    void Set(int index); // past the end means the last
    void SetSilently(int index);
    void Refresh();

    void OnClick(const Touch& touch) override;

protected:
    void OnEnable() override;

private:
    void Open(bool on);
    void Choose(int index);
    int value = 0;
};
