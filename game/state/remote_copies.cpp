// The copies of a player's save, at the back end and on this device: reads them, lets him go on with the right one
// (save_choice.h), and keeps or deletes the others. What other players have here waits for them.
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "engine/loop/background.h"
#include "game/backend/server_service.h"
#include "game/framework/helpers/collections.h"
#include "game/records/backend_keys.h"
#include "game/records/global_state.h"
#include "game/state/data_manager.h"
#include "game/state/save_choice.h"
#include "game/state/save_game_service.h"
#include "game/state/save_messages.h"
#include "game/state/save_text.h"

#include <algorithm>

static constexpr size_t remoteFilesToKeep = 4;

// Players by name: an e-mail address, or this for whoever plays with the account that the device has by itself.
static constexpr const char* thisDevice = "device";

static std::string AsideKey(std::string_view player)
{
    return Format("{0}_{1}", SaveText::saveDataKey, player);
}

// What this device has for a player beside the game that is played: what lay here when somebody else signed in, and
// what there was no room for elsewhere.
static OrderedMap<std::string, std::string> CopiesAside(const DataProfile& profile, std::string_view player)
{
    OrderedMap<std::string, std::string> copies;
    for (std::string key = AsideKey(player); profile.ContainsKey(key); key += ".1")
        copies[key] = profile.ReadKeyedString(key);
    return copies;
}

static void LeaveAside(DataProfile& profile, std::string_view player, const std::string& text)
{
    std::string key = AsideKey(player);
    while (profile.ContainsKey(key) && profile.ReadKeyedString(key) != text)
        key += ".1";
    profile.WriteKey(key, text);
}

struct SaveCopy
{
    std::string name; // of the file
    std::string text;
    HashedDict::Decoded container;
    UserCoreData model;
    bool isPutBack = false;
};

static SaveCopy CopyOf(const std::string& name, const std::string& text, SaveText::Parsed parsed, bool isOfThisDevice)
{
    UserCoreData model = SaveText::ModelOf(parsed, isOfThisDevice);
    return {name, text, std::move(parsed.container), std::move(model)};
}

// Each is judged for itself, in a frame of its own. One that can't be read stays where it is.
using SaveCopies = std::vector<SaveCopy>;

static Task<std::shared_ptr<SaveCopies>> ReadCopies(OrderedMap<std::string, std::string> texts, std::string nameOfOwn)
{
    auto copies = std::make_shared<SaveCopies>();
    HashedDict::Prepare();
    for (const auto& [name, text] : texts)
    {
        auto parse = [text = text] { return SaveText::Parse(text); };
        SaveText::Parsed parsed = co_await RunInBackground(parse);
        try
        {
            copies->push_back(CopyOf(name, text, std::move(parsed), name.starts_with(nameOfOwn)));
        }
        catch (const Error& error)
        {
            Log::Warning(Format("The remote copy {0} can't be played: {1}", name, error.what()));
        }
    }
    co_return copies;
}

static bool IsPutBack(const DataProfile& profile)
{
    return profile.ReadKeyedBool(SaveText::keptAsideKey);
}

// It lies beside the game's own file from now on. False when that fails.
static bool KeepAside(const FoundSave& lost, const char* message)
{
    try
    {
        DataProfile aside;
        aside.WriteKey(SaveText::saveDataKey,
                       lost.copy ? lost.copy->text
                                 : HashedDict::StateMaker(SaveText::coreDataKey, ToJson(*lost.model))());
        aside.WriteKey(SaveText::keptAsideKey, true);
        const std::string path = DataManager::Instance()->KeepAside(aside);
        Log::Warning("A saved game that was played on its own is kept as " + path);
        SaveMessages::TellOfFile("Save_Aside_Title", message, path);
        return true;
    }
    catch (const FileError& error)
    {
        SaveMessages::TellThatDiskFailed(error.what());
        return false;
    }
}

// He goes on with the save that was chosen, and the others are kept. Returns the names of the copies for which there
// was no room: they have to stay where they lie. The live one lies nowhere else: without room it goes on itself.
static std::vector<std::string> CarryOut(SaveChoice choice)
{
    FoundSave& goesOn = choice.goesOn;
    const char* message = goesOn.isPutBack ? "Save_PutBack_Body" : "Save_Aside_Body";
    std::vector<std::string> unsafe;
    for (const FoundSave& lost : choice.lost)
    {
        if (KeepAside(lost, message))
            goesOn.model->NoteVisitsOf(*lost.model); // he hears of it once
        else
            unsafe.push_back((lost.copy ? lost : std::exchange(goesOn, lost)).copy->name);
    }
    if (goesOn.copy)
    {
        Log::Info("Going on with the save of " + goesOn.copy->name);
        SaveGameService::FinishWriting();                     // of the one that goes
        HashedDict::Adopt(std::move(goesOn.copy->container)); // with whatever else stands in it
        SaveGameService::ReplaceSaveData(std::move(goesOn.copy->model));
        SaveText::Profile()->WriteKey(SaveText::saveDataKey, goesOn.copy->text);
    }
    return unsafe;
}

