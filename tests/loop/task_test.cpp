/*
 * Tests how tasks, which are coroutines, run on the frame loop: when they start, wait, end, fail
 * and are stopped. A worker writes into a list what its coroutines reach and counts how many
 * workers live, so a test sees both the order of events and whether a task has let go of its
 * object. Frames pass just in the loop's Step and Run, but Stop and the end of a source or a loop
 * take effect at once.
 */
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/task.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"

#include <algorithm>
#include <gtest/gtest.h>

using Steps = std::vector<std::string>;

class Worker : public Object
{
public:
    explicit Worker(Steps& steps) : steps(steps) { ++alive; }
    ~Worker() override { --alive; }
    void Destroy() { MarkDestroyed(); }

    // With 0 frames it doesn't wait at all and is done when the call returns; otherwise "begin"
    // comes at the call and "end" after that many frames.
    Task<int> Count(int frames)
    {
        steps.push_back("begin");
        for (int i = 0; i < frames; ++i)
            co_await NextFrame();
        steps.push_back("end");
        co_return frames;
    }
    Task<> CountTwice()
    {
        co_await Count(2);
        co_await Count(0);
        steps.push_back("both");
    }
    Task<> Break()
    {
        co_await NextFrame();
        throw Error("the safe is empty");
    }
    // Expects to be held in own; the first wait gives the caller time to put it there before Stop
    // is called on it.
    Task<> StopMyself()
    {
        co_await NextFrame();
        own.Stop();
        steps.push_back("still here");
        co_await NextFrame();
        steps.push_back("never");
    }

    Steps& steps;
    Task<> own;
    CompletionSource<> answer;
    static inline int alive = 0;
};

TEST(Task, RunsAtOnceAndFinishedWaitsTakeNoFrame)
{
    FrameLoop loop;
    Steps steps;
    auto worker = New<Worker>(steps);
    Task<> task = worker->CountTwice();
    EXPECT_EQ(steps, Steps{"begin"});
    loop.Run(1 / 60.0);
    EXPECT_FALSE(task.IsDone());
    // Count(2) ends in this frame, and Count(0) has nothing to wait for, so "end", "begin", "end"
    // and "both" come in one go.
    loop.Run(1 / 60.0);
    EXPECT_TRUE(task.IsDone());
    EXPECT_EQ(steps, (Steps{"begin", "end", "begin", "end", "both"}));
}

TEST(Task, KeepsItsObjectUntilItEnds)
{
    FrameLoop loop;
    Steps steps;
    // The Ref made here dies with the statement, so from then on just the coroutine keeps the
    // worker. It lets go at its end, though the task is still held for its result.
    Task<int> task = New<Worker>(steps)->Count(1);
    EXPECT_EQ(Worker::alive, 1);
    loop.Step(0.1);
    EXPECT_EQ(Worker::alive, 0);
    EXPECT_EQ(task.Result(), 1);
}

