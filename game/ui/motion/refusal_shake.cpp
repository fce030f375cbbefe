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
    End();
    shaken = &control;
    straight = control.Local().rotation;
    clock = 0;
}

void RefusalShake::OnLateUpdate()
{
    static constexpr float seconds = 0.36f, turns = 2, reach = 7; // at its ends, in canvas units
    if (!shaken)
        return;
    clock += Time::UnscaledDelta();
    if (clock >= seconds)
        return End();
    const Rect* rect = Rect::Of(*shaken);
    const float widest = std::atan(2 * reach / std::max(rect ? rect->Size().x : 0, reach));
    const float part = clock / seconds;
    const float angle = widest * (1 - part) * std::sin(part * turns * 2 * glm::pi<float>());
    shaken->SetLocalRotation(straight * glm::angleAxis(angle, glm::vec3(0, 0, 1)));
}

void RefusalShake::End()
{
    if (const Ref<SceneObject> control = std::exchange(shaken, {}))
        control->SetLocalRotation(straight);
}
