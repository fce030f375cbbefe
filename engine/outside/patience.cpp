/*
 * Asks once a frame, and measures in unscaled time so that a game standing still doesn't stretch
 * the wait.
 */
#include "engine/outside/patience.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"

Task<bool> AnswersInTime(std::string who, std::function<bool()> hasAnswered)
{
    static constexpr double secondsToWait = 10;
    const double end = Time::Unscaled() + secondsToWait;
    // Asked before the clock is looked at, so an answer in the last frame still counts.
    while (!hasAnswered())
    {
        if (Time::Unscaled() >= end)
        {
            Log::Warning(Format("{0} didn't answer in time", who));
            co_return false;
        }
        co_await NextFrame();
    }
    co_return true;
}
