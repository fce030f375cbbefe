#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enum_names.h"

#include <optional>
#include <string>
#include <vector>

template <class T>
class Class;

ENUM(BoostType, None = -1, HealthRegen, CityIncome, IAP_BuildingIncome, IAP_OfflineEarningsCap);

// A part of the economy is multiplied for a while.
struct Boost
{
    // Ticks of the game's clock.
    struct TimeRange
    {
        std::int64_t start = 0;
        std::int64_t duration = 0;

        static void Describe(Class<TimeRange>& c);
    };

    // The amount while more than these minutes are left.
    struct AmountDurationBoost
    {
        double AmountAfterDuration = 0;
        float DurationMinutesToTrigger = 0;

        static void Describe(Class<AmountDurationBoost>& c);
    };

    std::string type; // the name of a BoostType
    double minAmount = 0;
    std::optional<TimeRange> time;
    std::optional<std::vector<AmountDurationBoost>> amountDurationBoost; // rising steps

    // What the boost gives now: its highest step that still applies.
    double Amount(DateTime now) const;

    static void Describe(Class<Boost>& c);
};
