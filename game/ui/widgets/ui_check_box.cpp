#include "game/ui/widgets/ui_check_box.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_object.h"

DESCRIBE(UICheckBox)
{
    c.Extends<Component>();
    FIELDS(isChecked, checkedObj, uncheckedObj);
    c.Operation("Toggle", &UICheckBox::Toggle);
}

void UICheckBox::SetChecked(bool checked)
{
    isChecked = checked;
    if (checkedObj)
        checkedObj->SetActive(checked);
    if (uncheckedObj)
        uncheckedObj->SetActive(!checked);
}
