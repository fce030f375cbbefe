#include "game/framework/scene_utils.h"

#include "engine/loop/time.h"
#include "engine/loop/waits.h"

Task<> UvUtils::PausableTimerLoop(float time, std::function<void(float)> onRepeat, std::function<void()> onFinish,
                                  std::function<bool()> paused, std::function<bool()> cancel, bool countDown)
{
    float timer = 0;
    for (; !(cancel && cancel()); co_await NextFrame())
    {
        if (paused())
            continue;
        timer += Time::Delta();
        if (timer >= time)
        {
            if (onFinish)
                onFinish();
            co_return;
        }
        if (onRepeat)
            onRepeat(countDown ? 1 - timer / time : timer / time);
    }
}
