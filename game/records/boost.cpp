/*
 * Ties a boost's fields to their short keys in stored data, and works out what it gives at a
 * moment from the time it has left.
 */
#include "game/records/boost.h"

#include "engine/core/value_types.h"

#include <algorithm>

DESCRIBE(Boost)
{
    c.Field("TY", &Boost::type, nullWhenEmpty);
    c.Field("AM", &Boost::minAmount);
    c.Field("TI", &Boost::time);
    c.Field("ADB", &Boost::amountDurationBoost);
}

DESCRIBE(Boost::TimeRange)
{
    c.Field("ST", &TimeRange::start);
    c.Field("ET", &TimeRange::duration);
}

DESCRIBE(Boost::AmountDurationBoost)
{
    c.Field("AAD", &AmountDurationBoost::AmountAfterDuration);
    c.Field("ADM", &AmountDurationBoost::DurationMinutesToTrigger);
}

// Rising steps are tried from the last, and the bound is strict: with steps at 0 and 60 minutes,
// 90 left gives the second, exactly 60 the first. Without a time range nothing is left.
double Boost::Amount(DateTime now) const
{
    if (!amountDurationBoost)
        return minAmount;
    TimeSpan left = time ? DateTime{time->start + time->duration} - now : TimeSpan();
    double minutesLeft = std::max(left.TotalMinutes(), 0.0);
    for (auto step = amountDurationBoost->rbegin(); step != amountDurationBoost->rend(); ++step)
        if (minutesLeft > step->DurationMinutesToTrigger)
            return step->AmountAfterDuration;
    return minAmount;
}
