#pragma once

#include "engine/scene/component.h"

// Shows one of two objects. A tick that the player sets himself is a Toggle.
class UICheckBox : public Component
{
public:
    static void Describe(Class<UICheckBox>& c);

    bool IsChecked() const { return isChecked; }
    void SetChecked(bool isChecked);
    void Toggle() { SetChecked(!isChecked); }

protected:
    void OnCreate() override { SetChecked(isChecked); }

private:
    bool isChecked = false;
    Ref<SceneObject> checkedObj;
    Ref<SceneObject> uncheckedObj;
};
