#pragma once

#include "engine/core/signal.h"

// Whether the player looks at the game: its window has the focus, or there is no window.
namespace AppFocus
{
bool HasFocus();
Signal<bool>& Changed(); // with true when it has the focus again
void Set(bool hasFocus); // for the program, and for tests
} // namespace AppFocus
