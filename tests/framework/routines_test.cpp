/*
 * Checks a timed transition that reports its progress, and the runner that allows each owner one
 * registered routine at a time. The watchman writes "(" when a routine begins and ")" a frame
 * later, so an unmatched "(" stands for a routine that was stopped. A routine's first steps run
 * inside the call that starts it, and the tests rely on this to replace or stop one while it is
 * still starting.
 */
#include "engine/loop/frame_loop.h"
#include "engine/loop/waits.h"
#include "game/framework/helpers/routines.h"

#include <gtest/gtest.h>

TEST(Routines, TellTheProgressUpToExactlyOne)
{
    FrameLoop loop;
    std::vector<float> told;
    int completed = 0;
    auto run = [&](float time)
    {
        told.clear();
        return RoutineExtensions::TransitionCallback(
            time, [&](float progress) { told.push_back(progress); }, [&] { ++completed; });
    };
    // A transition counts the current frame's time at once, so this step makes its first report
    // 0.25.
    loop.Step(0.25);
    Task<> fade = run(1);
    EXPECT_EQ(told, std::vector<float>{0.25f});
    // More steps than the fade needs, to show that nothing is reported after 1 and that completion
    // comes once.
    for (int i = 0; i < 5; ++i)
        loop.Step(0.25);
    EXPECT_EQ(told, (std::vector<float>{0.25f, 0.5f, 0.75f, 1}));
    EXPECT_EQ(completed, 1);

    // Without a duration, the single report of 1 and the completion both happen within the call.
    EXPECT_TRUE(run(0).IsDone());
    EXPECT_EQ(told, std::vector<float>{1});
    EXPECT_EQ(completed, 2);
}

class Watchman : public Object
{
public:
    Task<> Watch()
    {
        rounds += "(";
        co_await NextFrame();
        rounds += ")";
    }
    // Starts another routine for the same owner before its own first steps are over. The counter
    // stops the nesting after one restart.
    Task<> WatchTwice()
    {
        if (restarts-- > 0)
            RoutineRunner::StartRegisteredRoutine(this, {this, &Watchman::WatchTwice}).Forget();
        return Watch();
    }
    // Stops its own registration while still starting, so the watch that follows opens but must
    // not close.
    Task<> GoHome()
    {
        RoutineRunner::StopRegisteredRoutine(this);
        return Watch();
    }
    std::string rounds;
    int restarts = 1;
};

TEST(Routines, AnOwnerHasOneAtATime)
{
    FrameLoop loop;
    auto first = New<Watchman>(), second = New<Watchman>();
    auto start = [](const Ref<Watchman>& watchman) {
        RoutineRunner::StartRegisteredRoutine(watchman.Get(), {watchman.Get(), &Watchman::Watch}).Forget();
    };
    start(first);
    start(second);
    start(first);
    loop.Run(0.1);
    // The second start stopped the first routine, which left its "(" open. The other owner's
    // routine is not affected.
    EXPECT_EQ(first->rounds, "(()");
    EXPECT_EQ(second->rounds, "()");
    // The routine has already ended by itself, so there is nothing left to stop.
    EXPECT_FALSE(RoutineRunner::StopRegisteredRoutine(first.Get()));

    start(first);
    EXPECT_TRUE(RoutineRunner::StopRegisteredRoutine(first.Get()));
    loop.Run(0.1);
    EXPECT_EQ(first->rounds, "(()(");
}

TEST(Routines, TheFirstStepsMayStartAnotherOneOrStop)
{
    FrameLoop loop;
    auto watchman = New<Watchman>();
    RoutineRunner::StartRegisteredRoutine(watchman.Get(), {watchman.Get(), &Watchman::WatchTwice}).Forget();
    loop.Run(0.1);
    EXPECT_EQ(watchman->rounds, "(()");

    watchman->rounds.clear();
    RoutineRunner::StartRegisteredRoutine(watchman.Get(), {watchman.Get(), &Watchman::GoHome}).Forget();
    loop.Run(0.1);
    EXPECT_EQ(watchman->rounds, "(");
    EXPECT_FALSE(RoutineRunner::StopRegisteredRoutine(watchman.Get()));
}
