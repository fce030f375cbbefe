/*
 * Counts a label from one number to another along a curve. Set notes both ends and restarts the
 * clock, OnUpdate shows a value in between, and after lerpTime Stop shows the exact target.
 */
#include "game/ui/motion/ui_lerp_text.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/math_utils.h"

DESCRIBE(UI_LerpText)
{
    c.Extends<Component>();
    FIELDS(lerpTime, curve, text);
}

void UI_LerpText::Set(double value, Callback<void()> whenComplete, bool lerpDown)
{
    targetValue = value;
    // Starts from what is shown now, so a new target in mid-count carries on without a jump.
    previousValue = currentValue;
    // Counting down needs lerpDown. Otherwise, or when the component isn't running, the target
    // shows at once.
    if (!IsRunning() || (value < currentValue && !lerpDown))
        return Stop();
    elapsed = 0;
    isCounting = true;
    onComplete = std::move(whenComplete);
}

void UI_LerpText::Set(double from, double to, Callback<void()> whenComplete)
{
    currentValue = from;
    Set(to, std::move(whenComplete));
}

void UI_LerpText::OnUpdate()
{
    if (!isCounting)
        return;
    elapsed += Time::Delta();
    if (elapsed < lerpTime)
        return Show(UvUtils::LerpDouble(previousValue, targetValue, curve.Evaluate(elapsed / lerpTime)), true);
    // Stop comes before the callback, so a Set made in there starts a count that isn't cut off.
    Stop();
    onComplete();
}

void UI_LerpText::Stop()
{
    isCounting = false;
    Show(targetValue);
}

void UI_LerpText::Show(double value, bool isRunning)
{
    currentValue = value;
    Label& label = GetLabel();
    // The exchange stores the new flag and gives the old one, so the label is told only of a
    // change and not at every step.
    if (std::exchange(label.equalDigits, isRunning) != isRunning)
        label.OnFieldsChanged();
    label.SetText(UvUtils::AbbreviatedString(value));
}

void UI_LerpText::SetTextDirectly(std::string newText)
{
    GetLabel().SetText(std::move(newText));
}

Label& UI_LerpText::GetLabel() const
{
    return text ? *text : GetObject().Need<Label>();
}
