#pragma once

#include "engine/loop/time.h"
#include "engine/loop/waits.h"

#include <atomic>
#include <optional>

// Work beside the frames: compressing, encrypting, writing files. It runs on one thread of its own, piece after piece
// in the order in which it was asked for.
//
// Such work takes with it whatever it needs: no references, for who asked may be gone by then, and an Object only when
// nobody else has a Ref to it, since those are not counted for threads. It never writes to the log.
namespace Background
{
void Add(std::function<void()> work);
void Finish(); // waits until nothing is left to do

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
Task<std::invoke_result_t<F&>> RunInBackground(F work)
{
    auto job = std::make_shared<BackgroundJob<F>>(std::move(work));
    Background::Add([job] { job->Run(); });
    if (!Time::FollowsSystemClock())
        Background::Finish();
    std::function<bool()> isDone = [job] { return job->isDone.load(); };
    co_await WaitUntil(isDone);
    if (job->error)
        std::rethrow_exception(job->error);
    co_return std::move(*job->result);
}
