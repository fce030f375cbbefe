#pragma once

#include "engine/loop/time.h"
#include "engine/loop/waits.h"

#include <atomic>
#include <optional>

// Work beside the frames: compressing, encrypting, writing files. It runs on a thread of its own, piece after piece in
// the order in which it was asked for.
//
// Such work takes with it whatever it needs: no references, for who asked may be gone by then, and an Object only when
// nobody else has a Ref to it, since those are not counted for threads. It never writes to the log.
namespace Background
{
// A drive of another computer holds whoever touches it for as long as that computer is away. What may wait for one has
// a thread to itself: nothing else stands behind it.
enum class Drive
{
    Own,
    Others
};

void Add(std::function<void()> work, Drive drive = Drive::Own);
void Finish(Drive drive = Drive::Own); // waits until nothing is left to do there

// What pieces of work threw. The frame loop does this in every frame; the same error is logged once.
void LogErrors();
} // namespace Background

template <class F>
struct BackgroundJob
{
    explicit BackgroundJob(F work) : work(std::move(work)) {}
    void Run()
    {
        try
        {
            result.emplace((*work)());
        }
        catch (...)
        {
            error = std::current_exception();
        }
        work.reset(); // with what it holds, before anybody goes on
        isDone = true;
    }

    std::optional<F> work;
    std::optional<std::invoke_result_t<F&>> result;
    std::exception_ptr error;
    std::atomic<bool> isDone = false;
};

// What the work returns or throws, on a later frame. On a test's own clock no frame passes while it runs.
template <class F>
Task<std::invoke_result_t<F&>> RunInBackground(F work, Background::Drive drive = Background::Drive::Own)
{
    auto job = std::make_shared<BackgroundJob<F>>(std::move(work));
    Background::Add([job] { job->Run(); }, drive);
    if (!Time::FollowsSystemClock())
        Background::Finish(drive);
    std::function<bool()> isDone = [job] { return job->isDone.load(); };
    co_await WaitUntil(isDone);
    if (job->error)
        std::rethrow_exception(job->error);
    co_return std::move(*job->result);
}
