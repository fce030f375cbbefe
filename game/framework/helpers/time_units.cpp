/*
 * Converts between ticks, seconds and minutes, pulls periods that lie ahead back to the present
 * and writes durations as short text. The conversions to ticks and the text share Truncate, which
 * cuts toward zero and has one fixed result for what doesn't fit.
 */
#include "game/framework/helpers/time_units.h"

#include "engine/core/date_time.h"
#include "engine/core/text.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace UvUtils
{
double TicksToSeconds(std::int64_t ticks)
{
    return TimeSpan{ticks}.TotalSeconds();
}
double TicksToMinutes(std::int64_t ticks)
{
    return TimeSpan{ticks}.TotalMinutes();
}
float TicksToMinutesF(std::int64_t ticks)
{
    return float(ticks) / TimeSpan::ticksPerMinute;
}

static std::int64_t Truncate(double value)
{
    // This is 2 to the power of 63, the first value too large for the type. Casting such a value
    // is undefined in C++, and NaN fails the comparison as well.
    constexpr double limit = 9223372036854775808.0;
    return std::fabs(value) < limit ? std::int64_t(value) : std::numeric_limits<std::int64_t>::min();
}

std::int64_t SecondsToTicks(float seconds)
{
    return Truncate(seconds * TimeSpan::ticksPerSecond);
}
std::int64_t MinutesToTicks(float minutes)
{
    return Truncate(minutes * TimeSpan::ticksPerMinute);
}
std::int64_t MinutesToTicks(double minutes)
{
    return Truncate(minutes * TimeSpan::ticksPerMinute);
}

void BeginByNow(std::int64_t& start, std::int64_t& end, std::int64_t now)
{
    // With start 120, end 150 and now 100 the period is 20 ahead and becomes 100 to 130. One that
    // has already begun stays unchanged.
    const std::int64_t ahead = std::max<std::int64_t>(0, start - now);
    start -= ahead;
    end -= ahead;
}

static void AddToTimeStr(std::int64_t amount, const char* componentAbbreviation, std::string& timeStr)
{
    if (amount < 1)
        return;
    if (!timeStr.empty())
        timeStr += ", ";
    timeStr += ToText(amount) + componentAbbreviation;
}

std::string FormatMinutesToTimeLetters(double totalMinutes)
{
    // 1565.5 minutes give 1565 whole ones: 1 day, 125 / 60 = 2 hours, 5 minutes, and 0.5 * 60 = 30
    // seconds. Less than a second, or a negative time, gives empty text.
    std::int64_t total = Truncate(totalMinutes);
    std::string text;
    AddToTimeStr(total / 1440, "d", text);
    AddToTimeStr(total % 1440 / 60, "h", text);
    AddToTimeStr(total % 60, "m", text);
    AddToTimeStr(Truncate((totalMinutes - double(total)) * 60), "s", text);
    return text;
}
} // namespace UvUtils
