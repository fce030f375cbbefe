#pragma once

#include "engine/ui/control.h"

// On or off. Two pictures of its face show it, and two colours of a sign.
class Toggle : public Control
{
public:
    static void Describe(Class<Toggle>& c);

    std::string onPicture;
    std::string offPicture;
    Ref<Graphic> sign; // on its face
    glm::vec4 onColor{1};
    glm::vec4 offColor{1};
    bool oneOfSiblings = false; // of the toggles beside it one is on: a tap switches the others off, and never itself
    BoundOperation change;      // called with the new state
    Signal<bool> changed;

    bool IsOn() const { return on; }
    void Set(bool newState);
    void SetSilently(bool newState); // tells nobody

    void OnClick(const Touch& touch) override;
    void OnFieldsChanged() override;

private:
    bool on = false;
};
