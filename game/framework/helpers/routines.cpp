/*
 * Steps timed transitions frame by frame and lets each owner have one registered routine at a
 * time. A start first stops the owner's old routine and enters a numbered record, then runs the
 * new one's first steps and stores its task afterwards. As those steps may themselves start or
 * stop a routine for the owner, the number shows whether the record is still theirs.
 */
#include "game/framework/helpers/routines.h"

#include "engine/loop/time.h"
#include "engine/loop/waits.h"

#include <optional>
#include <unordered_map>

Task<> RoutineExtensions::TransitionCallback(float time, Callback<void(float progress)> callback,
                                             Callback<void()> onComplete)
{
    // A time no longer than the current frame's delta, zero included, skips the loop, so nothing
    // is divided by zero.
    for (float elapsed = Time::Delta(); elapsed < time; elapsed += Time::Delta())
    {
        callback(elapsed / time);
        co_await NextFrame();
    }
    callback(1);
    onComplete();
}

struct RegisteredRoutine
{
    int number;
    std::optional<Task<>> task; // none during its first steps
};
static std::unordered_map<const Object*, RegisteredRoutine> registeredRoutines;
static int startedRoutines = 0;

Task<> RoutineRunner::StartRegisteredRoutine(const Object* owner, const Callback<Task<>()>& routine)
{
    StopRegisteredRoutine(owner);
    // Finished tasks of other owners stay in the map until some start clears them here.
    std::erase_if(registeredRoutines,
                  [](const auto& entry) { return entry.second.task && entry.second.task->IsDone(); });
    const int number = ++startedRoutines;
    // The entry must stand before routine() runs, or a stop from its first steps would find
    // nothing to take out.
    registeredRoutines[owner] = {number, {}};
    Task<> task = routine();
    auto registered = registeredRoutines.find(owner);
    // If routine 5 starts routine 6 for the same owner in its first steps, the entry now holds 6,
    // and 5 is stopped.
    if (registered != registeredRoutines.end() && registered->second.number == number)
        registered->second.task = task;
    else
        task.Stop(); // its first steps have stopped it, or started another one
    return task;
}

bool RoutineRunner::StopRegisteredRoutine(const Object* owner)
{
    auto found = registeredRoutines.extract(owner);
    if (!found)
        return false;
    std::optional<Task<>>& task = found.mapped().task;
    // Taking out the entry is enough here: the start that is still under way misses it and stops
    // the task itself.
    if (!task)
        return true;
    bool wasRunning = !task->IsDone();
    task->Stop();
    return wasRunning;
}
