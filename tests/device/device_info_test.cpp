/*
 * Checks which environment variable decides the languages by setting them all for each case.
 */
#include "engine/device/device_info.h"

#include <cstdlib>
#include <gtest/gtest.h>

TEST(DeviceInfo, TheLanguagesThatSomebodyChoseComeBeforeThatOfHisSystem)
{
    const std::string before = DeviceLocale();
    struct Case
    {
        const char *all, *chosen, *usual, *read;
    };
    // LC_ALL wins over LANGUAGE, which wins over LANG, unless LANG is C or POSIX. An empty value
    // counts as not set.
    for (const Case& device : {Case{"", "ca:es:en", "de_AT.UTF-8", "ca:es:en"},
                               Case{"", "", "de_AT.UTF-8", "de_AT.UTF-8"}, Case{"", "de", "C.UTF-8", "C.UTF-8"},
                               Case{"", "de", "POSIX", "POSIX"}, Case{"fr_FR", "de", "it_IT", "fr_FR"}})
    {
        unsetenv("LC_MESSAGES");
        setenv("LC_ALL", device.all, 1);
        setenv("LANGUAGE", device.chosen, 1);
        setenv("LANG", device.usual, 1);
        EXPECT_EQ(DeviceLanguages(), device.read);
    }
    unsetenv("LANGUAGE");
    setenv("LC_ALL", before.c_str(), 1);
}
