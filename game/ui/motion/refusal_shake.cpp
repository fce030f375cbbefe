/*
 * Swings each control that refuses a tap about its z axis for a moment. Begin lists the control
 * with the rotation it has then, and OnLateUpdate turns it around that rotation until its clock
 * runs out. The clock takes unscaled time.
 */
#include "game/ui/motion/refusal_shake.h"

#include "engine/core/class_info.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

DESCRIBE(RefusalShake)
{
    c.Extends<Component>();
}

void RefusalShake::OnCreate()
{
    Pointer::Refused().Add(this, &RefusalShake::Begin);
}

void RefusalShake::Begin(SceneObject& control)
{
    auto again = std::ranges::find_if(shaken, [&](const Shaken& one) { return one.control == &control; });
    // A refusal in mid-shake only restarts the clock. Reading the rotation again would take a
    // slanted one for straight.
    if (again == shaken.end())
        shaken.push_back({&control, control.Local().rotation});
    else
        again->clock = 0;
}

void RefusalShake::OnLateUpdate()
{
    static constexpr float seconds = 0.36f, turns = 2, reach = 7; // at its ends, in canvas units
    // Entries go one update after their clock ran out, when the last step has already set them
    // straight.
    std::erase_if(shaken, [](const Shaken& one) { return !one.control || one.clock >= seconds; });
    for (Shaken& one : shaken)
    {
        one.clock += Time::UnscaledDelta();
        const Rect* rect = Rect::Of(*one.control);
        // Moves the ends by about reach: a control 140 wide gets atan(14 / 140), about 0.1
        // radians. The lower bound also keeps the divisor above zero.
        const float widest = std::atan(2 * reach / std::max(rect ? rect->Size().x : 0, reach));
        const float part = std::min(one.clock / seconds, 1.0f); // in the end it is straight again
        // Two swings that die away: at part 0.125 the sine is 1 and the angle 0.875 of widest.
        const float angle = widest * (1 - part) * std::sin(part * turns * 2 * glm::pi<float>());
        one.control->SetLocalRotation(one.straight * glm::angleAxis(angle, glm::vec3(0, 0, 1)));
    }
}
