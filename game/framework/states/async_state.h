#pragma once

#include "engine/loop/task.h"
#include "game/framework/states/base_state.h"

// A state that does a piece of work. Its machine moves on at the first update after the work is done; when the work
// fails, it stays.
class AsyncState : public BaseState
{
public:
    using Work = Callback<Task<>()>;

    // Work that goes on after the state has been left counts for nothing, even when the state is entered again.
    AsyncState(std::string name, Work onEnterAsync, bool stopsOnExit = false);

    void SetTransitionOnComplete(BaseState* next) { transitionOnComplete = next; }
    const Task<>& OnEnterAsyncTask() const { return onEnterAsyncTask; } // of the latest entry

protected:
    void OnEnter(const AnyValue& payload) override;
    void OnUpdate() override;
    void OnExit() override;

private:
    Task<> DoWork(int ownEntry);

    Work onEnterAsync;
    bool stopsOnExit;
    BaseState* transitionOnComplete = nullptr;
    Task<> onEnterAsyncTask;
    int entry = 0;
    bool isComplete = false;
};
