#pragma once

#include <cstdint>
#include <string>

// Ticks of 100 nanoseconds, as saves and clocks count them, and the seconds and minutes of rules and screens.
namespace UvUtils
{
double TicksToSeconds(std::int64_t ticks);
double TicksToMinutes(std::int64_t ticks);
float TicksToMinutesF(std::int64_t ticks);

// Whole ticks, the rest is dropped. What no 64-bit number holds gives the lowest one.
std::int64_t SecondsToTicks(float seconds);
std::int64_t MinutesToTicks(float minutes);
std::int64_t MinutesToTicks(double minutes);

// For what was noted while the clock was ahead: it begins now instead, and takes as long as it did.
void BeginByNow(std::int64_t& start, std::int64_t& end, std::int64_t now);

// "1d, 2h, 5m, 30s" without the parts that are 0: for developers. Players read a DurationText.
std::string FormatMinutesToTimeLetters(double totalMinutes);
} // namespace UvUtils
