#include "game/state/save_text.h"

#include "game/framework/helpers/game_exception.h"
#include "game/state/data_manager.h"
#include "game/state/hashed_dict.h"
#include "game/state/save_data_version_handler.h"

namespace SaveText
{
Ref<DataProfile> Profile()
{
    DataManager* manager = DataManager::Instance();
    return manager ? manager->GetProfile() : nullptr;
}

static void MigrateOldSaveData(UserCoreData& saveData)
{
    for (const auto& weapon : saveData.weapons)
    {
        std::erase(weapon->name, ' ');
        weapon->name = ToLower(weapon->name);
    }
    SaveDataVersionHandler::LoadSaveData(saveData);
}

Parsed Parse(std::string_view text, std::string_view key)
{
    Parsed parsed;
    parsed.container = HashedDict::Decode(text, LoadResult::Modified | LoadResult::Error);
    if (parsed.container.result != LoadResult::Loaded)
    {
        parsed.error = Format("Local data load resulted in [{0}] state!", parsed.container.result);
        return parsed;
    }
    try
    {
        parsed.model = Json::Parse(parsed.container.values[key].AsText());
        parsed.container.values.Remove(key); // each save brings its own
    }
    catch (const JsonError& error)
    {
        parsed.error = error.what();
    }
    return parsed;
}

UserCoreData ModelOf(const Parsed& parsed, bool isOfThisDevice)
{
    if (!parsed.error.empty())
        throw GameException(parsed.error);
    UserCoreData saveData = UserCoreData::FromSave(parsed.model);
    MigrateOldSaveData(saveData);
    if (isOfThisDevice && !parsed.model.Find("VI"))
        saveData.NoteVisit(UserCoreData::NewVisit(), 1);
    return saveData;
}

UserCoreData Read(std::string_view text, std::string_view key)
{
    HashedDict::Prepare();
    Parsed parsed = Parse(text, key);
    HashedDict::Adopt(std::move(parsed.container));
    return ModelOf(parsed, true);
}

void TakeOverFromBalanceBot()
{
    Ref<DataProfile> profile = Profile();
    if (!profile || !profile->ContainsKey(balanceBotKey) || !profile->ReadKeyedString(saveDataKey).empty())
        return;
    const UserCoreData played = Read(profile->ReadKeyedString(balanceBotKey), balanceBotKey);
    HashedDict::SetString(coreDataKey, played.ToSaveText());
    profile->WriteKey(saveDataKey, HashedDict::GetState());
    profile->SaveProfile();
}
} // namespace SaveText
