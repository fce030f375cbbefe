/*
 * Keeps the game's one profile in memory and its file on disk, and moves a file it could not read
 * aside before writing in its place. GetProfile loads the file or falls back to a copy of a
 * default. A save first brings in what a background save has made, then makes room, then writes.
 * The flag ownsFile carries the outcome of loading over to saving: it says whether the file at the
 * profile's path may be replaced. Files set aside are told apart by a word, by which FindUnread
 * finds them again.
 */
#include "game/state/data_manager.h"

#include "engine/core/log.h"
#include "engine/core/safe_path.h"
#include "engine/device/files.h"
#include "engine/device/settings.h"
#include "engine/loop/background.h"

#include <algorithm>

namespace DataIOUtility
{
static constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";

std::string GetStoragePath(const std::string& name, const std::string& extension, const std::string& subDirectory)
{
    std::string path = subDirectory + "/" + name + "." + extension;
    std::ranges::replace(path, '\\', '/');
    return SafePath(Files::DataFolder(), path);
}

Ref<DataProfile> CloneProfileFromBase(const Ref<DataProfile>& base, const ClassInfo& profileType)
{
    // The copy is made in the base's own class, which may be derived from the one asked for. The
    // opposite, a plain base for a derived type, is refused.
    const ClassInfo& baseType = base->GetClass();
    if (!baseType.Is(profileType))
    {
        Log::Error(Format("DataIOUtility is unable to clone the base profile '{0}' for use as type '{1}' as they are "
                          "non-compatible",
                          base->name, profileType.Name()));
        return nullptr;
    }
    auto clone = baseType.Create().As<DataProfile>();
    baseType.CopyFields(dynamic_cast<void*>(clone.Get()), dynamic_cast<const void*>(base.Get()), ObjectCopies());
    return clone;
}

std::string WriteProfile(const DataProfile& profile, const DataProcessingBlock& processingBlock)
{
    std::string text(byteOrderMark);
    profile.GetClass().WriteFields(dynamic_cast<const void*>(&profile)).DumpTo(text);
    return processingBlock.SaveData(std::move(text));
}

Ref<DataProfile> ReadProfile(std::string bytes, const ClassInfo& profileType,
                             const DataProcessingBlock& processingBlock)
{
    std::string text = processingBlock.LoadData(std::move(bytes));
    // An empty or all-zero text gives npos, and npos + 1 wraps to 0, so Json::Parse gets an empty
    // string.
    text.resize(text.find_last_not_of('\0') + 1); // what zero padding leaves behind
    Json json = Json::Parse(text);
    auto profile = profileType.Create().As<DataProfile>();
    LenientReader reader;
    profileType.ReadFields(dynamic_cast<void*>(profile.Get()), json, reader);
    if (reader.Problems() > 0)
        throw Error(Format("Unable to deserialise data for profile of type '{0}' via the serialiser interface '{1}'",
                           profileType.Name(), "JSON"));
    return profile;
}
} // namespace DataIOUtility

DESCRIBE(DataManagerBase)
{
    FIELDS(dataStorageSubDirectory, dataStorageExtension, saveActiveOnDestroy, processProfileSaves, processingBlock);
}

DESCRIBE(DataManager)
{
    c.Extends<DataManagerBase>();
    FIELDS(dataFileName);
}

// With the defaults the joined text for "default" is SaveData//default.data, as both the setting
// and GetStoragePath bring a slash.
std::string DataManagerBase::PathOf(const std::string& fileName) const
{
    return DataIOUtility::GetStoragePath(fileName, dataStorageExtension, dataStorageSubDirectory);
}

void DataManagerBase::LogFailedLoad(const ClassInfo& profileType, std::string_view forWhom, const Error& error) const
{
    Log::Error(Format("{0} is unable to load a profile of type '{1}'{2}. ERROR: {3}", GetClass().Name(),
                      profileType.Name(), forWhom, error.what()));
}

