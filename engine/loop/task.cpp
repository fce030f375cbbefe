#include "engine/loop/task.h"

#include "engine/loop/guard.h"

#include <algorithm>

static TaskPromiseBase* coroutines = nullptr;

TaskState::~TaskState()
{
    if (status == TaskStatus::Failed && !observed)
        RunGuarded("a task", [this] { std::rethrow_exception(error); });
}

void TaskState::Release()
{
    if (--holders == 0)
        delete this;
}

void TaskState::AddProducer()
{
    ++producers;
    Hold();
}

void TaskState::DropProducer()
{
    // Nobody can finish it any more: those who wait would stand there for ever.
    if (--producers == 0)
        while (status == TaskStatus::Pending && !waiting.empty())
            waiting.back()->promise->handle.destroy();
    Release();
}

void TaskState::Finish(TaskStatus how)
{
    Hold();
    status = how;
    while (!waiting.empty())
    {
        TaskAwaiterBase* awaiter = waiting.front();
        waiting.erase(waiting.begin());
        awaiter->state = nullptr;
        awaiter->promise->handle.resume();
    }
    for (auto& callback : std::exchange(callbacks, {}))
        RunGuarded("the end of a task", callback);
    Release();
}

void TaskState::Fail(std::exception_ptr why)
{
    error = why;
    try
    {
        std::rethrow_exception(why);
    }
    catch (const CancelledError&)
    {
        Finish(TaskStatus::Cancelled);
    }
    catch (...)
    {
        Finish(TaskStatus::Failed);
    }
}

void TaskState::Rethrow()
{
    observed = true;
    if (error)
        std::rethrow_exception(error);
}

void TaskState::WhenDone(std::function<void()> callback)
{
    if (status != TaskStatus::Pending)
        callback();
    else
        callbacks.push_back(std::move(callback));
}

void TaskState::Stop()
{
    if (!coroutine)
        return;
    TaskAwaiterBase* awaiter = coroutine->awaiter;
    if (!awaiter)
    {
        coroutine->stopAtNextWait = true; // it is running right now, and asked for its own end
        return;
    }
    TaskState* awaited = awaiter->state;
    // One holder is the coroutine that works on it, the other the one that waits.
    bool nobodyElseWaits = awaited && awaited->coroutine && awaited->waiting.size() == 1 && awaited->holders <= 2;
    if (nobodyElseWaits)
        awaited->Stop();
    else
        coroutine->handle.destroy();
}

TaskAwaiterBase::~TaskAwaiterBase()
{
    if (state && promise)
        std::erase(state->waiting, this);
}

void TaskAwaiterBase::Suspend(TaskPromiseBase& waiter)
{
    promise = &waiter;
    waiter.awaiter = this;
    state->waiting.push_back(this);
    if (waiter.stopAtNextWait)
        waiter.handle.destroy();
}

void TaskAwaiterBase::Resumed()
{
    if (!promise)
        return;
    promise->awaiter = nullptr;
    if (promise->keepAlive.Raw() && promise->keepAlive->IsDestroyed())
        throw CancelledError();
}

TaskPromiseBase::TaskPromiseBase() : next(coroutines), link(&coroutines)
{
    if (next)
        next->link = &next;
    coroutines = this;
}

TaskPromiseBase::~TaskPromiseBase()
{
    *link = next;
    if (next)
        next->link = link;
    if (state)
    {
        state->coroutine = nullptr;
        state->DropProducer();
    }
}

void TaskPromiseBase::WorkOn(TaskState* newState, std::coroutine_handle<> ownHandle)
{
    handle = ownHandle;
    state = newState;
    state->coroutine = this;
    state->AddProducer();
}

void TaskPromiseBase::unhandled_exception()
{
    state->error = std::current_exception();
}

void TaskPromiseBase::Finished()
{
    state->coroutine = nullptr;
    if (state->error)
        state->Fail(state->error);
    else
        state->Finish(TaskStatus::Succeeded);
}

void TaskPromiseBase::StopAll()
{
    while (coroutines)
        coroutines->handle.destroy();
}

Task<> WhenAll(std::vector<Task<>> tasks)
{
    std::exception_ptr firstError;
    for (const Task<>& task : tasks)
    {
        try
        {
            co_await task;
        }
        catch (...)
        {
            if (!firstError)
                firstError = std::current_exception();
        }
    }
    if (firstError)
        std::rethrow_exception(firstError);
}
