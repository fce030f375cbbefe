#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

// A length of time, counted in ticks of 100 nanoseconds.
struct TimeSpan
{
    static constexpr std::int64_t ticksPerMillisecond = 10'000;
    static constexpr std::int64_t ticksPerSecond = 1000 * ticksPerMillisecond;
    static constexpr std::int64_t ticksPerMinute = 60 * ticksPerSecond;
    static constexpr std::int64_t ticksPerHour = 60 * ticksPerMinute;
    static constexpr std::int64_t ticksPerDay = 24 * ticksPerHour;

    std::int64_t ticks = 0;

    // To the nearest whole millisecond.
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }

    double TotalSeconds() const { return double(ticks) / ticksPerSecond; }
    double TotalMinutes() const { return double(ticks) / ticksPerMinute; }
    double TotalHours() const { return double(ticks) / ticksPerHour; }
    double TotalDays() const { return double(ticks) / ticksPerDay; }

    // The parts that a clock would show.
    int Days() const { return int(ticks / ticksPerDay); }
    int Hours() const { return int(ticks / ticksPerHour % 24); }
    int Minutes() const { return int(ticks / ticksPerMinute % 60); }
    int Seconds() const { return int(ticks / ticksPerSecond % 60); }
    int Milliseconds() const { return int(ticks / ticksPerMillisecond % 1000); }

    auto operator<=>(const TimeSpan&) const = default;
    TimeSpan operator-() const { return {-ticks}; }
    TimeSpan operator+(TimeSpan other) const { return {ticks + other.ticks}; }
    TimeSpan operator-(TimeSpan other) const { return {ticks - other.ticks}; }
};

// A day and a time of day without a time zone, counted in ticks from the start of year 1.
struct DateTime
{
    std::int64_t ticks = 0;

    static DateTime From(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

    int Year() const;
    int Month() const;
    int Day() const;
    DateTime Date() const { return {ticks - ticks % TimeSpan::ticksPerDay}; }
    TimeSpan TimeOfDay() const { return {ticks % TimeSpan::ticksPerDay}; }

    auto operator<=>(const DateTime&) const = default;
    DateTime operator+(TimeSpan span) const { return {ticks + span.ticks}; }
    DateTime operator-(TimeSpan span) const { return {ticks - span.ticks}; }
    TimeSpan operator-(DateTime other) const { return {ticks - other.ticks}; }
};

std::string ToText(TimeSpan span); // 1.02:03:04.5000000, without the days and the fraction when they are zero
std::string ToText(DateTime time, std::string_view pattern = "yyyy-MM-dd HH:mm:ss");

// Reads dates as they travel between machines: 2024-02-29, with a time after "T" or a blank, with fractions and a time
// zone (the result is then in UTC); and 29/02/2024.
bool TryParseDateTime(std::string_view text, DateTime& time);