// Why a file was set aside, in its name
static constexpr std::string_view unread = "unread";
static constexpr std::string_view stored = "stored";
static constexpr std::string_view otherGame = "other";

Ref<DataProfile> DataManagerBase::Load(const ClassInfo& profileType, const std::string& fileName,
                                       std::string_view forWhom)
{
    const std::string path = PathOf(fileName);
    // Follows how far the loading has come: an error before the bytes are there sets the file
    // aside as "unread", one after that as "damaged".
    std::string_view why = unread;
    try
    {
        std::optional<std::string> bytes = Files::Read(path);
        if (!bytes)
            return nullptr;
        why = "damaged";
        Ref<DataProfile> profile = DataIOUtility::ReadProfile(std::move(*bytes), profileType, processingBlock);
        profile->ownsFile = true;
        return profile;
    }
    catch (const Error& error)
    {
        LogFailedLoad(profileType, forWhom, error);
        // After a shortage the file stays in place. The profile made instead has ownsFile false,
        // so MakeRoom looks at the file again before a save.
        if (auto* unreadable = dynamic_cast<const FileError*>(&error); unreadable && unreadable->IsShortage())
            return nullptr;
    }
    lastSetAside = Files::SetAside(path, why);
    Log::Error(Format("The {0} file is kept as {1}", why, lastSetAside));
    return nullptr;
}

Ref<DataProfile> DataManagerBase::Establish(const ClassInfo& profileType, const std::string& fileName,
                                            std::string_view forWhom, const Ref<DataProfile>& overrideProfile,
                                            const Ref<DataProfile>& defaultProfile)
{
    if (!profileType.Is<DataProfile>())
    {
        Log::Error(Format("{0} was unable to retrieve data for the profile. Something went wrong", GetClass().Name()));
        return nullptr;
    }
    Ref<DataProfile> profile;
    try
    {
        if (!overrideProfile)
            profile = Load(profileType, fileName, forWhom);
    }
    catch (const FileError& error)
    {
        Log::Error(error.what()); // it stays where it is
    }
    catch (const Error& error)
    {
        LogFailedLoad(profileType, forWhom, error);
        return nullptr;
    }
    if (!profile)
    {
        // An override wins over the file, which isn't even read; the default is for when loading
        // brought nothing.
        const Ref<DataProfile>& base = overrideProfile ? overrideProfile : defaultProfile;
        profile =
            base ? DataIOUtility::CloneProfileFromBase(base, profileType) : profileType.Create().As<DataProfile>();
        if (!profile)
            return nullptr;
        // With an override the next save replaces the file; otherwise MakeRoom first sets aside
        // what lies there.
        profile->ownsFile = bool(overrideProfile);
    }
    profile->name = fileName;
    profile->IsManaged = true;
    // The callback refers to this manager, so Release has to take it out again before the manager
    // goes.
    profile->OnSaveProfile.emplace_back(this, &DataManagerBase::OnSaveRequest);
    return profile;
}

void DataManagerBase::MakeRoom(const DataProfile& profile) const
{
    const std::string path = PathOf(profile.name);
    if (profile.ownsFile || !Files::Exists(path))
        return;
    try
    {
        // What is read is thrown away; this is to learn whether the disk answers. A shortage stops
        // the save with the old file untouched. A file that reads well, or fails in another way,
        // is set aside below.
        Files::Read(path);
    }
    catch (const FileError& error)
    {
        if (error.IsShortage())
            throw; // what can't be read now can't be written either
    }
    Log::Warning("A file that wasn't read is kept as " + Files::SetAside(path, unread));
}

void DataManagerBase::Release(DataProfile& profile)
{
    std::erase(profile.OnSaveProfile, Callback<bool(DataProfile&)>(this, &DataManagerBase::OnSaveRequest));
    profile.IsManaged = false;
}

