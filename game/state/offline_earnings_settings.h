#pragma once

#include "engine/core/class_info.h"
#include "engine/core/date_time.h"

// What the city pays for the time that the player was away.
class OfflineEarningsSettings : public Object
{
public:
    static void Describe(Class<OfflineEarningsSettings>& c);

    TimeSpan TimeBeforeReset() const { return TimeSpan::FromMinutes(minutesAwayForReset); }
    TimeSpan TimePerCapo() const { return TimeSpan::FromMinutes(minutesPerCapo); }

    float minutesAwayForReset = 15; // the least time away that pays
    float adMultiplier = 3;         // for watching an advertisement
    float premiumMultiplier = 4;    // for gold
    double premiumMultiplierCost = 30;
    float minutesPerCapo = 15; // each hired capo makes up for so much
};
