#pragma once

#include <functional>

class Object;

// Logs the error that is being handled, for use in a catch block: "Unhandled error in WHAT of 'City/Shop': …". A
// cancellation is none.
void LogUnhandled(const char* what, const Object* object = nullptr);

// Runs one callback of the frame, a button or a task. What it throws is logged and ends only this call.
// False when it was ended that way.
bool RunGuarded(const char* what, const std::function<void()>& callback);
bool RunGuarded(const char* what, const Object& object, const std::function<void()>& callback);
