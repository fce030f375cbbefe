/*
 * Runs a timer on frame deltas that reports its fraction each unpaused frame and ends with
 * onFinish, or silently once cancel returns true.
 */
#include "game/framework/scene_utils.h"

#include "engine/loop/time.h"
#include "engine/loop/waits.h"

Task<> UvUtils::PausableTimerLoop(float time, Callback<void(float)> onRepeat, Callback<void()> onFinish,
                                  Callback<bool()> paused, Callback<bool()> cancel, bool countDown)
{
    float timer = 0;
    // Cancel is asked before paused, so a paused timer can be ended too.
    for (; !cancel(); co_await NextFrame())
    {
        if (paused())
            continue;
        timer += Time::Delta();
        if (timer >= time)
        {
            onFinish();
            co_return;
        }
        onRepeat(countDown ? 1 - timer / time : timer / time);
    }
}
