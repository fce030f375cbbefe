#pragma once

#include "engine/loop/time.h"
#include "engine/loop/waits.h"

#include <optional>
#include <utility>

// The time of a fight: game time without its pauses. Whatever runs out, charges or lands in a fight goes by it.
class FightClock
{
public:
    static double Now() { return pausedAt.value_or(Time::Now()) - pausedSeconds; }
    static float Delta() { return pausedAt ? 0 : Time::Delta(); }
    static bool IsPaused() { return pausedAt.has_value(); }

    static Task<> Wait(double seconds)
    {
        const double end = Now() + seconds;
        return WaitUntil([end] { return Now() >= end; });
    }

    static void Reset() // the game starts
    {
        pausedAt.reset();
        pausedSeconds = 0;
    }

    static void SetPaused(bool paused)
    {
        if (paused == IsPaused())
            return;
        if (paused)
            pausedAt = Time::Now();
        else
            pausedSeconds += Time::Now() - *std::exchange(pausedAt, std::nullopt);
    }

private:
    static inline std::optional<double> pausedAt;
    static inline double pausedSeconds = 0;
};
