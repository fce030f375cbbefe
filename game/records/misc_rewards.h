#pragma once

#include "engine/core/enum_names.h"

// What an offer may hold besides things: better terms, for good.
ENUM(MiscRewards, None, NoInterstitials, BuildingIncomeMultiplier, OfflineEarningsCapMultiplier, FreeRewardedAds);
