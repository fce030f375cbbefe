/*
 * Reads and writes go straight to three separate maps of the live save model, for whole numbers,
 * flags and texts, so one key can hold a different value in each.
 */
#include "game/state/generic_save_data.h"

#include "game/state/save_game_service.h"

// Looks the key up without adding it, so reading a default leaves nothing behind in the save. The
// caller gets a copy.
template <class T>
static T Get(const OrderedMap<std::string, T>& values, const std::string& key, T defaultVal)
{
    auto found = values.find(key);
    return found == values.end() ? defaultVal : found->second;
}

int GenericSaveData::GetInt(const std::string& key, int defaultVal)
{
    return Get(SaveGameService::SaveData().IntSaveData, key, defaultVal);
}

void GenericSaveData::SetInt(const std::string& key, int value)
{
    SaveGameService::SaveData().IntSaveData[key] = value;
}

bool GenericSaveData::GetBool(const std::string& key, bool defaultVal)
{
    return Get(SaveGameService::SaveData().BoolSaveData, key, defaultVal);
}

void GenericSaveData::SetBool(const std::string& key, bool value)
{
    SaveGameService::SaveData().BoolSaveData[key] = value;
}

std::string GenericSaveData::GetString(const std::string& key, const std::string& defaultVal)
{
    return Get(SaveGameService::SaveData().StringSaveData, key, defaultVal);
}

void GenericSaveData::SetString(const std::string& key, const std::string& value)
{
    SaveGameService::SaveData().StringSaveData[key] = value;
}
