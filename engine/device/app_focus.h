#pragma once

#include "engine/core/signal.h"

// Whether the player is here. Without a window he always is.
namespace AppFocus
{
bool IsHere();
Signal<bool>& Changed(); // with true when he comes back
void Set(bool isHere);   // for the program, and for tests
} // namespace AppFocus
