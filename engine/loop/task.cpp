/*
 * Carries a task from the start of its coroutine to the waking of those who wait. A co_await
 * enters an awaiter in the state's waiting list, and Finish resumes the entries one by one. An
 * error is kept by unhandled_exception, delivered by Finished and thrown again by Rethrow. When
 * only producers hold a state, it stops its coroutine, whose frame takes its awaiter along and so
 * lets go of the next task. Counts and lists have no locks: all this belongs on one thread.
 */
#include "engine/loop/task.h"

#include "engine/loop/guard.h"

#include <algorithm>

static TaskPromiseBase* coroutines = nullptr;

TaskState::~TaskState()
{
    LogUnseenError();
}

void TaskState::LogUnseenError()
{
    // Marked as seen before it is logged, so that the destructor doesn't repeat what Fail has
    // logged for a forgotten task.
    if (status != TaskStatus::Failed || std::exchange(isErrorSeen, true))
        return;
    std::string what = failedObject.empty() ? "a task" : "a task of " + failedObject;
    RunGuarded(what.c_str(), [this] { std::rethrow_exception(error); });
}

void TaskState::RemoveReference()
{
    // Stop may destroy the coroutine, whose promise gives up its own reference and so deletes this
    // state: touch nothing after it.
    if (--references == 0)
        delete this;
    else if (!IsHeld() && !isForgotten)
        Stop();
}

void TaskState::AddProducer()
{
    ++producers;
    AddReference();
}

void TaskState::RemoveProducer()
{
    if (--producers == 0 && status == TaskStatus::Pending)
    {
        // Nobody can finish it any more: those who wait would stand there for ever.
        status = TaskStatus::Cancelled;
        // Each destroyed frame takes its awaiter out of the list, which ends the loop. The
        // reference given up below keeps the state alive until then.
        while (!waiting.empty())
            waiting.back()->waiter->Destroy();
    }
    RemoveReference();
}

void TaskState::Finish(TaskStatus how)
{
    // A resumed waiter may let go of the last task, so the state holds itself until the list is
    // empty.
    AddReference();
    status = how;
    while (!waiting.empty())
    {
        TaskAwaiterBase* awaiter = waiting.front();
        waiting.erase(waiting.begin());
        awaiter->waiter->handle.resume();
    }
    RemoveReference();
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
        if (isForgotten)
            LogUnseenError();
    }
}

void TaskState::Rethrow()
{
    isErrorSeen = true;
    if (error)
        std::rethrow_exception(error);
    if (status == TaskStatus::Cancelled)
        throw CancelledError();
}

void TaskState::Stop()
{
    if (coroutine)
        coroutine->Stop();
}

void TaskState::SetOwner(Object& owner)
{
    if (coroutine && !coroutine->owner.Raw())
        coroutine->owner = Ref<Object>(&owner);
    else if (status == TaskStatus::Failed && failedObject.empty())
        failedObject = owner.NameForLog();
}

TaskAwaiterBase::TaskAwaiterBase(TaskState* awaited) : state(awaited)
{
    if (state)
        state->AddReference();
}

TaskAwaiterBase::~TaskAwaiterBase()
{
    if (!state)
        return;
    std::erase(state->waiting, this);
    state->RemoveReference();
}

bool TaskAwaiterBase::Suspend(TaskPromiseBase& coroutine)
{
    // This awaiter lies in the frame that Destroy frees, so nothing of it may be touched
    // afterwards; true gives control back to whoever started or resumed the coroutine.
    if (coroutine.isStopped)
    {
        coroutine.Destroy();
        return true;
    }
    if (!state || state->status != TaskStatus::Pending)
        return false;
    waiter = &coroutine;
    waiter->isSuspended = true;
    state->waiting.push_back(this);
    return true;
}

void TaskAwaiterBase::Resumed()
{
    if (!waiter)
        return;
    waiter->isSuspended = false;
    if (waiter->owner.Raw() && waiter->owner->IsDestroyed())
        throw CancelledError();
}

TaskPromiseBase::TaskPromiseBase() : next(coroutines), link(&coroutines)
{
    // link is the address of whichever pointer leads here, so the destructor unlinks the first
    // entry like the others.
    if (next)
        next->link = &next;
    coroutines = this;
}

TaskPromiseBase::~TaskPromiseBase()
{
    *link = next;
    if (next)
        next->link = link;
    // Cleared before RemoveProducer, which could otherwise try to stop a promise that is already
    // being destroyed.
    state->coroutine = nullptr;
    state->RemoveProducer();
}

void TaskPromiseBase::Attach(TaskState* newState, std::coroutine_handle<> ownHandle)
{
    handle = ownHandle;
    state = newState;
    state->coroutine = this;
    state->AddProducer();
}

void TaskPromiseBase::unhandled_exception()
{
    state->error = std::current_exception();
    if (owner.Raw())
        state->failedObject = owner->NameForLog();
}

void TaskPromiseBase::Finished()
{
    state->coroutine = nullptr;
    if (state->error)
        state->Fail(state->error);
    else
        state->Finish(TaskStatus::Succeeded);
}

void TaskPromiseBase::Stop()
{
    if (isSuspended)
        Destroy();
    else
        isStopped = true;
}

void TaskPromiseBase::Destroy()
{
    isSuspended = false; // what goes with it may try to stop it once more
    handle.destroy();
}

void TaskPromiseBase::StopAll()
{
    for (TaskPromiseBase* each = coroutines; each;)
        if (each->isSuspended)
        {
            each->Destroy();
            each = coroutines; // it may have taken others along
        }
        else
            each = each->next;
}

Task<> WhenAll(std::vector<Task<>> tasks)
{
    std::exception_ptr firstError;
    // The tasks are under way already, so they are only waited for in turn. If the first fails in
    // frame 5 and the second in frame 2, the first one's error is thrown.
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
