/*
 * Makes waits out of polls: each call gives the frame loop a closure that finishes a
 * CompletionSource, and hands out the task of that source. The closure's own copy of the source
 * keeps the task pending after WaitIn has returned.
 */
#include "engine/loop/waits.h"

#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"

static Task<> WaitIn(Phase phase, std::function<bool()> condition, CancelToken token)
{
    CompletionSource<> source;
    FrameLoop::Current().Poll(phase,
                              [source, token, condition = std::move(condition)]() mutable
                              {
                                  if (!source.IsHeld())
                                      return true; // whoever waited is gone, perhaps with what the condition looks at
                                  try
                                  {
                                      // A cancelled token wins over a condition that is met in the
                                      // same frame; the condition isn't even asked.
                                      if (token.IsCancelled())
                                          source.TryCancel();
                                      else if (!condition || condition())
                                          source.TrySet();
                                  }
                                  catch (...)
                                  {
                                      source.TryFail(std::current_exception());
                                  }
                                  return source.IsDone();
                              });
    return source.GetTask();
}

Task<> NextFrame(CancelToken token)
{
    return WaitIn(Phase::Tasks, {}, token);
}
Task<> EndOfFrame()
{
    return WaitIn(Phase::EndOfFrame, {}, {});
}

Task<> Delay(double seconds, CancelToken token)
{
    // The billionth of a second covers rounding: sixty frames of a sixtieth may add up to just
    // under 1, and Delay(1) would then take a frame more.
    return WaitIn(
        Phase::Tasks, [end = Time::Now() + seconds] { return Time::Now() >= end - 1e-9; }, token);
}

Task<> RealDelay(double seconds, CancelToken token)
{
    return WaitIn(
        Phase::Tasks, [end = Time::Unscaled() + seconds] { return Time::Unscaled() >= end - 1e-9; }, token);
}

Task<> WaitUntil(std::function<bool()> condition, CancelToken token)
{
    return WaitIn(Phase::Tasks, std::move(condition), token);
}
