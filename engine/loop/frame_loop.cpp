/*
 * Drives the game frame by frame: a step advances the time, runs input, then as many fixed steps
 * as are due, then the remaining phases in the order of their enum. Each phase calls its callbacks
 * first and then asks its waits whether they are done. There is one loop at a time, which others
 * reach through Current.
 */
#include "engine/loop/frame_loop.h"

#include "engine/core/errors.h"
#include "engine/loop/background.h"
#include "engine/loop/guard.h"
#include "engine/loop/task.h"
#include "engine/loop/time.h"

#include <algorithm>

static FrameLoop* current = nullptr;

FrameLoop::FrameLoop()
{
    if (current)
        throw InvalidOperationError("There is a frame loop already");
    current = this;
    Time::Reset();
}

FrameLoop::~FrameLoop()
{
    // Before current is cleared, so that Current still works for whatever runs while the tasks
    // stop.
    TaskPromiseBase::StopAll();
    current = nullptr;
}

FrameLoop& FrameLoop::Current()
{
    if (!current)
        throw InvalidOperationError("There is no frame loop");
    return *current;
}

void FrameLoop::Add(Phase phase, Callback<void()> callback)
{
    callbacks[size_t(phase)].push_back(std::move(callback));
}

void FrameLoop::Remove(Phase phase, const Callback<void()>& callback)
{
    auto& list = callbacks[size_t(phase)];
    auto found = std::find(list.begin(), list.end(), callback);
    if (found != list.end())
        *found = nullptr; // the list may be running; RunPhase clears it
}

void FrameLoop::Poll(Phase phase, std::function<bool()> isDone)
{
    polled[size_t(phase)].push_back({std::move(isDone), Time::Frame()});
}

void FrameLoop::Step(double realSeconds, int framesToCome)
{
    Time::Advance(realSeconds, framesToCome);
    RunPhase(Phase::Input);

    fixedTimeOwed = std::min(fixedTimeOwed + Time::Delta(), 0.25); // a long stall is not caught up with
    // What is left over carries on to the next frame. With a fixed step of 0.02 s, a stall of 3 s
    // gives 12 steps and leaves 0.01 s.
    for (; fixedTimeOwed >= Time::FixedStep(); fixedTimeOwed -= Time::FixedStep())
        RunPhase(Phase::FixedStep);

    for (int phase = int(Phase::Update); phase < int(Phase::Count); ++phase)
        RunPhase(Phase(phase));
}

void FrameLoop::Run(double realSeconds)
{
    constexpr double frame = 1.0 / 60;
    // Half a frame of tolerance absorbs rounding: 1 s gives 60 steps, and 0.02 s gives one.
    for (; realSeconds > frame * 0.5; realSeconds -= frame)
        Step(frame);
}

void FrameLoop::RunPhase(Phase phase)
{
    if (phase == Phase::Tasks)
        Background::LogErrors();

    auto& list = callbacks[size_t(phase)];
    for (size_t i = 0; i < list.size(); ++i)
    {
        // A copy, since the callback may add to the list, which can move its elements, or remove
        // itself. The size is read anew each time, so callbacks added to this phase meanwhile
        // still run in this round.
        auto callback = list[i];
        RunGuarded("a frame callback", [&] { callback(); });
    }
    std::erase_if(list, [](const auto& callback) { return !callback; });

    // What is added meanwhile waits for the phase to come round; a wait in the Tasks phase always takes a frame.
    auto& waiting = polled[size_t(phase)];
    if (waiting.empty())
        return;
    // Taken out first, so that a condition which adds another wait doesn't disturb the loop.
    std::vector<PolledCondition> running = std::exchange(waiting, {}), kept;
    for (PolledCondition& condition : running)
    {
        bool isDone = false;
        // When RunGuarded returns false the wait counts as done and is dropped instead of being
        // asked again every frame. The left side runs first, so isDone on the right already holds
        // the answer.
        if (condition.addedInFrame != Time::Frame() || phase != Phase::Tasks)
            isDone = !RunGuarded("a wait", [&] { isDone = condition.isDone(); }) || isDone;
        if (!isDone)
            kept.push_back(std::move(condition));
    }
    // Older waits stay ahead of those added during the loop.
    kept.insert(kept.end(), std::make_move_iterator(waiting.begin()), std::make_move_iterator(waiting.end()));
    waiting = std::move(kept);
}
