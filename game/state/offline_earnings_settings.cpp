/*
 * Gives the fields of the settings the text names by which they can be found; the header holds the
 * values a new object starts with.
 */
#include "game/state/offline_earnings_settings.h"

#include "engine/core/value_types.h"

DESCRIBE(OfflineEarningsSettings)
{
    c.Field("minutesAwayForReset", &OfflineEarningsSettings::minutesAwayForReset);
    c.Field("adMultiplier", &OfflineEarningsSettings::adMultiplier);
    c.Field("premiumMultiplier", &OfflineEarningsSettings::premiumMultiplier);
    c.Field("premiumMultiplierCost", &OfflineEarningsSettings::premiumMultiplierCost);
    c.Field("minutesPerCapo", &OfflineEarningsSettings::minutesPerCapo);
}
