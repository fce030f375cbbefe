#pragma once

#include "engine/device/preferences.h"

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
