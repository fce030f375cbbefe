/*
 * Takes the locale from the first of three environment variables that isn't empty.
 */
#include "engine/device/device_locale.h"

#include <cstdlib>

std::string DeviceLocale()
{
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* locale = std::getenv(name); locale && *locale)
            return locale;
    return "";
}
