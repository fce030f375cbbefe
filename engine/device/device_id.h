#pragma once

#include <string>

// Tells this device from all others, for accounts and reports: drawn at first use, then kept among the preferences.
std::string DeviceId();
