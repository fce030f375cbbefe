#pragma once

#include "engine/core/errors.h"
#include "engine/core/object.h"

#include <coroutine>
#include <exception>
#include <optional>
#include <string>
#include <vector>

class TaskPromiseBase;
class TaskAwaiterBase;

enum class TaskStatus
{
    Pending,
    Succeeded,
    Failed,
    Cancelled
};

// What a task's holders, its coroutine and those who wait for it share.
class TaskState
{
public:
    TaskState() = default;
    TaskState(const TaskState&) = delete;
    virtual ~TaskState();

    void AddReference() { ++references; }
    void RemoveReference();
    // Producers are the references that can finish it: its coroutine, or the copies of its completion source.
    void AddProducer();
    void RemoveProducer();
    bool IsHeld() const { return references > producers; } // by a task or by somebody who waits

    TaskStatus Status() const { return status; }
    void Finish(TaskStatus how);
    void Fail(std::exception_ptr why);
    void Rethrow(); // when it failed or was cancelled
    void Forget() { isForgotten = true; }
    void Stop();
    void SetOwner(Object& owner);

private:
    friend class TaskAwaiterBase;
    friend class TaskPromiseBase;
    void LogUnseenError();

    int references = 0;
    int producers = 0;
    TaskStatus status = TaskStatus::Pending;
    bool isForgotten = false;
    bool isErrorSeen = false; // by whoever waited for it, or in the log
    std::exception_ptr error;
    std::string failedObject; // whose task failed, for the log
    TaskPromiseBase* coroutine = nullptr;
    std::vector<TaskAwaiterBase*> waiting;
};

template <class T>
class TaskResult : public TaskState
{
public:
    std::optional<T> value;
};

template <>
class TaskResult<void> : public TaskState
{
};

// Part of a coroutine that waits for a task; it holds that task meanwhile.
class TaskAwaiterBase
{
public:
    explicit TaskAwaiterBase(TaskState* awaited);
    TaskAwaiterBase(const TaskAwaiterBase&) = delete;
    ~TaskAwaiterBase();

    bool await_ready() const { return false; } // Suspend decides, since a stopped coroutine ends here in any case

protected:
    bool Suspend(TaskPromiseBase& coroutine); // false: the task is done already
    void Resumed();
    TaskState* state;

private:
    friend class TaskState;
    TaskPromiseBase* waiter = nullptr;
};

template <class T = void>
class Task;

// Part of every task coroutine. All of them are known, so that the end of the world can stop them.
class TaskPromiseBase
{
public:
    TaskPromiseBase();
    TaskPromiseBase(const TaskPromiseBase&) = delete;
    ~TaskPromiseBase();

    std::suspend_never initial_suspend() const noexcept { return {}; }
    void unhandled_exception();

    static void StopAll(); // that wait; one that is running goes on

protected:
    void Attach(TaskState* newState, std::coroutine_handle<> ownHandle);
    void Finished();
    Ref<Object> owner; // the object whose method it is, or whose component runs it
    TaskState* state = nullptr;

private:
    friend class TaskState;
    friend class TaskAwaiterBase;
    void Stop();
    void Destroy();

    std::coroutine_handle<> handle;
    bool isSuspended = false;
    bool isStopped = false; // while it was running: it ends at its next co_await
    TaskPromiseBase* next = nullptr;
    TaskPromiseBase** link = nullptr;
};

template <class T>
class TaskPromiseWithResult : public TaskPromiseBase
{
public:
    template <class U>
    void return_value(U&& result)
    {
        static_cast<TaskResult<T>*>(state)->value.emplace(std::forward<U>(result));
    }
};

template <>
class TaskPromiseWithResult<void> : public TaskPromiseBase
{
public:
    void return_void() {}
};

template <class T>
class TaskPromise : public TaskPromiseWithResult<T>
{
public:
    TaskPromise() { Begin(); }

    // A member coroutine's object comes as the first argument. (A lambda's own type is still incomplete here, so its
    // pointer is asked instead.)
    template <class Self, class... Args>
        requires(std::convertible_to<std::remove_cvref_t<Self>*, Object*>)
    TaskPromise(Self& self, Args&&...)
    {
        this->owner = Ref<Object>(const_cast<std::remove_cvref_t<Self>*>(&self));
        Begin();
    }

    Task<T> get_return_object() { return Task<T>(static_cast<TaskResult<T>*>(this->state)); }
    std::suspend_never final_suspend() noexcept
    {
        this->Finished();
        return {};
    }

private:
    void Begin() { this->Attach(new TaskResult<T>(), std::coroutine_handle<TaskPromise>::from_promise(*this)); }
};

