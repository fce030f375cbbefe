/*
 * Keeps a number in a range and shows it through a fill and a knob, and turns an object at a
 * steady or stepped pace. Fingers and keys go through Set, which tells listeners; SetSilently
 * limits, stores and shows the value without telling.
 */
#include "engine/ui/slider.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>

DESCRIBE(Slider)
{
    c.Extends<Control>();
    FIELDS(min, max, value, wholeNumbers, vertical, filled, knob, change);
}

float Slider::Part() const
{
    float part = (value - min) / (max - min);
    // Where min equals max, 0 / 0 is no number, fails the comparison and gives 0.
    return part > 0 ? std::min(part, 1.0f) : 0; // without a range, too
}

void Slider::SetSilently(float newValue)
{
    newValue = wholeNumbers ? std::round(newValue) : newValue;
    // Should max lie below min, the result is min.
    value = newValue > min ? std::min(newValue, std::max(min, max)) : min;
    OnFieldsChanged();
}

void Slider::Set(float newValue)
{
    float before = value;
    SetSilently(newValue);
    // Compared after rounding: with whole numbers, going from 3 to 3.4 tells nobody.
    if (value == before)
        return;
    change.Call(*this, value);
    changed(value);
}

void Slider::OnPress(const Touch& touch)
{
    Control::OnPress(touch);
    FollowFinger(touch);
}

bool Slider::CanDrag(glm::vec2 direction) const
{
    return std::abs(direction[vertical]) >= std::abs(direction[!vertical]);
}

bool Slider::OnKey(std::string_view key, Modifiers)
{
    const bool isMore = key == (vertical ? "Up" : "Right");
    if (!isMore && key != (vertical ? "Down" : "Left"))
        return false;
    const float step = wholeNumbers ? 1 : (max - min) / 20;
    Set(value + (isMore ? step : -step));
    return true;
}

void Slider::FollowFinger(const Touch& touch)
{
    // The knob's parent is the track, as the knob's anchors count in it.
    const Rect& track = knob && knob->Parent() ? *knob->Parent() : GetRect();
    const Area area = track.LocalArea();
    if (std::optional<glm::vec2> point = track.ScreenToLocal(touch.position); point && area.Size()[vertical] > 0)
        Set(min + (max - min) * std::clamp((*point - area.low)[vertical] / area.Size()[vertical], 0.0f, 1.0f));
}

void Slider::OnFieldsChanged()
{
    Control::OnFieldsChanged();
    if (filled)
        filled->SetFill(Part());
    if (!knob)
        return;
    glm::vec2 at(0.5f);
    at[vertical] = Part();
    knob->SetAnchors(at, at);
}

DESCRIBE(Spinner)
{
    c.Extends<Component>();
    FIELDS(speed, steps);
}

void Spinner::OnUpdate()
{
    angle = std::fmod(angle + speed * Time::UnscaledDelta(), 360.0f);
    const float step = steps > 0 ? 360.0f / float(steps) : 0;
    // Only the shown angle is rounded: with 8 steps, 50 shows as 45. Rounding the stored one would
    // swallow small advances.
    GetObject().SetLocalRotation(FromEuler({0, 0, step > 0 ? std::round(angle / step) * step : angle}));
}
