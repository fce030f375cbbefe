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
    FIELDS(dataFileName, defaultDataProfile, debugOverrideDataProfile);
}

std::string DataManagerBase::PathOf(const std::string& fileName) const
{
    return DataIOUtility::GetStoragePath(fileName, dataStorageExtension, dataStorageSubDirectory);
}

void DataManagerBase::LogFailedLoad(const ClassInfo& profileType, std::string_view forWhom, const Error& error) const
{
    Log::Error(Format("{0} is unable to load a profile of type '{1}'{2}. ERROR: {3}", GetClass().Name(),
                      profileType.Name(), forWhom, error.what()));
}

Ref<DataProfile> DataManagerBase::Load(const ClassInfo& profileType, const std::string& fileName,
                                       std::string_view forWhom) const
{
    std::string path = PathOf(fileName);
    std::optional<std::string> bytes = Files::Read(path);
    if (!bytes)
        return nullptr;
    try
    {
        return DataIOUtility::ReadProfile(std::move(*bytes), profileType, processingBlock);
    }
    catch (const Error& error)
    {
        LogFailedLoad(profileType, forWhom, error);
        Log::Error("The damaged file is kept as " + Files::SetAside(path));
        return nullptr;
    }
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
    catch (const Error& error)
    {
        LogFailedLoad(profileType, forWhom, error);
        return nullptr;
    }
    if (!profile)
    {
        const Ref<DataProfile>& base = overrideProfile ? overrideProfile : defaultProfile;
        profile =
            base ? DataIOUtility::CloneProfileFromBase(base, profileType) : profileType.Create().As<DataProfile>();
        if (!profile)
            return nullptr;
    }
    profile->name = fileName;
    profile->IsManaged = true;
    profile->OnSaveProfile.emplace_back(this, &DataManagerBase::OnSaveRequest);
    return profile;
}

bool DataManagerBase::SetUnreadableAside(const std::string& fileName) const
{
    const std::string path = PathOf(fileName);
    try
    {
        Files::Read(path);
        return false;
    }
    catch (const FileError& error)
    {
        if (error.IsShortage())
            return false; // what can't be read now can't be written either
    }
    try
    {
        Log::Error("The file that can't be read is kept as " + Files::SetAside(path));
        return true;
    }
    catch (const FileError& error)
    {
        Log::Error(error.what());
        return false;
    }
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
        Files::Write(PathOf(profile.name), DataIOUtility::WriteProfile(profile, processingBlock));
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

Ref<DataProfile> DataManager::GetProfileToSave()
{
    if (!GetProfile() && SetUnreadableAside(dataFileName))
        return GetProfile();
    return loadedProfile;
}

bool DataManager::OnSaveRequest(DataProfile& profile)
{
    if (loadedProfile == &profile)
        return SaveProfile();
    throw InvalidOperationError(Format("{0} was unable to handle the remote saving of '{1}' as it is not the loaded "
                                       "profile. This should not happen",
                                       GetClass().Name(), profile.name));
}

struct ValueInTheMaking
{
    std::string key;
    std::string value;
};

Task<std::string> DataManager::SaveProfileInBackground(std::string_view key, std::function<std::string()> makeValue)
{
    auto made = std::make_shared<ValueInTheMaking>(std::string(key));
    madeValue = made;
    Ref<DataProfile> copy = DataIOUtility::CloneProfileFromBase(GetProfile(), ClassOf<DataProfile>());
    const std::string path = PathOf(dataFileName);
    const bool isWritten = processProfileSaves;
    auto write = [=, this]
    {
        made->value = makeValue();
        copy->WriteKey(made->key, made->value);
        if (isWritten)
            Files::Write(path, DataIOUtility::WriteProfile(*copy, processingBlock));
        return made->value;
    };
    std::string value = co_await RunInBackground(write);
    co_return value;
}

// What is saved next has it too, and nothing older is written later.
void DataManager::FinishSaving()
{
    Background::Finish();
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
