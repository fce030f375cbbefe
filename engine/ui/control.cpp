#include "engine/ui/control.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/picture_index.h"

DESCRIBE(Control)
{
    c.Extends<Component>();
    c.Field("interactable", &Control::interactable);
    c.Field("showsStates", &Control::showsStates);
    c.Field("pressedScale", &Control::pressedScale);
    c.Field("pressedTint", &Control::pressedTint);
    c.Field("disabledTint", &Control::disabledTint);
    c.Field("pressedPicture", &Control::pressedPicture, pictureName);
    c.Field("disabledPicture", &Control::disabledPicture, pictureName);
    c.Field("face", &Control::face);
}

Rect& Control::GetRect() const
{
    Rect* rect = Rect::Of(GetObject());
    return rect ? *rect : GetObject().Add<Rect>();
}

void Control::SetInteractable(bool on)
{
    interactable = on;
    ShowState();
}

void Control::OnPress(const Touch&)
{
    pressed = true;
    ShowState();
    Shrink(true, 0.05f);
}

void Control::OnRelease(const Touch&)
{
    pressed = false;
    ShowState();
    Shrink(false, 0.18f);
}

void Control::OnDisable()
{
    if (pressed || shrinking.IsRunning())
        Shrink(false, 0);
    pressed = false;
    ShowState();
}

void Control::ShowState()
{
    Image* shown = face ? face.Get() : GetObject().Find<Image>();
    if (!shown)
        return;
    const bool isDown = showsStates && pressed && interactable, isOff = showsStates && !interactable;
    shown->statePicture = isDown ? pressedPicture : isOff ? disabledPicture : "";
    const bool hasPicture = !shown->statePicture.empty();
    shown->stateTint = isDown && !hasPicture ? pressedTint : isOff && !hasPicture ? disabledTint : glm::vec4(1);
}

void Control::Shrink(bool on, float seconds)
{
    if (!showsStates || pressedScale == 1)
        return;
    SceneObject& object = GetObject();
    if (on && !shrinking.IsRunning())
        fullScale = object.Local().scale;
    shrinking.Kill();
    if (seconds == 0)
        return object.SetLocalScale(fullScale);
    shrinking = Tweens::Scale(object, fullScale * (on ? pressedScale : 1.0f), seconds);
    shrinking.SetEase(on ? Easing::OutQuad : Easing::OutBack).Start();
}
