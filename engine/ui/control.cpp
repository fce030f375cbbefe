/*
 * Shows on its face whether a control is pressed or switched off, and runs its listeners. Presses,
 * setters and changed fields all lead to ShowState, which chooses a picture or else a tint, while
 * Shrink moves the object's scale with a tween. OnDisable ends the press itself and doesn't wait
 * for a release.
 */
#include "engine/ui/control.h"

#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas.h"
#include "engine/ui/picture_index.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/vector_relational.hpp>

DESCRIBE(Control)
{
    c.Extends<Component>();
    FIELDS(interactable, showsStates, pressedScale, pressedTint, disabledTint);
    c.Field("pressedPicture", &Control::pressedPicture, pictureName);
    c.Field("disabledPicture", &Control::disabledPicture, pictureName);
    FIELDS(face);
}

Rect& Control::GetRect() const
{
    Rect* rect = Rect::Of(GetObject());
    return rect ? *rect : GetObject().Add<Rect>();
}

void Control::TellClicked()
{
    clicked.ForEach([this](const auto& listener) { RunGuarded("a click", *this, listener); });
}

void Control::SetInteractable(bool on)
{
    interactable = on;
    ShowState();
}

void Control::SetGrey(bool on)
{
    grey = on;
    ShowState();
}

void Control::ShowFocusRing(bool visible)
{
    if (visible == HasFocusRing())
        return;
    const Ref<SceneObject>& look = SettingsAssets::Get<UiSettings>()->focusRing;
    // The reference is emptied before the ring is destroyed, so HasFocusRing is false from then
    // on. Without a ring in the settings nothing appears.
    if (visible && look)
        focusRing = &Instantiate(*look, &GetObject());
    else if (focusRing)
        std::exchange(focusRing, {})->Destroy();
}

void Control::OnSelected(bool selected)
{
    if (!selected)
        ShowFocusRing(false);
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
    if (Pointer::Selected() == &GetObject())
        Pointer::Select(nullptr);
    // Has to come before pressed is cleared, which it tests. With 0 seconds the scale is set at
    // once, without a tween.
    if (pressed || shrinking.IsRunning())
        Shrink(false, 0);
    pressed = false;
    ShowState();
}

Image* Control::Face() const
{
    return face ? face.Get() : GetObject().Find<Image>();
}

const std::string& Control::StatePicture() const
{
    static const std::string none;
    // Switched off or grey wins over pressed. An empty name leaves the state to the tint.
    return !showsStates ? none : !interactable || grey ? disabledPicture : pressed ? pressedPicture : none;
}

void Control::ShowState()
{
    Image* shown = Face();
    if (!shown)
        return;
    shown->statePicture = StatePicture();
    const bool isTinted = showsStates && shown->statePicture.empty();
    shown->stateTint = isTinted && (!interactable || grey) ? disabledTint
                       : isTinted && pressed               ? pressedTint
                                                           : glm::vec4(1);
}

void Control::Shrink(bool on, float seconds)
{
    if (!showsStates || pressedScale == 1)
        return;
    SceneObject& object = GetObject();
    const glm::vec3 scale = object.Local().scale;
    // Taken only while no tween runs: a press during the way back would otherwise store a scale in
    // between as the full one, and the control would end up smaller.
    if (on && !shrinking.IsRunning())
        fullScale = scale;
    // Other code may have changed the scale meanwhile: then it stays.
    const glm::vec3 off = glm::abs(scale - fullScale), most = glm::abs(fullScale) * (std::abs(1 - pressedScale) + 0.1f);
    // With a full scale of 1 and a pressedScale of 0.96 the limit is 0.14: the tween's own 0.96
    // lies within it, while a scale of 0.5 comes from elsewhere and is left alone.
    if (!on && glm::any(glm::greaterThan(off, most)))
        return shrinking.Kill();
    shrinking.Kill();
    if (seconds == 0)
        return object.SetLocalScale(fullScale);
    shrinking = Tweens::Scale(object, fullScale * (on ? pressedScale : 1.0f), seconds);
    shrinking.SetEase(on ? Easing::OutQuad : Easing::OutBack).Start();
}
