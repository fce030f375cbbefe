#pragma once

#include "engine/ui/control.h"

// On or off. Shows it by two objects, or by two pictures on its face.
class Toggle : public Control
{
public:
    static void Describe(Class<Toggle>& c);

    Ref<SceneObject> onObject;
    Ref<SceneObject> offObject;
    std::string onPicture;
    std::string offPicture;
    bool oneOfSiblings = false; // switching it on switches off the toggles beside it; a tap doesn't switch it off
    BoundOperation change;      // gets the new state, unless content fixes another argument
    Signal<bool> changed;

    bool IsOn() const { return on; }
    void Set(bool newState);
    void SetSilently(bool newState); // tells nobody

    void OnClick(const Touch& touch) override;
    void OnFieldsChanged() override;

protected:
    void OnEnable() override;

private:
    void ShowValue();
    bool on = false;
};
