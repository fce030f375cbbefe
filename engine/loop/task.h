#pragma once

#include "engine/core/errors.h"
#include "engine/core/object.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <optional>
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

// What a task and those who wait for it share.
class TaskState
{
public:
    TaskState() = default;
    TaskState(const TaskState&) = delete;
    virtual ~TaskState();

    void Hold() { ++holders; }
    void Release();
    // Producers are those who may still finish it: a running coroutine, a completion source.
    void AddProducer();
    void DropProducer();

    TaskStatus Status() const { return status; }
    void Finish(TaskStatus how);
    void Fail(std::exception_ptr why);
    void Rethrow(); // when it failed or was cancelled
    void Stop();
    void WhenDone(std::function<void()> callback);

private:
    friend class TaskAwaiterBase;
    friend class TaskPromiseBase;

    int holders = 0;
    int producers = 0;
    TaskStatus status = TaskStatus::Pending;
    bool observed = false;
    std::exception_ptr error;
    TaskPromiseBase* coroutine = nullptr;
    std::vector<TaskAwaiterBase*> waiting;
    std::vector<std::function<void()>> callbacks;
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

// A suspended coroutine that waits for a task.
class TaskAwaiterBase
{
public:
    explicit TaskAwaiterBase(TaskState* state) : state(state) {}
    TaskAwaiterBase(const TaskAwaiterBase&) = delete;
    ~TaskAwaiterBase();

    bool await_ready() const { return state->Status() != TaskStatus::Pending; }

protected:
    void Suspend(TaskPromiseBase& promise);
    void Resumed();

private:
    friend class TaskState;
    friend class TaskPromiseBase;
    TaskState* state;
    TaskPromiseBase* promise = nullptr;
};

template <class T = void>
class Task;

// Part of every task coroutine. All that are suspended are known, so that a closing loop can free them.
class TaskPromiseBase
{
public:
    TaskPromiseBase();
    TaskPromiseBase(const TaskPromiseBase&) = delete;
    ~TaskPromiseBase();

    std::suspend_never initial_suspend() const noexcept { return {}; }
    void unhandled_exception();

    // Ends every suspended task where it stands.
    static void StopAll();

protected:
    void WorkOn(TaskState* newState, std::coroutine_handle<> ownHandle);
    void Finished();
    Ref<Object> keepAlive;
    TaskState* state = nullptr;

private:
    friend class TaskState;
    friend class TaskAwaiterBase;
    std::coroutine_handle<> handle;
    TaskAwaiterBase* awaiter = nullptr; // set while suspended
    bool stopAtNextWait = false;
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

    // A member coroutine keeps its object: it comes as the first argument. (A lambda's own type is still incomplete
    // here, so the question is put to its pointer.)
    template <class Self, class... Args>
        requires(std::convertible_to<std::remove_cvref_t<Self>*, Object*>)
    TaskPromise(Self& self, Args&&...)
    {
        this->keepAlive = Ref<Object>(const_cast<std::remove_cvref_t<Self>*>(&self));
        Begin();
    }

    Task<T> get_return_object() { return Task<T>(static_cast<TaskResult<T>*>(this->state)); }
    std::suspend_never final_suspend() noexcept
    {
        this->Finished();
        return {};
    }

private:
    void Begin() { this->WorkOn(new TaskResult<T>(), std::coroutine_handle<TaskPromise>::from_promise(*this)); }
};

// Work that may take several frames. It starts at once and runs to its first unfinished wait; waiting for a finished
// one loses no time. Everything resumes on the main thread. When nobody looks at a task that failed, its error goes
// to the log and ends nothing else. One that belongs to an object is cancelled when it wakes up and finds the object
// destroyed.
template <class T>
class [[nodiscard("say .Forget() to let it run on its own")]] Task
{
public:
    using promise_type = TaskPromise<T>;

    Task() = default; // counts as finished
    explicit Task(TaskResult<T> * state) : state(state)
    {
        if (state)
            state->Hold();
    }
    Task(const Task& other) : Task(other.state) {}
    Task(Task && other) noexcept : state(std::exchange(other.state, nullptr)) {}
    ~Task()
    {
        if (state)
            state->Release();
    }
    Task& operator=(Task other) noexcept
    {
        std::swap(state, other.state);
        return *this;
    }

    TaskStatus Status() const
    {
        return state ? state->Status() : TaskStatus::Succeeded;
    }
    bool IsDone() const
    {
        return Status() != TaskStatus::Pending;
    }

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

    // Lets it run on its own.
    void Forget() const {}

    // Ends it where it waits: nothing behind that runs, and nobody is told. What only it was waiting for ends too.
    void Stop()
    {
        if (state)
            state->Stop();
    }

    // Called once, at once when it is done already.
    void WhenDone(std::function<void()> callback) const
    {
        if (state)
            state->WhenDone(std::move(callback));
        else
            callback();
    }

    struct Awaiter : TaskAwaiterBase
    {
        explicit Awaiter(Task task) : TaskAwaiterBase(task.state), task(std::move(task)) {}
        bool await_ready() const { return !task.state || TaskAwaiterBase::await_ready(); }
        template <class P>
        void await_suspend(std::coroutine_handle<P> waiter)
        {
            Suspend(waiter.promise());
        }
        T await_resume()
        {
            Resumed();
            return task.Result();
        }
        Task task;
    };
    Awaiter operator co_await() const&
    {
        return Awaiter(*this);
    }
    Awaiter operator co_await()&&
    {
        return Awaiter(std::move(*this));
    }

private:
    TaskResult<T>* state = nullptr;
};

// Finishes a task by hand. Only the first attempt counts. A source that goes without finishing frees those who wait.
template <class T = void>
class CompletionSource
{
public:
    CompletionSource() : state(new TaskResult<T>()) { state->AddProducer(); }
    CompletionSource(const CompletionSource& other) : state(other.state) { state->AddProducer(); }
    ~CompletionSource() { state->DropProducer(); }
    CompletionSource& operator=(CompletionSource other)
    {
        std::swap(state, other.state);
        return *this;
    }

    Task<T> GetTask() const { return Task<T>(state); }
    bool IsDone() const { return state->Status() != TaskStatus::Pending; }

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
