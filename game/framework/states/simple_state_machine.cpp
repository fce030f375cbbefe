/*
 * Updates the current state and carries out changes: exit of the old state, then enter of the new
 * one.
 */
#include "game/framework/states/simple_state_machine.h"

#include "engine/loop/time.h"

void SimpleStateMachine::Update()
{
    timeSpentInCurrentState += Time::Delta();
    if (currentState)
        currentState->steps->update(*this);
}

void SimpleStateMachine::ChangeState(const std::optional<SimpleState>& state, bool canTransitionToSelf)
{
    if (state == currentState && !canTransitionToSelf)
        return;
    std::optional<SimpleState> next = state; // it may be our own field
    previousState = currentState;
    if (currentState)
        currentState->steps->exit(*this);
    // Reset between the two steps: exit still reads the old state's time, enter reads 0.
    timeSpentInCurrentState = 0;
    currentState = next;
    if (currentState)
        currentState->steps->enter(*this);
}
