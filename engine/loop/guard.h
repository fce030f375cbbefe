#pragma once

#include <functional>

// Runs one callback of the frame, a button or a task. What it throws is logged as an error and ends only this call;
// a cancellation ends it quietly. False when it was ended that way.
bool RunGuarded(const char* what, const std::function<void()>& callback);
