#pragma once

#include "engine/core/date_time.h"

// A Silver case that costs nothing. The next one is due a while after the last; a commercial brings another at once.
namespace FreeCase
{
TimeSpan TimeLeft(); // until it is due
inline bool IsDue()
{
    return TimeLeft().ticks == 0;
}
void Open(); // nothing as long as it isn't due
void OpenForCommercial();
} // namespace FreeCase
