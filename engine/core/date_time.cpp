/*
 * Converts between tick counts and calendar dates, and between both and text. The calendar parts
 * come from one helper that counts days from 1 January of year 1, while the time of day is plain
 * arithmetic on ticks. Parsing works on a view that small Take functions shorten from the front as
 * they match. TryParseDateTime chains them and writes its result only when the whole text has
 * matched and the moment lies in the years 1 to 9999.
 */
#include "engine/core/date_time.h"

#include "engine/core/number_text.h"

#include <charconv>
#include <chrono>
#include <cmath>

using namespace std::chrono;

using Ticks = duration<std::int64_t, std::ratio<1, TimeSpan::ticksPerSecond>>;

static constexpr sys_days firstDay = year(1) / January / 1;

TimeSpan TimeSpan::FromSeconds(double seconds)
{
    // Halves round away from zero: 0.0625 s is 62.5 ms, which becomes 63 ms or 630,000 ticks.
    return {std::llround(seconds * 1000) * ticksPerMillisecond};
}

DateTime DateTime::From(int y, int m, int d, int hour, int minute, int second)
{
    // A day past the end of its month runs on into the next: 30 February 2023 gives 2 March.
    sys_days date = year(y) / month(unsigned(m)) / day(unsigned(d));
    return {Ticks(date - firstDay + hours(hour) + minutes(minute) + seconds(second)).count()};
}

static year_month_day Calendar(DateTime time)
{
    // The division drops the time of day: 1.5 days of ticks give day 1, which is 2 January of year
    // 1.
    return firstDay + days(time.ticks / TimeSpan::ticksPerDay);
}

int DateTime::Year() const
{
    return int(Calendar(*this).year());
}
int DateTime::Month() const
{
    return int(unsigned(Calendar(*this).month()));
}
int DateTime::Day() const
{
    return int(unsigned(Calendar(*this).day()));
}

std::string ToText(TimeSpan span)
{
    // The sign is written once in front; otherwise each part of a negative span would carry its
    // own.
    if (span.ticks < 0)
        return "-" + ToText(-span);
    std::string out = span.Days() ? ToText(span.Days()) + "." : "";
    out += ToText(span.Hours(), "00") + ":" + ToText(span.Minutes(), "00") + ":" + ToText(span.Seconds(), "00");
    // Seven digits hold every tick of a second: one millisecond is 10,000 ticks and is written as
    // .0010000.
    std::int64_t fraction = span.ticks % TimeSpan::ticksPerSecond;
    return fraction ? out + "." + ToText(fraction, "0000000") : out;
}

std::string ToText(DateTime time, std::string_view pattern)
{
    TimeSpan clock = time.TimeOfDay();
    const std::pair<std::string_view, int> parts[] = {
        {"yyyy", time.Year()},   {"MM", time.Month()},    {"dd", time.Day()},           {"HH", clock.Hours()},
        {"mm", clock.Minutes()}, {"ss", clock.Seconds()}, {"fff", clock.Milliseconds()}};
    std::string out(pattern);
    // Each name is replaced once, at its first place. The digits put in can't match a later name,
    // and case tells months (MM) from minutes (mm).
    for (auto [name, value] : parts)
        if (size_t at = out.find(name); at != out.npos)
            out.replace(at, name.size(), ToText(value, std::string(name.size(), '0')));
    return out;
}

// Takes a number of exactly this many digits from the front of the text.
static bool TakeNumber(std::string_view& text, int digits, int& number)
{
    if (text.size() < size_t(digits) || !std::isdigit(text[0])) // a sign is no digit
        return false;
    auto [end, error] = std::from_chars(text.data(), text.data() + digits, number);
    // from_chars stops at the first character that is no digit, so "1/" is refused where two
    // digits are due.
    if (error != std::errc() || end != text.data() + digits)
        return false;
    text.remove_prefix(digits);
    return true;
}

static bool Take(std::string_view& text, char c)
{
    if (!text.starts_with(c))
        return false;
    text.remove_prefix(1);
    return true;
}

static bool TakeDate(std::string_view& text, sys_days& date)
{
    int y, m, d;
    // The year-first form is tried on a copy, so that its failure leaves the text whole for the
    // other form: "29/02/2024" already fails at the four digits.
    std::string_view iso = text;
    if (TakeNumber(iso, 4, y) && Take(iso, '-') && TakeNumber(iso, 2, m) && Take(iso, '-') && TakeNumber(iso, 2, d))
        text = iso;
    else if (!(TakeNumber(text, 2, d) && Take(text, '/') && TakeNumber(text, 2, m) && Take(text, '/') &&
               TakeNumber(text, 4, y)))
        return false;
    year_month_day calendar = year(y) / month(unsigned(m)) / day(unsigned(d));
    date = calendar;
    // ok() refuses days such as 2023-02-29. Year 0 passes it, but lies before tick zero.
    return calendar.ok() && y > 0;
}

static bool TakeTime(std::string_view& text, Ticks& time)
{
    int h, m, s = 0;
    if (!TakeNumber(text, 2, h) || !Take(text, ':') || !TakeNumber(text, 2, m))
        return false;
    if (Take(text, ':') && !TakeNumber(text, 2, s))
        return false;
    time = hours(h) + minutes(m) + seconds(s);
    if (Take(text, '.'))
        for (std::int64_t unit = TimeSpan::ticksPerSecond / 10; !text.empty() && std::isdigit(text[0]); unit /= 10)
        {
            time += Ticks(unit * (text[0] - '0'));
            text.remove_prefix(1);
        }
    return h < 24 && m < 60 && s < 60;
}

static bool TakeZone(std::string_view& text, Ticks& offset)
{
    // The offset keeps the caller's zero here, so a time without a zone counts as UTC.
    if (text.empty() || Take(text, 'Z'))
        return true;
    bool west = Take(text, '-');
    if (!west && !Take(text, '+'))
        return false;
    int h, m = 0;
    if (!TakeNumber(text, 2, h))
        return false;
    // The colon and the minutes are optional: +02, +0200 and +02:00 give the same offset.
    Take(text, ':');
    if (!text.empty() && !TakeNumber(text, 2, m))
        return false;
    offset = (west ? -1 : 1) * Ticks(hours(h) + minutes(m));
    return h < 24 && m < 60;
}

bool TryParseDateTime(std::string_view text, DateTime& time)
{
    text = Trim(text);
    sys_days date;
    Ticks clock{}, offset{};
    if (!TakeDate(text, date))
        return false;
    if (!text.empty() && !((Take(text, 'T') || Take(text, ' ')) && TakeTime(text, clock) && TakeZone(text, offset)))
        return false;
    if (!text.empty())
        return false;
    // Local time runs ahead of UTC by the offset, so it is subtracted: 12:00+02:00 is 10:00 UTC.
    const DateTime utc = {(Ticks(date - firstDay) + clock - offset).count()};
    if (utc < DateTime{} || utc >= DateTime::From(10000, 1, 1)) // a zone can lead out of the calendar
        return false;
    time = utc;
    return true;
}
