/*
 * Holds a state and paints it: a tap runs through OnClick to Set, which stores and repaints
 * through SetSilently before anybody is told.
 */
#include "engine/ui/toggle.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/picture_index.h"

DESCRIBE(Toggle)
{
    c.Extends<Control>();
    FIELDS(on);
    c.Field("onPicture", &Toggle::onPicture, pictureName);
    c.Field("offPicture", &Toggle::offPicture, pictureName);
    FIELDS(sign, onColor, offColor, oneOfSiblings, change);
}

void Toggle::Set(bool newState)
{
    if (on == newState)
        return;
    SetSilently(newState);
    change.Call(*this, on);
    changed(on);
}

void Toggle::SetSilently(bool newState)
{
    on = newState;
    OnFieldsChanged();
}

void Toggle::OnClick(const Touch&)
{
    // Keeps the toggle alive until TellClicked, whatever the callbacks let go of.
    const Ref<Toggle> self(this);
    const SceneObject* above = oneOfSiblings ? GetObject().Parent() : nullptr;
    // Walks a copy of the children, so callbacks may change the real list. The others go off
    // before this one goes on.
    for (const Ref<SceneObject>& sibling : above ? ObjectList(above->Children()) : ObjectList())
        if (Toggle* other = sibling->Find<Toggle>(); other && other != this && other->oneOfSiblings)
            other->Set(false);
    Set(oneOfSiblings || !on);
    TellClicked();
}

void Toggle::OnFieldsChanged()
{
    Control::OnFieldsChanged();
    if (sign)
        sign->color = on ? onColor : offColor;
    if (Image* shown = Face(); shown && !onPicture.empty())
        shown->SetPicture(on ? onPicture : offPicture);
}
