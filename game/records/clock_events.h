#pragma once

#include "engine/core/date_time.h"
#include "engine/core/object.h"

class OfflineEarningsSettings;

// The calendar day of the game's clock has changed, while the player was here or before he came back.
struct OnNewDayEvent
{
    TimeSpan OfflineTime; // zero while he is here
};

// The developers have moved the clock forward.
struct TimeSkipEvent
{
    TimeSpan TimeSkipped;
};

// The player was away.
struct OfflineTimeEvent
{
    TimeSpan OfflineTime;
    Ref<OfflineEarningsSettings> OfflineSettings;
};

// The network was needed, and there was none.
struct ConnectionInteruptEvent
{
};
