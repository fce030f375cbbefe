#pragma once

#include "engine/loop/per_loop.h"

// The one T that belongs to the running frame loop. Its Run is called in every Animate phase.
template <class T>
T& InAnimatePhase()
{
    return PerLoop<T, Phase::Animate>();
}
