#include "game/ui/motion/ui_lerp_text.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/math_utils.h"
#include "game/framework/helpers/routines.h"

DESCRIBE(UI_LerpText)
{
    c.Extends<Component>();
    c.Field("lerpTime", &UI_LerpText::lerpTime);
    c.Field("curve", &UI_LerpText::curve);
    c.Field("text", &UI_LerpText::text);
}

void UI_LerpText::Set(double value, Callback<void()> onComplete, bool lerpDown)
{
    StopTasks();
    targetValue = value;
    previousValue = currentValue;
    if (!IsRunning() || (value < currentValue && !lerpDown))
        return Show(value);
    Run(RoutineExtensions::TransitionCallback(lerpTime, {this, &UI_LerpText::Step}, std::move(onComplete)));
}

void UI_LerpText::Set(double from, double to, Callback<void()> onComplete)
{
    currentValue = from;
    Set(to, std::move(onComplete));
}

void UI_LerpText::Step(float progress)
{
    if (progress == 1)
        Show(targetValue);
    else
        Show(UvUtils::LerpDouble(previousValue, targetValue, curve.Evaluate(progress)), true);
}

void UI_LerpText::Show(double value, bool isRunning)
{
    currentValue = value;
    Label& label = GetLabel();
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
