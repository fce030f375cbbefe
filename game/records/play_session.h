#pragma once

#include "engine/loop/frame_loop.h"
#include "engine/ui/input.h"

#include <optional>

// The player plays from when he reaches his city until he quits, is sent back to the login, or another save takes the
// place of his. Whatever happens before, between and after is nobody's deed, and nobody comes to him then.
class PlaySession
{
public:
    static void Begin()
    {
        if (!IsRunning() && !FrameLoop::Current().IsQuitting())
            countAtBegin = Input::TouchCount();
    }
    static void End()
    {
        touchCount = TouchCount();
        countAtBegin.reset();
    }
    static bool IsRunning() { return countAtBegin.has_value(); }

    // As Input::TouchCount, but only of what he has done in his sessions.
    static int TouchCount() { return touchCount + (countAtBegin ? Input::TouchCount() - *countAtBegin : 0); }

private:
    static inline std::optional<int> countAtBegin;
    static inline int touchCount = 0; // of the sessions that are over
};
