#include "game/state/save_game_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "engine/device/http.h"
#include "engine/device/preferences.h"
#include "engine/loop/background.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/waits.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/records/play_session.h"
#include "game/state/data_manager.h"
#include "game/state/hashed_dict.h"
#include "game/state/save_messages.h"
#include "game/state/save_text.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

static constexpr double minSecondsBetweenUploads = 15;

static std::optional<SaveType> dueSave; // asked for in this frame
static Task<> lastSave;
static std::string visit;   // this time of playing, in the live model
static int earnedDeeds = 0; // that came some time after his last touch
static int notedDeeds = 0;  // of all, in the live model

DESCRIBE(SaveGameService)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<TimeService, DunmarrowUIPanelService>(); // who saves needs the time, and may have to say something
}

void SaveGameService::InitEssentials()
{
    ISavedGame::Active = this;
    SaveMessages::Forget();
    EventManager::Listen<UserLoggedInEvent>([] { ++SaveData().TotalLogins; });
    LoadGameFromLocalStorage();
    if (Time::FollowsGame() && SaveData().AppCloseTime_Ticks > 0)
        Time::FollowGame(SaveData().AppCloseTime_Ticks); // its clock goes on where the save ended
}

static int CountDeeds()
{
    return PlaySession::TouchCount() + earnedDeeds;
}

// A fight isn't saved before it has its results.
static bool MaySaveInPauses()
{
    const auto& panels = Service::Get<DunmarrowUIPanelService>();
    return CitySceneState::SceneActive || MansionSceneState::SceneActive ||
           panels.PanelIsActive(UIPanelIds::Shootout_PostCombatResults) ||
           panels.PanelIsActive(UIPanelIds::Shootout_PostCombatResults_DC);
}

// Whoever stops playing may go on with another device, which has to know what he did last.
static Task<> SaveInPauses()
{
    constexpr double pause = 8; // the back end takes no save within 7 seconds of the last
    int deeds = CountDeeds(), savedDeeds = deeds;
    double lastAt = 0;
    for (;;)
    {
        co_await NextFrame();
        if (std::exchange(deeds, CountDeeds()) != CountDeeds())
            lastAt = Time::Unscaled();
        if (deeds == savedDeeds || !MaySaveInPauses() || Time::Unscaled() - lastAt < pause)
            continue;
        savedDeeds = deeds;
        SaveGameService::SaveGame(SaveType::Local | SaveType::Server);
    }
}

void SaveGameService::InitFinal()
{
    SaveInPauses().Forget();
    SaveMessages::ExpectReader();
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
    PlaySession::End();
    LiveModel() = std::move(loaded);
    ++number;
    visit.clear();
    notedDeeds = CountDeeds();
}

// Loading

void SaveGameService::LoadGameFromLocalStorage()
{
    FinishWriting();
    Ref<DataProfile> profile = SaveText::Profile();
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
        ReplaceSaveData({});
        return TakeInFoundSaves();
    }
    try
    {
        ReplaceSaveData(SaveText::Read(saved));
        Log::Info("Loaded save data from local storage");
    }
    catch (const Error& error)
    {
        Log::Info(Format("Couldn't load save game data! Data will be loaded from the server if available. "
                         "Exception:\n{0}",
                         error.what()));
        ReplaceSaveData({});
        profile->WriteKey(SaveText::unreadableKey, saved); // the next save doesn't take the player's last hope
    }
    TakeInFoundSaves();
}

// Saving

static bool UploadIsDue(const UserCoreData& saveData, DateTime now)
{
    const DateTime last{saveData.LastUploadTimeTicks};
    return last > now || (now - last).TotalSeconds() > minSecondsBetweenUploads; // the clock may have been set back
}

// From now on the save holds something that no other device knows.
static void NoteVisit(UserCoreData& saveData)
{
    if (visit.empty())
        visit = UserCoreData::NewVisit();
    saveData.NoteVisit(visit, saveData.Visits[visit] + 1);
}

// While the game looks for another device, nothing counts: he may have to go on with the other save.
static void NoteDeeds(UserCoreData& saveData)
{
    if (!ServerService::IsLookingForOtherDevice() && std::exchange(notedDeeds, CountDeeds()) != CountDeeds())
        NoteVisit(saveData);
}

void SaveGameService::NoteDeed()
{
    ++earnedDeeds;
    NoteDeeds(SaveData());
}

void SaveGameService::SaveGame(SaveType forcedTypes, bool updateCityLeaveTime)
{
    if (BalanceBot::IsBalanceBotRunning || wipingData)
        return;
    Ref<DataProfile> profile = SaveText::Profile();
    if (!profile)
        return; // the log says why
    if (!Http::IsNetworkReachable())
    {
        EventManager::FireGuarded(ConnectionInteruptEvent{}, profile);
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
    NoteDeeds(saveData);
    if (updateCityLeaveTime)
        Service::Get<TimeService>().NotePresence(); // the city itself keeps the time up to which it has paid
    if (!canSaveToDisk)
        return;
    // One that couldn't be read when the game began may have come back. Whoever goes on with it begins anew.
    auto findOrWrite = []
    {
        const int played = number;
        const std::optional<SaveType> due = std::exchange(dueSave, {});
        const Ref<DataProfile> profile = SaveText::Profile();
        if (due && !profile->ownsFile)
            TakeInFoundSaves();
        if (number != played)
            EventManager::FireGuarded(BootBackToLoginEvent{}, profile);
        else
            dueSave = due;
        WriteDueSave();
        return true;
    };
    if (!dueSave)
        FrameLoop::Current().Poll(Phase::EndOfFrame, findOrWrite);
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
    const int written = number;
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
        SaveMessages::NoteThatDiskWorks();
    }
    catch (const FileError& error)
    {
        SaveMessages::TellThatDiskFailed(error.what());
        coreData = makeState();
        SaveText::Profile()->WriteKey(SaveText::saveDataKey, coreData); // it goes on from there until it ends
    }
    if (uploads && ServerService::UserLoggedIn() && number == written)
        co_await ServerService::User().SaveCoreDataAsync(std::move(coreData));
}

Task<> SaveGameService::FinishSaving()
{
    WriteDueSave();
    co_await lastSave;
}

Task<> SaveGameService::SaveForOtherDevices()
{
    constexpr double patience = 2;
    if (SaveData().TotalLogins == 0)
        co_return; // his copies may be on their way, and this empty model would pass for his game
    if (ServerService::UserLoggedIn())
        ServerService::User().uploadsAtOnce = true;
    const double end = Time::Unscaled() + patience;
    const int played = number;
    for (bool isAgain = true; isAgain && number == played && Time::Unscaled() < end;)
    {
        const bool wasLooking = ServerService::IsLookingForOtherDevice(); // an upload would only wait for that
        SaveGame(wasLooking ? SaveType::Local : SaveType::Local | SaveType::Server);
        const auto visits = SaveData().Visits;
        const Task<> saved = FinishSaving();
        auto isOver = [&]
        { return (saved.IsDone() && !ServerService::IsLookingForOtherDevice()) || Time::Unscaled() >= end; };
        co_await WaitUntil(isOver);
        isAgain = wasLooking || SaveData().Visits != visits; // his first steps count now, or a fight has ended
    }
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
    Preferences::SetFloat("BalanceBot_TimeScale", Service::Get<TimeService>().DebugSpeed());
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
