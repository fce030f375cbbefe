#pragma once

#include "engine/loop/frame_loop.h"

// The one T that belongs to the running frame loop. It is made at first use, and its Run is called in this phase of
// every frame.
template <class T, Phase phase>
T& PerLoop()
{
    static WeakRef existing;
    if (Object* there = existing.Get())
        return static_cast<T&>(*there);
    Ref<T> made = New<T>();
    existing = WeakRef(made.Get());
    FrameLoop::Current().Add(phase, [made] { made->Run(); });
    return *made;
}
