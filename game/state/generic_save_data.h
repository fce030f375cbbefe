#pragma once

#include "engine/device/preferences.h"

#include <string>

// Values by key in the live save model, for stories and events that need no field of their own. Setting one does not
// save.
namespace GenericSaveData
{
int GetInt(const std::string& key, int defaultVal);
void SetInt(const std::string& key, int value);
bool GetBool(const std::string& key, bool defaultVal);
void SetBool(const std::string& key, bool value);
std::string GetString(const std::string& key, const std::string& defaultVal);
void SetString(const std::string& key, const std::string& value);
} // namespace GenericSaveData

// Texts that belong to this device and not to the player's save.
namespace LocalSaveData
{
inline void Save()
{
    Preferences::Flush();
}
inline bool HasStringKey(std::string_view key)
{
    return Preferences::HasKey(key);
}
inline std::string GetString(std::string_view key, std::string_view defaultVal)
{
    return Preferences::GetText(key, defaultVal);
}
inline void SetString(std::string_view key, std::string_view value)
{
    Preferences::SetText(key, value);
}
} // namespace LocalSaveData
