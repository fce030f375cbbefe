#pragma once

#include <cstdint>
#include <string>

// Tells this device from all others, for accounts and reports: drawn at first use, then kept among the preferences.
std::string DeviceId();

// The language and country that the device speaks: "de_AT.UTF-8". Empty when it doesn't say.
std::string DeviceLocale();
std::string DeviceLanguage(); // "German", or "Unknown"
std::string DeviceRegion();   // "AT"

// The locales of all languages that the player reads, the best first: "ca:es:en", or as above.
std::string DeviceLanguages();

// What the system says of this process, in bytes.
struct MemoryUse
{
    std::int64_t resident = 0; // all that lies in the memory of the device
    std::int64_t own = 0;      // without what it shares with files and with others
    std::int64_t reserved = 0; // for data, whether it lies there or not
};
MemoryUse MemoryOfProcess();
