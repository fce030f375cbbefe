#pragma once

#include "game/state/user_core_data.h"

// What the player is given once, and stays free until he has taken it. Lessons only point at it.
namespace FirstGifts
{
bool IsFree(FTUEFlags gift); // the automated player pays
void Take(FTUEFlags gift);   // the next save remembers it
} // namespace FirstGifts
