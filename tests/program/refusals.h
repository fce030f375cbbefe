/*
 * Lists the controls that refuse a tap, in order, through a callback added to Pointer::Refused.
 */
#pragma once

#include "engine/ui/pointer.h"

// Whatever refuses a tap from now on.
class Refusals
{
public:
    Refusals()
    {
        // The callback shares the list, so it stays valid even if called after this object is
        // gone.
        Pointer::Refused().Add(
            Callback<void(SceneObject&)>([by = by](SceneObject& control) { by->push_back(&control); }));
    }
    const std::vector<SceneObject*>& By() const { return *by; }

private:
    std::shared_ptr<std::vector<SceneObject*>> by = std::make_shared<std::vector<SceneObject*>>();
};
