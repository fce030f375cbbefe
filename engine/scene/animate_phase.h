#pragma once

#include "engine/loop/frame_loop.h"

// The one T that belongs to the running frame loop. Its Run is called in every Animate phase.
template <class T>
T& InAnimatePhase()
{
    static WeakObject existing;
    if (Object* there = existing.Get())
        return static_cast<T&>(*there);
    Ref<T> made = New<T>();
    existing = WeakObject(made.Get());
    FrameLoop::Current().Add(Phase::Animate, [made] { made->Run(); });
    return *made;
}
