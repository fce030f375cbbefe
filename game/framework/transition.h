#pragma once

#include "engine/loop/task.h"
#include "game/framework/base_state.h"

// What belongs to the way from one state to another; all of it may be left out.
struct TransitionOptions
{
    Callback<bool()> condition;           // once it holds, the machine takes the transition by itself
    Callback<void()> onTransition;        // before the old state is left
    Callback<Task<>()> onTransitionAsync; // in its place: the old state stays until the task is done
    std::string name;                     // for the log
    bool onEvent = false;                 // open only to requests that an event makes
};

struct Transition : TransitionOptions
{
    BaseState* from = nullptr; // none: from any state
    BaseState* to = nullptr;
    Task<> running; // the machine doesn't take it by itself again before this is done
};

std::string ToText(const Transition& transition);
