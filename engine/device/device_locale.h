#pragma once

#include <string>

// The language and country that the device speaks: "de_AT.UTF-8". Empty when it doesn't say.
std::string DeviceLocale();