static std::vector<std::string> GoOnWithFurthest(SaveCopies copies)
{
    std::vector<FoundSave> saves{{&SaveGameService::SaveData(), IsPutBack(*SaveText::Profile())}};
    for (SaveCopy& copy : copies)
        saves.push_back({&copy.model, copy.isPutBack, &copy});
    return CarryOut(ChooseSave(saves));
}

// "CoreData" or "CoreData_1.4.5". Whatever else lies there isn't the game's to delete.
static bool IsVersioned(std::string_view name)
{
    constexpr std::string_view start = "CoreData_";
    if (!name.starts_with(start))
        return name == "CoreData";
    auto isNumber = [](std::string_view part)
    { return !part.empty() && part.size() < 9 && part.find_first_not_of("0123456789") == part.npos; };
    return std::ranges::all_of(Split(name.substr(start.size()), '.'), isNumber);
}

// The oldest go first, by the version of the app that wrote them.
static Task<> DeleteOldRemoteData(std::vector<std::string> names)
{
    std::erase_if(names, [](const std::string& name) { return !IsVersioned(name); });
    std::ranges::sort(names, [](const std::string& a, const std::string& b)
                      { return UserCoreData::CompareFileNameVersions(a, b) < 0; });
    const size_t kept = SaveGameService::wipingData ? 0 : std::min(remoteFilesToKeep, names.size());
    names.resize(names.size() - kept);
    for (const std::string& name : names)
    {
        Log::Info(Format("Deleting old remote data ({0})...", name));
        co_await ServerService::Server().UserData->ClearAsync(name);
    }
}

// Those of this device that may go are gone. The others wait for his next login.
static void TidyAside(DataProfile& profile, std::string_view player, const OrderedMap<std::string, std::string>& aside,
                      const std::vector<std::string>& mayGo)
{
    for (const auto& [key, _] : aside)
        profile.DeleteKey(key);
    for (const auto& [key, text] : aside)
        if (!UvUtils::Contains(mayGo, key))
            LeaveAside(profile, player, text);
}

Task<std::string> SaveGameService::ReceiveCopies(OrderedMap<std::string, std::string> texts)
{
    Ref<DataProfile> profile = SaveText::Profile();
    std::string nextName = UserDataKeys::CoreDataVersioned;
    std::vector<std::string> mayGo;
    if (wipingData)
    {
        for (const auto& [name, _] : texts)
            mayGo.push_back(name);
        co_await DeleteOldRemoteData(std::move(mayGo));
        co_return nextName;
    }
    if (!profile || BalanceBot::IsBalanceBotRunning)
        co_return nextName;

    if (!profile->ownsFile)
        TakeInFoundSaves(); // the disk may have answered by now
    const std::string player = profile->ReadKeyedString(SaveText::ownerKey);
    const OrderedMap<std::string, std::string> aside = CopiesAside(*profile, player);
    OrderedMap<std::string, std::string> all = texts;
    for (const auto& [key, text] : aside)
        all[key] = text;
    std::shared_ptr<SaveCopies> copies = co_await ReadCopies(std::move(all), AsideKey(player));
    if (copies->empty() && !IsSaved())
        SaveMessages::TellOfUnreadSave();
    for (const SaveCopy& copy : *copies)
        mayGo.push_back(copy.name);

    const std::vector<std::string> unsafe = GoOnWithFurthest(std::move(*copies));
    std::erase_if(mayGo, [&](const std::string& name) { return UvUtils::Contains(unsafe, name); });
    if (unsafe.empty() && profile->DeleteKey(SaveText::keptAsideKey))
        SaveData().NoteVisit(UserCoreData::NewVisit(), 1); // to put it back was a deed: his other devices follow
    TidyAside(*profile, player, aside, mayGo);
    while (texts.contains(nextName) && !UvUtils::Contains(mayGo, nextName))
        nextName += ".1"; // perhaps only this answer was garbled
    co_await DeleteOldRemoteData(std::move(mayGo));
    co_return nextName;
}

Task<bool> SaveGameService::HasAllOf(std::string copy)
{
    HashedDict::Prepare();
    auto parse = [copy = std::move(copy)] { return SaveText::Parse(copy); };
    const SaveText::Parsed parsed = co_await RunInBackground(parse);
    try
    {
        co_return ::HasAllOf(SaveData(), SaveText::ModelOf(parsed));
    }
    catch (const Error& error)
    {
        Log::Warning(Format("The remote copy can't be read: {0}", error.what()));
        co_return false;
    }
}

