/*
 * Keeps the program's clocks in one state that Advance moves once a frame, by real seconds and by
 * the same times the scale. The device's clock is worked out from these sums, or read from the
 * system, depending on which source was chosen last. Between two calls of Advance game time and
 * real time stand still, while SinceStart goes on.
 */
#include "engine/loop/time.h"

#include "engine/core/date_time.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <optional>

namespace Time
{
static std::int64_t SystemUtc()
{
    auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    // A tick is 100 nanoseconds, so the nanoseconds since 1970 are divided by 100 and added to the
    // ticks of that date.
    return DateTime::From(1970, 1, 1).ticks +
           std::chrono::duration_cast<std::chrono::nanoseconds>(sinceEpoch).count() / 100;
}

static std::int64_t SystemOffset()
{
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return local.tm_gmtoff * TimeSpan::ticksPerSecond;
}

struct State
{
    double now = 0, unscaled = 0;
    float delta = 0, unscaledDelta = 0;
    float scale = 1;
    int targetFrameRate = 60;
    int frame = 0;
    int framesToCome = 0;
    double sincePicture = 0;
    bool followSystem = false;
    std::int64_t utcAtStart = SystemUtc();
    std::optional<std::int64_t> utcAtGameStart; // at the game time 0, where that moves the clock
};
static State state;
static const auto programStart = std::chrono::steady_clock::now();

float Delta()
{
    return state.delta;
}
float UnscaledDelta()
{
    return state.unscaledDelta;
}
double Now()
{
    return state.now;
}
double Unscaled()
{
    return state.unscaled;
}
double SinceStart()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - programStart).count();
}
int Frame()
{
    return state.frame;
}
int FramesToCome()
{
    return state.framesToCome;
}
float PictureDelta()
{
    return state.framesToCome == 0 ? float(state.sincePicture) : 0;
}
float Scale()
{
    return state.scale;
}
void SetScale(float scale)
{
    state.scale = scale;
}
int TargetFrameRate()
{
    return state.targetFrameRate;
}
void SetTargetFrameRate(int framesPerSecond)
{
    state.targetFrameRate = std::max(framesPerSecond, 1);
}
float FixedStep()
{
    return 0.02f;
}

static std::int64_t Ticks(double seconds)
{
    return std::int64_t(seconds * TimeSpan::ticksPerSecond);
}

std::int64_t DeviceUtc()
{
    // The game's clock goes before the other two: FollowSystemClock changes nothing here until
    // SetDeviceUtc or Reset has cleared it.
    if (state.utcAtGameStart)
        return *state.utcAtGameStart + Ticks(state.now);
    return state.followSystem ? SystemUtc() : state.utcAtStart + Ticks(state.unscaled);
}

void SetDeviceUtc(std::int64_t ticks)
{
    state.followSystem = false;
    state.utcAtGameStart.reset();
    // Three seconds into the run this stores the given time less three seconds, which DeviceUtc
    // adds again.
    state.utcAtStart = ticks - Ticks(state.unscaled);
}
void FollowGame(std::int64_t ticks)
{
    state.utcAtGameStart = ticks - Ticks(state.now);
}
bool FollowsGame()
{
    return state.utcAtGameStart.has_value();
}
std::int64_t SystemLocal()
{
    return SystemUtc() + SystemOffset();
}

void Reset()
{
    state = State();
}
bool FollowsSystemClock()
{
    return state.followSystem;
}
void FollowSystemClock()
{
    state.followSystem = true;
}

void Advance(double realSeconds, int framesToCome)
{
    ++state.frame;
    // Needs the previous frame's framesToCome, so it must stay before the next line. Three frames
    // of 0.02 seconds with 2, 1 and 0 to come give 0.02, 0.04 and 0.06; PictureDelta returns the
    // last, and the frame after that starts afresh.
    state.sincePicture = realSeconds + (state.framesToCome > 0 ? state.sincePicture : 0);
    state.framesToCome = framesToCome;
    state.unscaledDelta = float(realSeconds);
    state.delta = float(realSeconds * state.scale);
    state.unscaled += realSeconds;
    state.now += realSeconds * state.scale;
}
} // namespace Time
