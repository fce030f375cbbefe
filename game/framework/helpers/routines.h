#pragma once

#include "engine/core/callback.h"
#include "engine/loop/task.h"

namespace RoutineExtensions
{
// Tells the progress once a frame, at first that of the current frame and at last exactly 1; then the completion. A
// component runs it: Run(RoutineExtensions::TransitionCallback(0.5f, {this, &UI_LerpText::Step}));
Task<> TransitionCallback(float time, Callback<void(float progress)> callback, Callback<void()> onComplete = {});
} // namespace RoutineExtensions

// Routines that belong to an owner instead of a component, one at a time each.
namespace RoutineRunner
{
// Stops the one that the owner has, then starts this one.
Task<> StartRegisteredRoutine(const Object* owner, const Callback<Task<>()>& routine);
bool StopRegisteredRoutine(const Object* owner); // false when none was running
} // namespace RoutineRunner
