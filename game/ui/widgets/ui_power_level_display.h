#pragma once

#include "engine/scene/component.h"

#include <glm/vec4.hpp>
#include <optional>

class TweenAnimator;
class Label;

// The strength of a side, with an arrow that says how it compares with the other one. The weaker side's number has the
// arrow's colour.
class UI_PowerLevelDisplay : public Component
{
public:
    static void Describe(Class<UI_PowerLevelDisplay>& c);

    void UpdateDisplay(double power, double comparison = 0); // 0: with nobody

    // 1 stronger, -1 weaker, 0 about equal.
    static int ComparePower(double power, double comparison);

private:
    Ref<Label> powerText;
    Ref<SceneObject> strongerArrow;
    Ref<SceneObject> weakerArrow;
    Ref<SceneObject> equalSign;
    Ref<TweenAnimator> leap; // when the value changes
    float higherPowerLevelFontSize = 70;
    float lowerPowerLevelFontSize = 55;
    double shownPower = -1;
    std::optional<glm::vec4> usualColor;
};