// False as long as something of it lies nowhere else.
static bool TakeInSave(const std::string& path, const std::string& text, bool isPutBack)
{
    try
    {
        HashedDict::Prepare();
        std::vector<SaveCopy> copies;
        copies.push_back(CopyOf(path, text, SaveText::Parse(text), true));
        copies.back().isPutBack = isPutBack;
        return GoOnWithFurthest(std::move(copies)).empty();
    }
    catch (const Error& error)
    {
        Log::Warning(Format("The save in {0} can't be played: {1}", path, error.what()));
        return true;
    }
}

void SaveGameService::TakeInFoundSaves()
{
    Ref<DataProfile> profile = SaveText::Profile();
    if (!profile || wipingData || BalanceBot::IsBalanceBotRunning)
        return;
    for (const DataManager::FoundFile& file : DataManager::Instance()->FindUnread())
    {
        FinishWriting();
        const std::string text = file.profile->ReadKeyedString(SaveText::saveDataKey);
        const std::string owner = file.profile->ReadKeyedString(SaveText::ownerKey);
        const std::string player = profile->ReadKeyedString(SaveText::ownerKey);
        if (!owner.empty() && !player.empty() && owner != player)
        {
            LeaveAside(*profile, owner, text); // he finds it when he signs in
            file.profile->DeleteKey(SaveText::saveDataKey);
        }
        else if (!TakeInSave(file.path, text, IsPutBack(*file.profile)))
            continue; // the next start tries again
        profile->AddMissing(*file.profile);
        if (profile->SaveProfile())
            DataManager::Instance()->MarkStored(file);
    }
}

// Whose game is played

bool SaveGameService::IsSaved() const
{
    FinishWriting(); // the first one may be on its way
    const Ref<DataProfile> profile = SaveText::Profile();
    return profile && profile->ContainsKey(SaveText::saveDataKey);
}

// What lies here under this name is his, too.
static void AddName(DataProfile& profile, const std::string& player, const std::string& name)
{
    if (name.empty())
        return;
    const OrderedMap<std::string, std::string> copies = CopiesAside(profile, name);
    for (const auto& [key, _] : copies)
        profile.DeleteKey(key);
    for (const auto& [_, text] : copies)
        LeaveAside(profile, player, text);
    if (profile.ReadKeyedString(SaveText::ownerKey) == name)
        profile.WriteKey(SaveText::ownerKey, player);
}

// The address of the device's own account is no other player. It may belong to it only since he has played with it.
static std::string PlayerOf(DataProfile& profile, const SignedInPlayer& signedIn)
{
    if (!signedIn.deviceEmail.empty())
        profile.WriteKey(SaveText::deviceEmailKey, signedIn.deviceEmail);
    const std::string deviceEmail = profile.ReadKeyedString(SaveText::deviceEmailKey);
    const std::string player = signedIn.email.empty() || signedIn.email == deviceEmail ? thisDevice : signedIn.email;
    AddName(profile, thisDevice, deviceEmail);
    // Earlier versions named players by their accounts.
    AddName(profile, thisDevice, signedIn.deviceAccount);
    AddName(profile, thisDevice, Preferences::GetText("DEVICE_ACCOUNT"));
    AddName(profile, player, signedIn.account);
    return player;
}

void SaveGameService::SwitchTo(const SignedInPlayer& signedIn)
{
    Ref<DataProfile> profile = SaveText::Profile();
    if (!profile || wipingData || BalanceBot::IsBalanceBotRunning)
        return;
    FinishWriting(); // in the name of whoever has played it
    const std::string player = PlayerOf(*profile, signedIn), owner = profile->ReadKeyedString(SaveText::ownerKey);
    profile->WriteKey(SaveText::ownerKey, player);
    const bool isPlayer = owner == thisDevice || owner.find('@') != owner.npos;
    if (owner == player || !isPlayer) // nobody's, or that of an account that lies elsewhere: he has played it last
        return;
    if (profile->ContainsKey(SaveText::saveDataKey))
        LeaveAside(*profile, owner, profile->ReadKeyedString(SaveText::saveDataKey));
    profile->DeleteKey(SaveText::saveDataKey);
    profile->DeleteKey(SaveText::keptAsideKey);
    if (const auto his = CopiesAside(*profile, player); !his.empty())
    {
        const auto& [key, text] = *std::prev(his.end());
        profile->WriteKey(SaveText::saveDataKey, text);
        profile->DeleteKey(key);
    }
    LoadGameFromLocalStorage();
}

void SaveGameService::KeepInFile()
{
    const Ref<DataProfile> profile = SaveText::Profile();
    if (profile && profile->ReadKeyedString(SaveText::ownerKey) != thisDevice)
        KeepAside({&SaveData()}, "Save_Left_Body");
}
