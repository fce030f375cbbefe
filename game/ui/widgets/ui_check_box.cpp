/*
 * Keeps a yes or no and shows the object that belongs to it. Creation, Toggle and other code all
 * go through SetChecked, so that the state and both objects agree.
 */
#include "engine/core/value_types.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

// Shows one of two objects. A tick that the player sets himself is a Toggle.
class UICheckBox : public Component
{
public:
    static void Describe(Class<UICheckBox>& c);

    bool IsChecked() const { return isChecked; }
    void SetChecked(bool isChecked);
    void Toggle() { SetChecked(!isChecked); }

protected:
    // Carries the state from content over to the objects, whichever of them was active before.
    void OnCreate() override { SetChecked(isChecked); }

private:
    bool isChecked = false;
    Ref<SceneObject> checkedObj;
    Ref<SceneObject> uncheckedObj;
};

DESCRIBE(UICheckBox)
{
    c.Extends<Component>();
    FIELDS(isChecked, checkedObj, uncheckedObj);
    c.Operation("Toggle", &UICheckBox::Toggle);
}

void UICheckBox::SetChecked(bool checked)
{
    isChecked = checked;
    // Either object may be left out.
    if (checkedObj)
        checkedObj->SetActive(checked);
    if (uncheckedObj)
        uncheckedObj->SetActive(!checked);
}
