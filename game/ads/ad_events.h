#pragma once

#include "game/ads/ads_overrides.h"

#include <string>

// How far a commercial is, for the reports.
struct AdEvent
{
    std::string AdName;
    AdType EAdType = AdType::None;
    std::string AdStatus; // "STARTED", "ENDED", "REWARDED", "COMPLETED", "FAILED", or what went wrong
};

// Somebody has seen one to its end.
struct AdViewEvent
{
    int CityIndex = 0;
    std::string AdPlacement;
    AdType EAdType = AdType::None;
};