// Work that may take several frames. A task runs as long as somebody holds it, or to its end after Forget().
//
// So a coroutine that ends takes along what it was waiting for, and whatever else only it had started. A task starts at
// once and runs to its first unfinished wait; waiting for a finished one loses no time. Everything resumes on the main
// thread. The error of a failed task that nobody looks at goes to the log. A method's task keeps its object's memory,
// and is cancelled when it wakes up and finds the object destroyed.
template <class T>
class [[nodiscard]] Task
{
public:
    using promise_type = TaskPromise<T>;

    Task() = default; // counts as finished
    explicit Task(TaskResult<T>* state) : state(state)
    {
        if (state)
            state->AddReference();
    }
    Task(const Task& other) : Task(other.state) {}
    Task(Task&& other) noexcept : state(std::exchange(other.state, nullptr)) {}
    ~Task()
    {
        if (state)
            state->RemoveReference();
    }
    Task& operator=(Task other) noexcept
    {
        std::swap(state, other.state);
        return *this;
    }

    TaskStatus Status() const { return state ? state->Status() : TaskStatus::Succeeded; }
    bool IsDone() const { return Status() != TaskStatus::Pending; }

    // The result of a finished task; throws what ended it.
    T Result() const
    {
        if (!IsDone())
            throw InvalidOperationError("The task has not finished");
        if (state)
            state->Rethrow();
        if constexpr (!std::is_void_v<T>)
            return state ? *state->value : throw InvalidOperationError("The task has no result");
    }

    // Lets it run to its end, whoever holds it.
    void Forget() const
    {
        if (state)
            state->Forget();
    }

    // Ends it where it waits, whoever holds it: nothing behind that runs, and whoever waits for it ends as well. When
    // it is running right now, it ends at its next co_await.
    void Stop()
    {
        if (state)
            state->Stop();
    }

    // For tasks that are no object's method: it keeps this one, ends with it, and errors name it.
    void SetOwner(Object& owner)
    {
        if (state)
            state->SetOwner(owner);
    }

    struct Awaiter : TaskAwaiterBase
    {
        explicit Awaiter(const Task& task) : TaskAwaiterBase(task.state) {}
        template <class P>
        bool await_suspend(std::coroutine_handle<P> coroutine)
        {
            return Suspend(coroutine.promise());
        }
        T await_resume()
        {
            Resumed();
            return Task(static_cast<TaskResult<T>*>(state)).Result();
        }
    };
    Awaiter operator co_await() const { return Awaiter(*this); }

private:
    TaskResult<T>* state = nullptr;
};

// Finishes a task by hand. Only the first attempt counts. A source that goes without finishing cancels its task and
// ends those who wait for it.
template <class T = void>
class CompletionSource
{
public:
    CompletionSource() : state(new TaskResult<T>()) { state->AddProducer(); }
    CompletionSource(const CompletionSource& other) : state(other.state) { state->AddProducer(); }
    ~CompletionSource() { state->RemoveProducer(); }
    CompletionSource& operator=(CompletionSource other)
    {
        std::swap(state, other.state);
        return *this;
    }

    Task<T> GetTask() const { return Task<T>(state); }
    bool IsDone() const { return state->Status() != TaskStatus::Pending; }
    bool IsHeld() const { return state->IsHeld(); } // false once nobody can see its end

    bool TrySet() requires std::is_void_v<T>
    {
        return End([&] { state->Finish(TaskStatus::Succeeded); });
    }
    template <class U>
    bool TrySet(U&& value)
    {
        return End(
            [&]
            {
                state->value.emplace(std::forward<U>(value));
                state->Finish(TaskStatus::Succeeded);
            });
    }
    bool TryFail(std::exception_ptr error)
    {
        return End([&] { state->Fail(error); });
    }
    bool TryFail(const std::string& text) { return TryFail(std::make_exception_ptr(Error(text))); }
    bool TryCancel()
    {
        return End([&] { state->Fail(std::make_exception_ptr(CancelledError())); });
    }

private:
    template <class F>
    bool End(F finish)
    {
        if (IsDone())
            return false;
        finish();
        return true;
    }

    TaskResult<T>* state;
};

// Done when all are, whether they fail or not; then throws the first error in their order.
Task<> WhenAll(std::vector<Task<>> tasks);

// The results keep the order of the tasks.
template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks)
{
    std::vector<T> results;
    std::exception_ptr firstError;
    for (const Task<T>& task : tasks)
    {
        try
        {
            results.push_back(co_await task);
        }
        catch (...)
        {
            if (!firstError)
                firstError = std::current_exception();
        }
    }
    if (firstError)
        std::rethrow_exception(firstError);
    co_return results;
}
