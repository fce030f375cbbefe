#pragma once

#include "engine/core/signal.h"
#include "engine/loop/task.h"

// Whether this device is one of the game's developers'. A server has the list.
class DebugAdID
{
public:
    static bool IsDebugUser() { return isDebugUser; } // false until the list has said so
    static Task<bool> SearchDebugUser();              // asks the server until it has answered once

    static inline bool HasCheckedForDebugUsers = false; // whether the server answered or not
    static inline Signal<> onDebugIdUpdated;            // at the end of each look-up

private:
    static inline bool isDebugUser = false;
    static inline bool didErrorLastAttempt = false;
};
