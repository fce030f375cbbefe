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

UserCoreData Read(std::string_view text, std::string_view key)
{
    constexpr LoadResult cleared = LoadResult::Modified | LoadResult::Error;
    LoadResult result = HashedDict::ReadState(text, cleared);
    if (result != LoadResult::Loaded)
    {
        HashedDict::ReadState("", cleared);
        throw GameException(Format("Local data load resulted in [{0}] state!", result));
    }
    UserCoreData saveData = UserCoreData::FromSaveText(HashedDict::GetString(key));
    MigrateOldSaveData(saveData);
    return saveData;
}
} // namespace SaveText
