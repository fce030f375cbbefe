#pragma once

#include "engine/core/class_info.h"

#include <string>
#include <string_view>

// What this build is made for: content/Quillton/EnvironmentSettings.json, read at first use and fixed from then on.
namespace EnvironmentSettings
{
bool EnsureInstance(); // false, with an error in the log, when it can't be read; the next call tries again

std::string Name(); // "Production"; empty when it isn't known
std::string GetVariable(std::string_view name, std::string_view defaultValue = "");
} // namespace EnvironmentSettings

// Puts the outside services, such as reports and shop, into their development mode.
class ExternalSDKSettings : public Object
{
public:
    static void Describe(Class<ExternalSDKSettings>& c);

    // A build without these settings is one for developers.
    static bool IsDevEnabled(const Ref<ExternalSDKSettings>& settings) { return !settings || settings->isDev; }

    bool isDev = false;
};
