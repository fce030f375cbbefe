#pragma once

#include "engine/loop/task.h"

// Moves a panel when it opens and closes: a component beside it. Each task ends with its movement.
class IPanelAnimationHandler
{
public:
    virtual ~IPanelAnimationHandler() = default;
    virtual Task<> TurnOn() = 0;
    virtual Task<> TurnOff() = 0;
};
