/*
 * Allows an object a flash only if a second has passed since its last one, in unscaled time. The
 * moment is kept in a component added at the first flash; a refusal doesn't prolong the wait.
 */
#include "engine/draw/flash_limit.h"

#include "engine/loop/time.h"
#include "engine/scene/scene_object.h"

DESCRIBE(FlashLimit)
{
    c.Extends<Component>();
}

bool FlashLimit::TryFlash(SceneObject& on)
{
    static constexpr double pause = 1;
    FlashLimit* limit = on.Find<FlashLimit>();
    if (!limit)
        limit = &on.Add<FlashLimit>();
    else if (Time::Unscaled() < limit->next)
        return false;
    limit->next = Time::Unscaled() + pause;
    return true;
}
