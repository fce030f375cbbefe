#include "game/state/save_game_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "engine/device/http.h"
#include "engine/device/preferences.h"
#include "engine/loop/background.h"
#include "engine/loop/frame_loop.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/data_manager.h"
#include "game/state/hashed_dict.h"
#include "game/state/save_text.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

static constexpr double minSecondsBetweenUploads = 15;

static std::optional<SaveType> dueSave; // asked for in this frame
static Task<> lastSave;
static bool diskFailureIsKnown = false; // to the player
static bool saveWasRead = false;        // else the file may still hold a game that is further

DESCRIBE(SaveGameService)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<TimeService, DunmarrowUIPanelService>(); // who saves needs the time, and may have to say something
}

void SaveGameService::InitEssentials()
{
    ISavedGame::Active = this;
    EventManager::Listen<UserLoggedInEvent>([] { ++SaveData().TotalLogins; });
    LoadGameFromLocalStorage();
    if (Time::FollowsGame() && SaveData().AppCloseTime_Ticks > 0)
        Time::FollowGame(SaveData().AppCloseTime_Ticks); // its clock goes on where the save ended
}

void SaveGameService::SaveNow()
{
    SaveGame();
    FinishWriting();
}

static UserCoreData& LiveModel()
{
    static UserCoreData saveData;
    return saveData;
}

UserCoreData& SaveGameService::SaveData()
{
    return LiveModel();
}

void SaveGameService::ReplaceSaveData(UserCoreData loaded)
{
    WriteDueSave(); // of the one that goes
    LiveModel() = std::move(loaded);
}

// Loading

void SaveGameService::LoadGameFromLocalStorage()
{
    FinishWriting();
    Ref<DataProfile> profile = SaveText::Profile();
    saveWasRead = bool(profile);
    if (BalanceBot::IsBalanceBotRunning)
    {
        bool goesOn = BalanceBot::UseExistingSave && HasSaveGame_BalanceBot();
        ReplaceSaveData(goesOn
                            ? SaveText::Read(profile->ReadKeyedString(SaveText::balanceBotKey), SaveText::balanceBotKey)
                            : UserCoreData());
        return Time::FollowGame(SaveData().AppCloseTime_Ticks); // a new game begins with the first year
    }
    const std::string saved = profile ? profile->ReadKeyedString(SaveText::saveDataKey) : "";
    if (saved.empty())
    {
        Log::Info("No save on this device: a new game begins");
        HashedDict::ReadState("", LoadResult::Error);
        return ReplaceSaveData({});
    }
    try
    {
        UserCoreData loaded = SaveText::Read(saved);
        bool isNewer = loaded.LastSavePlayTimeTicks > SaveData().LastSavePlayTimeTicks;
        Log::Info(Format("Loaded save data from local storage - overwriting current with newer: {0}", isNewer));
        if (isNewer)
            ReplaceSaveData(std::move(loaded));
    }
    catch (const Error& error)
    {
        Log::Info(Format("Couldn't load save game data! Data will be loaded from the server if available. "
                         "Exception:\n{0}",
                         error.what()));
        ReplaceSaveData({});
        profile->WriteKey(SaveText::unreadableKey, saved); // the next save doesn't take the player's last hope
    }
}

// Saving

static bool UploadIsDue(const UserCoreData& saveData, DateTime now)
{
    const DateTime last{saveData.LastUploadTimeTicks};
    return last > now || (now - last).TotalSeconds() > minSecondsBetweenUploads; // the clock may have been set back
}

void SaveGameService::SaveGame(SaveType forcedTypes, bool updateCityLeaveTime)
{
    if (BalanceBot::IsBalanceBotRunning || wipingData)
        return;
    DataManager* manager = DataManager::Instance();
    Ref<DataProfile> profile = manager ? manager->GetProfileToSave() : nullptr;
    if (!profile)
        return; // the log says why
    if (!std::exchange(saveWasRead, true) && profile->ContainsKey(SaveText::saveDataKey))
    {
        const std::int64_t playTime = SaveData().LastSavePlayTimeTicks;
        LoadGameFromLocalStorage();
        if (SaveData().LastSavePlayTimeTicks != playTime)
            return EventManager::Fire(BootBackToLoginEvent{}, profile); // everybody has to begin with the other save
    }
    if (!Http::IsNetworkReachable())
    {
        EventManager::Fire(ConnectionInteruptEvent{}, profile);
        Log::Warning("No internet connection, showing error popup");
        if ((forcedTypes & SaveType::Local) == SaveType::None)
            return;
        forcedTypes = SaveType::Local;
    }
    UserCoreData& saveData = SaveData();
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    if (forcedTypes == SaveType::None)
        forcedTypes = UploadIsDue(saveData, now) ? SaveType::Local | SaveType::Server : SaveType::Local;
    saveData.version = CurrentBundleVersion::Version;
    saveData.LastSavePlayTimeTicks = saveData.TotalPlayTimeTicks;
    if (updateCityLeaveTime)
        saveData.AppCloseTime_Ticks = now.ticks; // the city itself keeps the time up to which it has paid
    if (!canSaveToDisk)
        return;
    if (!dueSave)
        FrameLoop::Current().Poll(Phase::EndOfFrame,
                                  []
                                  {
                                      WriteDueSave();
                                      return true;
                                  });
    dueSave = dueSave.value_or(SaveType::None) | forcedTypes;
}

