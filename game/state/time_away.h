#pragma once

#include "engine/core/date_time.h"

class OfflineEarningsSettings;

// How much of his time away the player's people can watch over. The ledger pays no more than that.
TimeSpan WatchedTimeAway(const OfflineEarningsSettings& settings);
