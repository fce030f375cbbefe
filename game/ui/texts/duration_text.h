#pragma once

#include "game/ui/texts/loc_struct.h"

// How long something takes, in the player's language and in its two largest units: "7 h 48 min", "4 s".
LocSubstring DurationText(double seconds);
// For what comes again and again, where tenths count: "4.5 s".
LocSubstring IntervalText(double seconds);
