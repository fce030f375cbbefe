/*
 * Tests of work done on other threads: an error thrown there is logged on the thread of the frame
 * loop, a job that hangs on one drive doesn't hold up the other, and a job gives up what it
 * captured once it has run. Finish waits for what was added, and the loop's Step then passes on
 * the outcome.
 */
#include "engine/loop/background.h"

#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"

#include <future>
#include <gtest/gtest.h>
#include <thread>

static std::thread::id heardOn;

// A listener of the log, as reports have one, isn't made for two threads.
TEST(Background, WhatItThrowsIsLoggedOnceByTheFrameLoop)
{
    FrameLoop loop;
    Log::Capture log;
    Log::SetListener([](std::string_view) { heardOn = std::this_thread::get_id(); });
    for (const char* reason : {"no room", "no room", "no folder"})
    {
        Background::Add([reason] { throw Error(reason); });
        Background::Finish();
        loop.Step(0.1);
    }
    Log::SetListener(nullptr);
    EXPECT_TRUE(log.Has(Severity::Error, "no room"));
    EXPECT_TRUE(log.Has(Severity::Error, "no folder"));
    // Three throws make two errors: the second "no room" adds none.
    EXPECT_EQ(log.Count(Severity::Error), 2);
    EXPECT_EQ(heardOn, std::this_thread::get_id());
}

TEST(Background, NothingWaitsForADriveThatHangs)
{
    std::promise<void> answer;
    auto touch = [drive = answer.get_future().share()] { drive.wait(); };
    Background::Add(touch, Background::Drive::Others);
    std::atomic<bool> isSaved = false;
    Background::Add([&] { isSaved = true; });
    Background::Finish();
    EXPECT_TRUE(isSaved);
    // Without this the touch would wait on, and so would the Finish below.
    answer.set_value();
    Background::Finish(Background::Drive::Others);
}

TEST(Background, WorkIsGoneOnceItIsDone)
{
    FrameLoop loop;
    auto held = std::make_shared<int>(7);
    std::weak_ptr<int> seen = held;
    auto work = [held = std::move(held)] { return *held; };
    Task<int> task = RunInBackground(std::move(work));
    EXPECT_TRUE(seen.expired());
    loop.Step(0.1);
    EXPECT_EQ(task.Result(), 7);
}