void SaveGameService::WriteDueSave()
{
    if (auto where = std::exchange(dueSave, {}))
        std::exchange(lastSave, Write(*where)).Forget();
}

// Making the container's text, compressing, encrypting and writing go on beside the frames.
Task<> SaveGameService::Write(SaveType where)
{
    UserCoreData& saveData = SaveData();
    const bool uploads = (where & SaveType::Server) != SaveType::None && ServerService::UserLoggedIn();
    Json model = ToJson(saveData);
    if (uploads)
        saveData.LastUploadTimeTicks = Service::Get<TimeService>().TimeUTC().ticks;
    std::function<std::string()> makeState = HashedDict::StateMaker(SaveText::coreDataKey, std::move(model));
    std::string coreData;
    try
    {
        if ((where & SaveType::Local) != SaveType::None)
            coreData = co_await DataManager::Instance()->SaveProfileInBackground(SaveText::saveDataKey, makeState);
        else
            coreData = co_await RunInBackground(makeState);
        diskFailureIsKnown = false;
    }
    catch (const FileError& error)
    {
        TellThatDiskFailed(error.what());
        coreData = makeState();
    }
    if (uploads && ServerService::UserLoggedIn())
        co_await ServerService::User().SaveCoreDataAsync(std::move(coreData));
}

// Once: he can play on, and each save tries again.
void SaveGameService::TellThatDiskFailed(const std::string& reason)
{
    Log::Warning("The game can't be saved on this device: " + reason);
    if (std::exchange(diskFailureIsKnown, true))
        return;
    if (auto panels = Service::TryGet<DunmarrowUIPanelService>())
        panels->ShowInfoPopup("Save_Failed_Title", "Save_Failed_Body");
}

Task<> SaveGameService::FinishSaving()
{
    WriteDueSave();
    co_await lastSave;
}

void SaveGameService::FinishWriting()
{
    WriteDueSave();
    if (DataManager* manager = DataManager::Instance())
        manager->FinishSaving();
}

// The automated player

void SaveGameService::SaveGame_BalanceBot()
{
    Ref<DataProfile> profile = SaveText::Profile();
    if (!canSaveToDisk || !profile)
        return;
    if (Time::Scale() > 0)
        Preferences::SetFloat("BalanceBot_TimeScale", Time::Scale());
    if (HashedDict::LoadState() == LoadResult::Unloaded)
        HashedDict::ReadState("", LoadResult::Error);
    SaveData().version = CurrentBundleVersion::Version;
    SaveData().LastSavePlayTimeTicks = SaveData().TotalPlayTimeTicks;
    SaveData().AppCloseTime_Ticks = Service::Get<TimeService>().TimeUTC().ticks;
    HashedDict::SetString(SaveText::balanceBotKey, SaveData().ToSaveText());
    profile->WriteKey(SaveText::balanceBotKey, HashedDict::GetState());
    profile->SaveProfile();
}

bool SaveGameService::HasSaveGame_BalanceBot()
{
    Ref<DataProfile> profile = SaveText::Profile();
    return profile && profile->ContainsKey(SaveText::balanceBotKey);
}

void SaveGameService::DeleteSaveGame_BalanceBot()
{
    Preferences::DeleteKey("BalanceBot_TimeScale");
    if (!HasSaveGame_BalanceBot())
        return;
    SaveText::Profile()->DeleteKey(SaveText::balanceBotKey);
    SaveText::Profile()->SaveProfile();
}

int SaveGameService::GetSavedCityNumber_BalanceBot()
{
    if (!HasSaveGame_BalanceBot())
        return 0;
    return SaveText::Read(SaveText::Profile()->ReadKeyedString(SaveText::balanceBotKey), SaveText::balanceBotKey)
        .CityData.CityIndex;
}

// The developers' wipe

Task<> SaveGameService::Debug_ClearAllDataAsync()
{
    FinishWriting();
    wipingData = true;
    if (Ref<DataProfile> profile = SaveText::Profile())
    {
        profile->ClearKeys();
        profile->SaveProfile();
    }
    try
    {
        co_await ServerService::User().FetchLargeUserDataAsync();
    }
    catch (const Error& error)
    {
        Log::Error(Format("Couldn't clear the server's data! Ignoring...\n{0}", error.what()));
    }
    DataManager::Instance()->DeleteProfileData();
    FrameLoop::Current().Quit();
}