bool DataManagerBase::Write(DataProfile& profile) const
{
    if (!processProfileSaves)
        return true;
    try
    {
        MakeRoom(profile);
        Files::Write(PathOf(profile.name), DataIOUtility::WriteProfile(profile, processingBlock));
        // Set after the write: had that failed, the next save would still have to look at what
        // lies there.
        profile.ownsFile = true;
        return true;
    }
    catch (const Error& error)
    {
        Log::Error(Format("{0} is unable to save the profile '{1}' as an error occurred. ERROR: {2}", GetClass().Name(),
                          profile.name, error.what()));
        return false;
    }
}

void DataManagerBase::CheckType(const DataProfile& profile, const ClassInfo& profileType) const
{
    if (!profile.GetClass().Is(profileType))
        throw InvalidOperationError(Format("{0} is unable to load the profile '{1}' as the type '{2}'",
                                           GetClass().Name(), profile.name, profileType.Name()));
}

static Ref<DataManager> instance;

DataManager* DataManager::Instance()
{
    if (!instance)
    {
        auto made = New<DataManager>();
        // Kept only when the settings were read, so after a failure the next call tries again.
        if (ReadSettings(*made))
            instance = made;
    }
    return instance.Get();
}

void DataManager::Unload()
{
    if (!instance)
        return;
    instance->FinishSaving();
    if (instance->saveActiveOnDestroy)
        instance->CloseProfile();
    else if (instance->loadedProfile)
        instance->Release(*instance->loadedProfile);
    instance = nullptr;
}

Ref<DataProfile> DataManager::GetProfile(const ClassInfo& profileType)
{
    if (loadedProfile)
        CheckType(*loadedProfile, profileType);
    else
        loadedProfile = Establish(profileType, dataFileName, "", debugOverrideDataProfile, defaultDataProfile);
    return loadedProfile;
}

std::vector<DataManager::FoundFile> DataManager::FindUnread() const
{
    std::vector<FoundFile> found;
    try
    {
        // A file left in place after a shortage is set aside here first, or the search below would
        // miss it. Say the disk failed at the start and the game runs on a new profile with
        // ownsFile false: now the file reads well, becomes "unread" and is found.
        if (loadedProfile)
            MakeRoom(*loadedProfile);
        for (const std::string& path : Files::FindAside(PathOf(dataFileName), unread))
            if (Ref<DataProfile> profile = ReadAside(path))
                found.push_back({path, profile});
    }
    catch (const FileError&)
    {
        // nothing more can be read now; a save will tell the player
    }
    return found;
}

Ref<DataProfile> DataManager::ReadAside(const std::string& path) const
{
    try
    {
        std::optional<std::string> bytes = Files::Read(path);
        return bytes ? DataIOUtility::ReadProfile(std::move(*bytes), ClassOf<DataProfile>(), processingBlock) : nullptr;
    }
    catch (const FileError&)
    {
        return nullptr; // the next start tries again
    }
    catch (const Error& error)
    {
        Log::Error(Format("{0} is damaged, and kept as {1}: {2}", path, Files::SetAside(path), error.what()));
        return nullptr;
    }
}

std::string DataManager::PathSetAside() const
{
    const std::vector<std::string> files = Files::FindAside(PathOf(dataFileName), unread);
    // What failed in this run goes first; otherwise it is the last "unread" file in the list,
    // perhaps from an earlier run.
    return lastSetAside.empty() && !files.empty() ? files.back() : lastSetAside;
}

void DataManager::MarkStored(const FoundFile& file) const
{
    Files::SetAside(file.path, stored);
}

std::string DataManager::KeepAside(const DataProfile& profile) const
{
    const std::string path = Files::NameAside(PathOf(dataFileName), otherGame);
    Files::Write(path, DataIOUtility::WriteProfile(profile, processingBlock));
    return path;
}

bool DataManager::OnSaveRequest(DataProfile& profile)
{
    // Compared by address, so another profile is refused even if it has the same name.
    if (loadedProfile == &profile)
        return SaveProfile();
    throw InvalidOperationError(Format("{0} was unable to handle the remote saving of '{1}' as it is not the loaded "
                                       "profile. This should not happen",
                                       GetClass().Name(), profile.name));
}

