/*
 * Starts a piece of work on entry, notes its end, and leaves the change of state to the next
 * update. Each entry has a number that its work carries along, which tells the latest work from
 * older work.
 */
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
    if (!stopsOnExit)
        return;
    ++entry; // for work that is still in its first steps
    onEnterAsyncTask.Stop();
}

Task<> AsyncState::DoWork(int ownEntry)
{
    Task<> work = onEnterAsync();
    if (!stopsOnExit)
        work.Forget();
    else if (ownEntry != entry)
        co_return; // it was left already, and the work ends here
    onEnterAsyncTask = work;
    co_await work;
    // If the state was left and entered again meanwhile, ownEntry is 1 but entry is 2, and the old
    // work completes nothing.
    if (ownEntry == entry)
        isComplete = true;
}
