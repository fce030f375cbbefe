// Which save a player goes on with, when he signs in: the one on this device, or a copy from the back end.
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/loop/background.h"
#include "game/backend/server_service.h"
#include "game/records/backend_keys.h"
#include "game/records/global_state.h"
#include "game/state/data_profile.h"
#include "game/state/save_game_service.h"
#include "game/state/save_text.h"

#include <algorithm>

static constexpr size_t remoteFilesToKeep = 4;

static std::string AsideKey(std::string_view accountId)
{
    return Format("{0}_{1}", SaveText::saveDataKey, accountId);
}

struct SaveCopy
{
    std::string name; // of the file
    HashedDict::Decoded container;
    UserCoreData model;
};

// Each is judged for itself, in a frame of its own. One that can't be read stays where it is, and a last hope stays
// here, too.
using SaveCopies = std::vector<SaveCopy>;

static Task<std::shared_ptr<SaveCopies>> ReadCopies(OrderedMap<std::string, std::string> texts,
                                                    Ref<DataProfile> profile)
{
    auto copies = std::make_shared<SaveCopies>();
    HashedDict::Prepare();
    for (const auto& [name, text] : texts)
    {
        auto parse = [&text] { return SaveText::Parse(text); };
        SaveText::Parsed parsed = co_await RunInBackground(parse);
        try
        {
            UserCoreData model = SaveText::ModelOf(parsed);
            copies->push_back({name, std::move(parsed.container), std::move(model)});
        }
        catch (const Error& error)
        {
            Log::Warning(Format("The remote copy {0} can't be played: {1}", name, error.what()));
            profile->WriteKey(Format("{0}_{1}", SaveText::unreadableKey, name), text);
        }
    }
    co_return copies;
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

Task<std::string> SaveGameService::ReceiveRemoteCopies(OrderedMap<std::string, std::string> texts,
                                                       std::string accountId)
{
    Ref<DataProfile> profile = SaveText::Profile();
    std::vector<std::string> names;
    std::string nextName = UserDataKeys::CoreDataVersioned;
    if (wipingData)
        for (const auto& [name, text] : texts)
            names.push_back(name);
    if (profile && !wipingData && !BalanceBot::IsBalanceBotRunning)
    {
        // What he left here when somebody else signed in is one of his copies.
        OrderedMap<std::string, std::string> all = texts;
        const std::string aside = profile->ReadKeyedString(AsideKey(accountId));
        if (!aside.empty())
            all[AsideKey(accountId)] = aside;
        std::shared_ptr<SaveCopies> copies = co_await ReadCopies(std::move(all), profile);
        for (const SaveCopy& copy : *copies)
            names.push_back(copy.name);
        ChooseSave(std::move(*copies), *profile, accountId);
        while (texts.contains(nextName) && std::ranges::find(names, nextName) == names.end())
            nextName += ".1"; // perhaps only this answer was garbled
    }
    co_await DeleteOldRemoteData(std::move(names));
    co_return nextName;
}

void SaveGameService::ChooseSave(std::vector<SaveCopy> copies, DataProfile& profile, const std::string& accountId)
{
    FinishWriting();
    auto furthest = std::ranges::max_element(copies, [](const SaveCopy& a, const SaveCopy& b)
                                             { return UserCoreData::CompareProgress(&a.model, &b.model) < 0; });

    // Nobody's save, and that of an account without copies of its own, belongs to whoever signs in.
    const std::string owner = profile.ReadKeyedString(SaveText::ownerKey);
    const bool isAnothers = !owner.empty() && owner != accountId && furthest != copies.end();
    if (isAnothers)
        profile.WriteKey(AsideKey(owner), profile.ReadKeyedString(SaveText::saveDataKey));
    profile.WriteKey(SaveText::ownerKey, accountId);

    const int further = furthest == copies.end() ? -1 : UserCoreData::CompareProgress(&furthest->model, &SaveData());
    if (isAnothers || further > 0)
    {
        Log::Info(Format("Received save data from the server - going on with {0}", furthest->name));
        HashedDict::Adopt(std::move(furthest->container)); // with whatever else stands in it
        ReplaceSaveData(std::move(furthest->model));
    }
    else if (further == 0)
        Log::Info("Received save data from the server - same progress as current, ignoring...");
    profile.DeleteKey(AsideKey(accountId));
}

// One of nobody's belongs to whoever signs in, as above.
bool SaveGameService::HasSaveOf(std::string_view accountId)
{
    FinishWriting(); // the first one may be on its way
    Ref<DataProfile> profile = SaveText::Profile();
    if (!profile || !profile->ContainsKey(SaveText::saveDataKey))
        return false;
    const std::string owner = profile->ReadKeyedString(SaveText::ownerKey);
    return owner.empty() || owner == accountId;
}
