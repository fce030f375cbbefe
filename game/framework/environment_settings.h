#pragma once

#include <string>
#include <string_view>

// What this build is made for: content/Quillton/EnvironmentSettings.json, read at first use and fixed from then on.
namespace EnvironmentSettings
{
bool EnsureInstance(); // false, with an error in the log, when it can't be read; the next call tries again

std::string Name(); // "Production"; empty when it isn't known
std::string GetVariable(std::string_view name, std::string_view defaultValue = "");
} // namespace EnvironmentSettings
