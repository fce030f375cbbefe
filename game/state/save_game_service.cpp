#include "game/state/save_game_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/http.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/services/service.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/data_manager.h"
#include "game/state/hashed_dict.h"
#include "game/state/time_service.h"

// In the profile: the container of the save, and what was there when a new game had to begin.
static constexpr std::string_view saveDataKey = "SaveData";
static constexpr std::string_view unreadableDataKey = "UnreadableSaveData";

static bool saveWasRead = false; // else the file may still hold a game that is further

static constexpr std::string_view coreDataKey = "CoreData"; // in the container

DESCRIBE(SaveGameService)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<TimeService>(); // who saves needs the time
}

UserCoreData& SaveGameService::SaveData()
{
    static UserCoreData saveData;
    return saveData;
}

static Ref<DataProfile> Profile()
{
    DataManager* manager = DataManager::Instance();
    return manager ? manager->GetProfile() : nullptr;
}

static UserCoreData ReadCoreDataFromHashedState(std::string_view text)
{
    constexpr LoadResult cleared = LoadResult::Modified | LoadResult::Error;
    LoadResult result = HashedDict::ReadState(text, cleared);
    if (result == LoadResult::Loaded)
        return UserCoreData::FromSaveText(HashedDict::GetString(coreDataKey));
    std::string reason = Format("Local data load resulted in [{0}] state!", result);
    if (text.empty())
        throw Error(reason); // the first start is nobody's fault
    HashedDict::ReadState("", cleared);
    throw GameException(reason);
}

void SaveGameService::LoadGameFromLocalStorage()
{
    Ref<DataProfile> profile = Profile();
    saveWasRead = bool(profile);
    std::string saved = profile ? profile->ReadKeyedString(saveDataKey) : "";
    try
    {
        UserCoreData loaded = ReadCoreDataFromHashedState(saved);
        bool isNewer = loaded.LastSavePlayTimeTicks > SaveData().LastSavePlayTimeTicks;
        Log::Info(Format("Loaded save data from local storage - overwriting current with newer: {0}", isNewer));
        if (isNewer)
            ReplaceSaveData(std::move(loaded));
    }
    catch (const Error& error)
    {
        Log::Info(Format("Couldn't load save game data! A new game begins. Exception:\n{0}", error.what()));
        ReplaceSaveData({});
        if (!saved.empty())
            profile->WriteKey(unreadableDataKey, saved); // the next save doesn't take the player's last hope
    }
}

void SaveGameService::SaveGame()
{
    if (BalanceBot::IsBalanceBotRunning || wipingData)
        return;
    DataManager* manager = DataManager::Instance();
    Ref<DataProfile> profile = manager ? manager->GetProfileToSave() : nullptr;
    if (!profile)
        return; // the log says why
    if (!std::exchange(saveWasRead, true) && profile->ContainsKey(saveDataKey))
        LoadGameFromLocalStorage();
    if (!Http::IsNetworkReachable())
    {
        EventManager::Fire(ConnectionInteruptEvent{}, profile);
        Log::Warning("No internet connection, showing error popup");
        return;
    }
    UserCoreData& saveData = SaveData();
    std::int64_t now = Service::Get<TimeService>().TimeUTC().ticks;
    saveData.version = CurrentBundleVersion::Version;
    saveData.LastSavePlayTimeTicks = saveData.TotalPlayTimeTicks;
    saveData.AppCloseTime_Ticks = now;
    if (CitySceneState::SceneActive)
        saveData.CityData.CityLeaveTime_Ticks = now;
    if (!canSaveToDisk)
        return;
    HashedDict::SetString(coreDataKey, saveData.ToSaveText());
    profile->WriteKey(saveDataKey, HashedDict::GetState());
    profile->SaveProfile();
}
