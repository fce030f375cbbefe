#include "game/framework/states/async_state.h"

#include "engine/core/errors.h"
#include "game/framework/states/state_machine.h"

AsyncState::AsyncState(std::string name, Work onEnterAsync, bool stopsOnExit)
    : BaseState(std::move(name)), onEnterAsync(std::move(onEnterAsync)), stopsOnExit(stopsOnExit)
{
}

void AsyncState::OnEnter(const AnyValue&)
{
    isComplete = false;
    if (!onEnterAsync)
        throw InvalidOperationError("Async state has no valid callback");
    DoWork(++entry).Forget();
}

void AsyncState::OnUpdate()
{
    if (isComplete && transitionOnComplete)
        GetStateMachine().ChangeState(transitionOnComplete);
}

void AsyncState::OnExit()
{
    if (stopsOnExit)
        onEnterAsyncTask.Stop();
}

Task<> AsyncState::DoWork(int ownEntry)
{
    Task<> work = onEnterAsync();
    onEnterAsyncTask = work;
    co_await work;
    if (ownEntry == entry)
        isComplete = true;
}
