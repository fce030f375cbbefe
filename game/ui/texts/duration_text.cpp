/*
 * Turns seconds into localised text made of a number and a unit key, nesting two such parts where
 * a second unit is needed. IntervalText keeps a decimal below one minute and hands longer times to
 * DurationText.
 */
#include "game/ui/texts/duration_text.h"

#include "engine/core/number_text.h"

#include <algorithm>

LocSubstring DurationText(double seconds)
{
    // Negative times become 0, and 59.9995 becomes 60 instead of being cut to 59.
    const auto whole = std::int64_t(std::max(0.0, seconds) + 0.001); // many are no exact numbers
    if (whole < 60)
        return LocSubstring(LocID("Time_Seconds"), {ToText(whole)});
    struct Unit
    {
        const char* key;
        std::int64_t seconds;
    };
    static constexpr Unit units[] = {
        {"Time_Days", 86400}, {"Time_Hours", 3600}, {"Time_Minutes", 60}, {"Time_Seconds", 1}};
    const Unit* largest = std::ranges::find_if(units, [whole](const Unit& unit) { return whole >= unit.seconds; });
    // From 60 seconds on, the largest unit is minutes or more, so an entry always follows it.
    const Unit& next = largest[1];
    const LocSubstring most = LocSubstring(LocID(largest->key), {ToText(whole / largest->seconds)});
    // For 28080 seconds: 7 hours, then 28080 % 3600 = 2880, and 2880 / 60 = 48 minutes. For 3605
    // the rest is 0, and only the hour is told.
    const std::int64_t rest = whole % largest->seconds / next.seconds;
    return rest == 0 ? most
                     : LocSubstring(LocID("Time_TwoUnits"), {most, LocSubstring(LocID(next.key), {ToText(rest)})});
}

LocSubstring IntervalText(double seconds)
{
    return seconds < 60 ? LocSubstring(LocID("Time_Seconds"), {ToText(std::max(0.0, seconds), "0.#")})
                        : DurationText(seconds);
}
