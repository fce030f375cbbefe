/*
 * Checks AsyncResult, which ends once, with a value or an error, and tells its subscribers.
 * Subscribe writes down what each kind of subscriber hears, and Told hands that over and empties
 * it, so each comparison covers only what came since the last. Later tests turn results into tasks
 * and tasks into results, and await them in a coroutine.
 */
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/waits.h"
#include "game/framework/helpers/async_result.h"

#include <gtest/gtest.h>

class AsyncResults : public testing::Test
{
protected:
    void Subscribe(const AsyncResult<int>& result)
    {
        result.OnError([this](const std::string& error) { told += "error " + error + ";"; });
        result.OnSuccessResult([this](const int& value) { told += "value " + std::to_string(value) + ";"; });
        result.OnComplete([this] { told += "end;"; });
    }
    std::string Told() { return std::exchange(told, {}); }

    FrameLoop loop;
    std::string told;
};

// Whoever subscribed before the end hears OnComplete first and then the value or error. Whoever
// comes later is told at once, in the order of subscribing, hence "value 5;end;".
TEST_F(AsyncResults, EndOnceAndTellEverybody)
{
    AsyncResult<int> bought, failed;
    Subscribe(bought);
    Subscribe(failed);
    auto basket = std::make_shared<int>();
    bought.OnComplete([&, basket] { EXPECT_FALSE(bought.Completed()) << "not before all have been told"; });
    bought.Complete(5);
    // The subscriber held a second reference to the basket; the count of 1 shows that it was let
    // go after the round.
    EXPECT_EQ(basket.use_count(), 1) << "nobody is told twice, so nothing is kept for it";
    bought.Complete(6);
    bought.FailWithError("too late");
    EXPECT_EQ(Told(), "end;value 5;");
    Subscribe(bought);
    EXPECT_EQ(Told(), "value 5;end;");

    // A failure may carry a value too, and Result gives it back.
    failed.FailWithError("no money", 3);
    EXPECT_EQ(Told(), "end;error no money;");
    EXPECT_EQ(failed.Result(), 3);
    Subscribe(failed);
    EXPECT_EQ(Told(), "error no money;end;");
}

TEST_F(AsyncResults, ASubscriberWithAnErrorDisturbsNobody)
{
    Log::Capture log;
    for (bool fromTask : {false, true})
    {
        CompletionSource<int> source;
        auto result = fromTask ? AsyncResult<int>::FromTask(source.GetTask()) : AsyncResult<int>();
        result.OnComplete([&] { told += "once;"; });
        result.OnComplete([] { throw Error("a torn receipt"); });
        result.OnSuccessResult([](const int&) { throw Error("an empty box"); });
        Subscribe(result);
        // Both ways have to end the same: through the task's source, or directly. The comma gives
        // both branches a bool.
        fromTask ? source.TrySet(5) : (result.Complete(5), true);
        EXPECT_EQ(Told(), "once;end;value 5;");
        EXPECT_TRUE(result.Completed());
        // An error thrown by a subscriber is logged and doesn't turn the success into a failure.
        EXPECT_FALSE(result.HadError());
    }
    // Two subscribers throw in each of the two rounds.
    EXPECT_EQ(log.Count(Severity::Error), 4);
}

// The first subscriber ends the result again, which is ignored, and the second destroys it in the
// middle of the round. Those who subscribed after them must still be told, with the first value.
TEST_F(AsyncResults, ASubscriberMayEndItAgainOrLetItGo)
{
    auto result = std::make_unique<AsyncResult<int>>();
    result->OnComplete([&] { result->Complete(9); });
    result->OnComplete([&] { result = nullptr; });
    Subscribe(*result);
    result->Complete(5);
    EXPECT_EQ(Told(), "end;value 5;");
}

TEST_F(AsyncResults, AreTasksToo)
{
    AsyncResult<int> bought, failed, broken;
    Task<int> early = bought.GetTask();
    bought.Complete(5);
    EXPECT_EQ(early.Result(), 5);
    EXPECT_EQ(bought.GetTask().Result(), 5);

    failed.FailWithError("no money");
    EXPECT_THROW(failed.GetTask().Result(), InvalidOperationError);

    auto why = std::make_exception_ptr(KeyNotFoundError("no such shop"));
    // The first call throws the error on to its caller as well as storing it; the second finds the
    // result ended and does nothing. The task keeps the type of the error.
    EXPECT_THROW(broken.FailWithException(why), KeyNotFoundError);
    EXPECT_NO_THROW(broken.FailWithException(why)) << "it has ended already";
    EXPECT_EQ(broken.Error(), "no such shop");
    EXPECT_THROW(broken.GetTask().Result(), KeyNotFoundError);
}

TEST_F(AsyncResults, FollowATask)
{
    Log::Capture log;
    CompletionSource<int> bought, failed;
    auto result = AsyncResult<int>::FromTask(bought.GetTask());
    EXPECT_FALSE(result.Completed());
    bought.TrySet(5);
    EXPECT_EQ(result.Result(), 5);
    EXPECT_EQ(log.Errors(), "");

    result = AsyncResult<int>::FromTask(failed.GetTask());
    failed.TryFail("the shop is closed");
    EXPECT_EQ(result.Error(), "the shop is closed");
    EXPECT_TRUE(log.Has(Severity::Error, "the shop is closed"));
}

static Task<int> WaitForever()
{
    co_await Delay(1e9);
    co_return 5;
}

TEST_F(AsyncResults, EndWhenTheirTaskIsStopped)
{
    Task<int> task = WaitForever();
    auto result = AsyncResult<int>::FromTask(task);
    Subscribe(result);
    loop.Run(1);
    EXPECT_FALSE(result.Completed());
    task.Stop();
    EXPECT_EQ(Told(), "end;error The task was stopped;");
    EXPECT_THROW(result.GetTask().Result(), InvalidOperationError);
}

// Taken by value: the copies share their outcome with the caller's results and live as long as the
// coroutine waits.
static Task<int> Add(AsyncResult<int> a, AsyncResult<int> b)
{
    int sum = co_await a;
    sum += co_await b;
    co_return sum;
}

TEST_F(AsyncResults, CanBeAwaitedWhateverTheOutcome)
{
    AsyncResult<int> bought, failed;
    Task<int> sum = Add(bought, failed);
    // Subscribers are told before the waiting coroutine goes on.
    bought.OnComplete([&] { EXPECT_FALSE(sum.IsDone()); });
    // Awaiting a failed result doesn't throw but gives the value it failed with, so the sum is 5 +
    // 2. It can't be done yet, because Add waits for bought first.
    failed.FailWithError("no money", 2);
    EXPECT_FALSE(sum.IsDone());
    bought.Complete(5);
    EXPECT_EQ(sum.Result(), 7);
}