TEST(Task, EndsWithItsDestroyedObject)
{
    FrameLoop loop;
    Log::Capture log;
    Steps steps;
    auto worker = New<Worker>(steps);
    Task<> task = worker->CountTwice();
    worker->Destroy();
    loop.Run(0.2);
    EXPECT_EQ(steps, Steps{"begin"});
    EXPECT_EQ(task.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(log.Text(), "");
}

TEST(Task, AnErrorReachesTheWaiterOrTheLog)
{
    FrameLoop loop;
    Steps steps;
    auto worker = New<Worker>(steps);
    Log::Capture log;
    // Two tasks fail in the same way, but one error is logged: that of the forgotten one, which
    // nobody awaits.
    worker->Break().Forget();
    Task<> seen = worker->Break();
    auto waiter = [](Task<> task) -> Task<std::string>
    {
        try
        {
            co_await task;
        }
        catch (const Error& error)
        {
            co_return error.what();
        }
        co_return "";
    };
    Task<std::string> caught = waiter(seen);
    loop.Step(0.1);
    EXPECT_EQ(caught.Result(), "the safe is empty");
    EXPECT_EQ(log.Count(Severity::Error), 1);
    EXPECT_TRUE(log.Has(Severity::Error, "Unhandled error in a task of Worker: the safe is empty"));
}

TEST(Task, RunsAsLongAsSomebodyHoldsItOrToItsEndOnceForgotten)
{
    FrameLoop loop;
    Steps steps;
    auto worker = New<Worker>(steps);
    std::optional<Task<int>> held = worker->Count(1), other = held;
    held.reset();
    loop.Step(0.1);
    EXPECT_EQ(other->Result(), 1);

    // The first holder to let go changed nothing; here the last one does, and the task stops
    // before its "end". The forgotten task needs no holder, so the one "end" below is its own.
    other = worker->Count(1);
    other.reset();
    worker->Count(2).Forget();
    steps.clear();
    loop.Run(0.2);
    EXPECT_EQ(steps, Steps{"end"});
    worker = nullptr;
    EXPECT_EQ(Worker::alive, 0);
}

TEST(Task, StopTakesAlongWhatOnlyItHeld)
{
    using Ways = std::vector<std::function<Task<>(Ref<Worker>)>>;
    // Three ways to hold the inner tasks: in the awaiting expression, in locals of which one isn't
    // awaited yet, and in WhenAll. The worker is a parameter and not a capture, for a coroutine
    // keeps its parameters in its own frame, while captures live in the lambda.
    const Ways ways = {
        [](Ref<Worker> worker) -> Task<> { co_await worker->Count(1); },
        [](Ref<Worker> worker) -> Task<>
        {
            Task<int> first = worker->Count(1), second = worker->Count(1);
            co_await first;
            co_await second;
        },
        [](Ref<Worker> worker) -> Task<>
        {
            std::vector<Task<int>> counts;
            for (int frames : {1, 2})
                counts.push_back(worker->Count(frames));
            co_await WhenAll(std::move(counts));
        },
    };
    FrameLoop loop;
    Log::Capture log;
    for (const auto& way : ways)
    {
        Steps steps;
        Task<> task = way(New<Worker>(steps));
        Task<> waiting = [](Task<> task) -> Task<> { co_await task; }(task);
        EXPECT_EQ(Worker::alive, 1);
        // Needs no frame: the counts, and with them the last Refs to the worker, are gone before
        // the next line, and whoever awaits the task is cancelled too.
        task.Stop();
        EXPECT_EQ(Worker::alive, 0);
        EXPECT_EQ(waiting.Status(), TaskStatus::Cancelled);
        EXPECT_THROW(task.Result(), CancelledError);
        loop.Run(0.2);
        EXPECT_EQ(std::ranges::count(steps, "end"), 0);
    }
    EXPECT_EQ(log.Text(), "");

    Steps steps;
    auto worker = New<Worker>(steps);
    Task<int> forgotten = worker->Count(1);
    forgotten.Forget();
    Task<> waiting = [](Task<int> task) -> Task<> { co_await task; }(std::move(forgotten));
    // The count was forgotten before it was awaited, so it runs on to its "end" when its waiter
    // stops.
    waiting.Stop();
    loop.Run(0.2);
    EXPECT_EQ(steps, (Steps{"begin", "end"}));
}

TEST(Task, StoppedWhileItRunsItEndsAtItsNextWait)
{
    FrameLoop loop;
    Steps steps;
    auto worker = New<Worker>(steps);
    worker->own = worker->StopMyself();
    loop.Run(0.2);
    EXPECT_EQ(steps, Steps{"still here"});

    // A wait that is over already ends it as well.
    steps.clear();
    auto stopAndAwaitNothing = [](Ref<Worker> worker) -> Task<>
    {
        co_await NextFrame();
        worker->own.Stop();
        // Count(0) still writes "begin" and "end", but own is stopped, so the coroutine ends at
        // this wait.
        co_await worker->Count(0);
        worker->steps.push_back("never");
    };
    worker->own = stopAndAwaitNothing(worker);
    loop.Run(0.2);
    EXPECT_EQ(steps, (Steps{"begin", "end"}));
    worker = nullptr;
    EXPECT_EQ(Worker::alive, 0);
}

TEST(Task, AStoppedOneDoesNotGoOnWhenWhatItAwaitsEndsInThatMoment)
{
    FrameLoop loop;
    Steps steps;
    auto worker = New<Worker>(steps);
    auto stopOuter = [](Ref<Worker> worker) -> Task<>
    {
        co_await NextFrame();
        // Stops outer, which holds this very coroutine. This one still runs to its end and writes
        // "inner", but that doesn't resume outer.
        worker->own.Stop();
        worker->steps.push_back("inner");
    };
    auto outer = [stopOuter](Ref<Worker> worker) -> Task<>
    {
        Task<> inner = stopOuter(worker);
        co_await inner;
        worker->steps.push_back("never");
    };
    worker->own = outer(worker);
    loop.Run(0.2);
    EXPECT_EQ(steps, Steps{"inner"});
}

TEST(Task, AReplacedSourceFreesThoseWhoWait)
{
    FrameLoop loop;
    Steps steps;
    {
        auto worker = New<Worker>(steps);
        auto wait = [](Ref<Worker> worker) -> Task<> { co_await worker->answer.GetTask(); };
        // A circle: the coroutine holds the worker, the worker holds the source, and the coroutine
        // waits for that source. Replacing the source breaks it.
        wait(worker).Forget();
        worker->answer = CompletionSource<>();
    }
    EXPECT_EQ(Worker::alive, 0);
}

TEST(Task, AClosingLoopFreesWhatStillWaits)
{
    Steps steps;
    {
        FrameLoop loop;
        New<Worker>(steps)->CountTwice().Forget();
        EXPECT_EQ(Worker::alive, 1);
    }
    EXPECT_EQ(Worker::alive, 0);
}

TEST(Waits, FollowTheirClockAndTheirToken)
{
    FrameLoop loop;
    Time::SetScale(0.5f);
    Task<> game = Delay(1), real = RealDelay(1), none = Delay(0);
    CancelSource cancel;
    Task<> cancelled = Delay(100, cancel.Token());
    loop.Step(0.25);
    EXPECT_TRUE(none.IsDone());
    // That makes 1 second in all, which is 0.5 on the game's clock at half speed; the next second
    // brings it to 1.
    loop.Run(0.75);
    EXPECT_TRUE(real.IsDone());
    EXPECT_FALSE(game.IsDone());
    loop.Run(1);
    EXPECT_TRUE(game.IsDone());
    cancel.Cancel();
    loop.Step(0);
    EXPECT_THROW(cancelled.Result(), CancelledError);
}

TEST(Waits, AConditionIsAskedNoMoreOnceNobodyWaits)
{
    FrameLoop loop;
    int asked = 0;
    auto wait = [&]() -> Task<>
    {
        std::function<bool()> isDone = [&] { return ++asked > 10; };
        co_await WaitUntil(isDone);
    };
    Task<> first = wait();
    // Stopped within the very phase in which the condition would be asked.
    auto stopFirst = [&]() -> Task<>
    {
        co_await NextFrame();
        first.Stop();
    };
    loop.Step(0.1);
    EXPECT_EQ(asked, 1);
    first.Stop();
    loop.Step(0.1);
    EXPECT_EQ(asked, 1);

    // Started before the wait, it also resumes before the condition is asked, so asked stays at 1.
    Task<> stopping = stopFirst();
    first = wait();
    loop.Run(0.2);
    EXPECT_EQ(asked, 1);
}

TEST(Waits, WhenAllKeepsTheOrderAndWaitsForTheRest)
{
    FrameLoop loop;
    Steps steps;
    auto worker = New<Worker>(steps);
    auto all = WhenAll(std::vector{worker->Count(3), worker->Count(1)});
    auto failing = WhenAll(std::vector{worker->Break(), Delay(0.5)});
    loop.Run(0.1);
    EXPECT_EQ(all.Result(), (std::vector{3, 1}));
    // Break has failed after one frame, but WhenAll holds the error back until the delay of 0.5 is
    // over.
    EXPECT_FALSE(failing.IsDone());
    loop.Run(0.5);
    EXPECT_THROW(failing.Result(), Error);
}

TEST(FrameLoop, OnePhaseAfterTheOtherAndErrorsEndOneCall)
{
    FrameLoop loop;
    Steps steps;
    Log::Capture log;
    auto say = [&](const char* text) { return [&steps, text] { steps.push_back(text); }; };
    loop.Add(Phase::LateUpdate, say("late"));
    loop.Add(Phase::Update, [] { throw Error("x"); });
    loop.Add(Phase::Update, say("update"));
    loop.Add(Phase::FixedStep, say("fixed"));
    auto sayAtTheEnd = [&]() -> Task<>
    {
        co_await EndOfFrame();
        steps.push_back("end");
    };
    sayAtTheEnd().Forget();
    // 0.04 seconds hold two fixed steps, and 0 none. The throwing call stays in the loop, so both
    // steps log an error, and what was added behind it is still called.
    loop.Step(0.04);
    EXPECT_EQ(steps, (Steps{"fixed", "fixed", "update", "late", "end"}));
    steps.clear();
    loop.Step(0);
    EXPECT_EQ(steps, (Steps{"update", "late"}));
    EXPECT_EQ(log.Count(Severity::Error), 2);
}
