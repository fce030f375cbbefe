#pragma once

#include <functional>

// Logs the error that is being handled, for use in a catch block: "Unhandled error in WHAT: …". A cancellation is none.
void LogUnhandled(const char* what);

// Runs one callback of the frame, a button or a task. What it throws is logged and ends only this call.
// False when it was ended that way.
bool RunGuarded(const char* what, const std::function<void()>& callback);
