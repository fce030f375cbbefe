#include "game/framework/helpers/routines.h"

#include "engine/loop/time.h"
#include "engine/loop/waits.h"

#include <unordered_map>

Task<> RoutineExtensions::TransitionCallback(float time, Callback<void(float progress)> callback,
                                             Callback<void()> onComplete)
{
    for (float elapsed = Time::Delta(); elapsed < time; elapsed += Time::Delta())
    {
        callback(elapsed / time);
        co_await NextFrame();
    }
    callback(1);
    onComplete();
}

static std::unordered_map<const Object*, Task<>> registeredRoutines;

Task<> RoutineRunner::StartRegisteredRoutine(const Object* owner, const Callback<Task<>()>& routine)
{
    StopRegisteredRoutine(owner);
    return registeredRoutines[owner] = routine();
}

bool RoutineRunner::StopRegisteredRoutine(const Object* owner)
{
    auto found = registeredRoutines.extract(owner);
    if (!found || found.mapped().IsDone())
        return false;
    found.mapped().Stop();
    return true;
}