// Shared by the manager and the work in the background, so it lives until both have let go. The
// value is empty until it is made, and FinishSaving takes empty as nothing to store.
struct ValueInTheMaking
{
    std::string key;
    std::string value;
};

Task<std::string> DataManager::WriteInBackground(std::string_view key, std::function<std::string()> makeValue)
{
    auto made = std::make_shared<ValueInTheMaking>(std::string(key));
    madeValue = made;
    // Copied before the work starts, so the game can go on changing its profile while the copy is
    // written.
    Ref<DataProfile> copy = DataIOUtility::CloneProfileFromBase(GetProfile(), ClassOf<DataProfile>());
    // An empty path stands for saves switched off: the value is still made and returned, but
    // nothing is written.
    const std::string path = processProfileSaves ? PathOf(dataFileName) : "";
    auto write = [made, makeValue = std::move(makeValue), copy = std::move(copy), path, processors = processingBlock]
    {
        // Stored before the write, so that a value whose file couldn't be written still gets into
        // the loaded profile through FinishSaving.
        made->value = makeValue();
        copy->WriteKey(made->key, made->value);
        if (!path.empty())
            Files::Write(path, DataIOUtility::WriteProfile(*copy, processors));
        return made->value;
    };
    std::string value = co_await RunInBackground(std::move(write));
    co_return value;
}

Task<std::string> DataManager::SaveProfileInBackground(std::string_view key, std::function<std::string()> makeValue)
{
    Ref<DataProfile> profile = GetProfile();
    // The work in the background writes straight to the path, so an unread file has to be out of
    // the way by now.
    MakeRoom(*profile);
    // Were it still false, that later save would take the file just written by this one for an
    // unread one and set it aside.
    const bool hadFile = std::exchange(profile->ownsFile, true); // a later save may begin before this one is done
    try
    {
        std::string value = co_await WriteInBackground(key, std::move(makeValue));
        // Set again, because an earlier save that failed meanwhile may have put it back to false.
        profile->ownsFile = true;
        co_return value;
    }
    catch (const FileError&)
    {
        profile->ownsFile = hadFile;
        throw;
    }
}

// What is saved next has it too, and nothing older is written later.
void DataManager::FinishSaving()
{
    // Comes first, as the work fills in the value without a lock; it may be read once that has
    // ended.
    Background::Finish();
    // The exchange lets a value go in once. Without this step the loaded profile would keep the
    // old value, and the next save would write that over the newer one in the file.
    if (auto made = std::exchange(madeValue, {}); made && loadedProfile && !made->value.empty())
        loadedProfile->WriteKey(made->key, std::move(made->value));
}

bool DataManager::SaveProfile()
{
    FinishSaving();
    if (loadedProfile)
        return Write(*loadedProfile);
    Log::Error(Format("{0} is unable to save the profile '{1}' as there is no active profile", GetClass().Name(),
                      dataFileName));
    return false;
}

bool DataManager::CloseProfile(bool saveBeforeClose)
{
    if (!loadedProfile)
        return false;
    // On failure the profile stays loaded with its changes, so closing can be tried again.
    if (saveBeforeClose && !SaveProfile())
    {
        Log::Error(Format("{0} was unable to save the profile '{1}' while closing it. Profile was not closed",
                          GetClass().Name(), loadedProfile->name));
        return false;
    }
    Release(*loadedProfile);
    loadedProfile = nullptr;
    return true;
}

bool DataManager::DeleteProfileData()
{
    std::string path = PathOf(dataFileName);
    try
    {
        // The loaded profile isn't told: a later save finds no file and writes a new one.
        return Files::Delete(path);
    }
    catch (const FileError& error)
    {
        Log::Error(Format("Unable to clear the file at '{0}'. ERROR: {1}", path, error.what()));
        return false;
    }
}

bool DataManager::HasProfileData() const
{
    return loadedProfile || Files::Exists(PathOf(dataFileName));
}
