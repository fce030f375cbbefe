#pragma once

#include "engine/core/signal.h"
#include "engine/loop/guard.h"
#include "engine/loop/task.h"

// The outcome of something that ends later, such as a purchase. Whoever does it completes or fails it, once; the others
// subscribe to the end or wait for it. Copies share one outcome.
template <class T>
class AsyncResult
{
public:
    AsyncResult() : state(std::make_shared<State>()) {}
    static AsyncResult CreateAlreadyCompleted(T result) { return AsyncResult().Complete(std::move(result)); }
    static AsyncResult CreateAlreadyFailed(std::string error, T result = {})
    {
        return AsyncResult().FailWithError(std::move(error), std::move(result));
    }
    static AsyncResult FromTask(Task<T> task)
    {
        AsyncResult result;
        Follow(result, std::move(task)).Forget();
        return result;
    }

    AsyncResult Complete(T result) const;
    AsyncResult FailWithError(std::string error, T result = {}) const;
    AsyncResult FailWithException(std::exception_ptr exception) const; // and throws it

    const T& Result() const { return state->result; }
    bool Completed() const { return state->completed; } // or failed; not before all subscribers were told
    bool HadError() const { return state->hadError; }
    const std::string& Error() const { return state->error; }
    std::exception_ptr Exception() const { return state->exception; }

    // Called at the end: first all of these, then those of the outcome. Once it is over, at once or never.
    void OnComplete(Callback<void()> callback) const;
    void OnSuccessResult(Callback<void(T)> callback) const;
    void OnError(Callback<void(const std::string&)> callback) const;
    void RemoveOnComplete(const Callback<void()>& callback) const { state->onComplete.Remove(callback); }
    void RemoveOnSuccessResult(const Callback<void(T)>& callback) const { state->onSuccessResult.Remove(callback); }
    void RemoveOnError(const Callback<void(const std::string&)>& callback) const { state->onError.Remove(callback); }

    // The outcome as a task, which throws a failure. co_await on the result itself waits for the end in any case, and
    // gives the result as it is then.
    Task<T> GetTask() const;
    auto operator co_await() const { return Awaiter(*this); }

private:
    struct State
    {
        Signal<> onComplete;
        Signal<T> onSuccessResult;
        Signal<const std::string&> onError;
        T result{};
        std::string error;
        std::exception_ptr exception;
        bool decided = false; // from the first call on
        bool completed = false;
        bool hadError = false;
        CompletionSource<> end;
        std::optional<CompletionSource<T>> task; // once somebody asked for it

        void Finish();
        void FinishTask();
    };

    struct Awaiter : Task<>::Awaiter
    {
        explicit Awaiter(AsyncResult awaited) : Task<>::Awaiter(awaited.state->end.GetTask()), awaited(awaited) {}
        T await_resume()
        {
            Task<>::Awaiter::await_resume();
            return awaited.Result();
        }
        AsyncResult awaited;
    };

    static Task<> Follow(AsyncResult result, Task<T> task);

    std::shared_ptr<State> state;
};

template <class T>
AsyncResult<T> AsyncResult<T>::Complete(T result) const
{
    AsyncResult self = *this; // a subscriber may drop this one
    if (std::exchange(state->decided, true))
        return self;
    self.state->result = std::move(result);
    self.state->Finish();
    return self;
}

template <class T>
AsyncResult<T> AsyncResult<T>::FailWithError(std::string error, T result) const
{
    AsyncResult self = *this;
    if (std::exchange(state->decided, true))
        return self;
    self.state->hadError = true;
    self.state->error = std::move(error);
    self.state->result = std::move(result);
    self.state->Finish();
    return self;
}

template <class T>
AsyncResult<T> AsyncResult<T>::FailWithException(std::exception_ptr exception) const
{
    if (state->decided)
        return *this;
    state->exception = exception;
    std::string text = "Unknown error";
    try
    {
        std::rethrow_exception(exception);
    }
    catch (const std::exception& error)
    {
        text = error.what();
    }
    catch (...)
    {
    }
    FailWithError(std::move(text));
    std::rethrow_exception(exception);
}

template <class T>
void AsyncResult<T>::OnComplete(Callback<void()> callback) const
{
    if (!state->completed)
        state->onComplete.Add(std::move(callback));
    else
        callback();
}

template <class T>
void AsyncResult<T>::OnSuccessResult(Callback<void(T)> callback) const
{
    if (!state->completed)
        state->onSuccessResult.Add(std::move(callback));
    else if (!state->hadError)
        callback(state->result);
}

template <class T>
void AsyncResult<T>::OnError(Callback<void(const std::string&)> callback) const
{
    if (!state->completed)
        state->onError.Add(std::move(callback));
    else if (state->hadError)
        callback(state->error);
}

template <class T>
Task<T> AsyncResult<T>::GetTask() const
{
    if (!state->task)
    {
        state->task.emplace();
        if (state->completed)
            state->FinishTask();
    }
    return state->task->GetTask();
}

template <class T>
void AsyncResult<T>::State::Finish()
{
    // An error in one of them is logged; the others and the outcome don't suffer from it.
    auto tell = [](const auto& signal, const auto&... what)
    { signal.ForEach([&](const auto& callback) { RunGuarded("a result's callback", [&] { callback(what...); }); }); };
    tell(onComplete);
    if (hadError)
        tell(onError, error);
    else
        tell(onSuccessResult, result);
    completed = true;
    onComplete.Clear();
    onError.Clear();
    onSuccessResult.Clear();
    if (task)
        FinishTask();
    end.TrySet();
}

template <class T>
void AsyncResult<T>::State::FinishTask()
{
    if (exception)
        task->TryFail(exception);
    else if (hadError)
        task->TryFail(std::make_exception_ptr(InvalidOperationError(error)));
    else
        task->TrySet(result);
}

template <class T>
Task<> AsyncResult<T>::Follow(AsyncResult result, Task<T> task)
{
    // A task that is stopped ends this one, too, and none of what follows runs.
    struct AtTheEnd
    {
        ~AtTheEnd() { result.FailWithError("The task was stopped"); }
        AsyncResult result;
    } atTheEnd{result};
    std::exception_ptr failure;
    try
    {
        result.Complete(co_await task);
    }
    catch (...)
    {
        failure = std::current_exception();
    }
    if (failure)
        result.FailWithException(failure); // thrown again, for the log
}
