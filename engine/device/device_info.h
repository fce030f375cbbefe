#pragma once

#include <string>

// Tells this device from all others, for accounts and reports: drawn at first use, then kept among the preferences.
std::string DeviceId();

// The language and country that the device speaks: "de_AT.UTF-8". Empty when it doesn't say.
std::string DeviceLocale();
std::string DeviceLanguage(); // "German", or "Unknown"
std::string DeviceRegion();   // "AT"
