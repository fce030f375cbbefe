/*
 * Hands reads and writes straight to the device's preferences; a write reports true without
 * checking anything.
 */
#include "game/state/keyed_data.h"

#include "engine/device/preferences.h"

KeyedPlayerPrefs KeyedPlayerPrefs::Instance;

int KeyedPlayerPrefs::ReadKeyedInt(std::string_view key, int defaultValue) const
{
    return Preferences::GetInt(key, defaultValue);
}

bool KeyedPlayerPrefs::WriteKey(std::string_view key, int value)
{
    Preferences::SetInt(key, value);
    return true;
}
