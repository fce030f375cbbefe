/*
 * Keeps profiles in memory by name and moves them between there and their files. GetProfile fills
 * loadedProfiles, and saving and closing work on what it holds; a name that isn't there is logged
 * and gives false. Closing can write first, then takes the profile out of the map.
 * DeleteProfileData goes by the files in the folder instead and leaves the map alone.
 */
#include "game/state/multi_data_manager.h"

#include "engine/core/log.h"
#include "engine/core/safe_path.h"
#include "engine/device/files.h"

DESCRIBE(MultiDataManager)
{
    c.Extends<DataManagerBase>();
}

static Ref<DataProfile> Find(const MultiDataManager::ProfilePool& profiles, const std::string& name)
{
    auto found = profiles.find(name);
    return found == profiles.end() ? nullptr : found->second;
}

Ref<DataProfile> MultiDataManager::GetProfile(const ClassInfo& profileType, const std::string& name)
{
    if (auto loaded = Find(loadedProfiles, name))
    {
        // The name alone finds a profile, so the type asked for has to be checked against the one
        // loaded earlier.
        CheckType(*loaded, profileType);
        return loaded;
    }
    auto profile =
        Establish(profileType, name, Format(" for '{0}'", name), Find(debugOverrideDataProfiles, profileType.Name()),
                  Find(defaultDataProfiles, profileType.Name()));
    // A null result isn't kept, so the next call tries again.
    if (profile)
        loadedProfiles[name] = profile;
    return profile;
}

bool MultiDataManager::OnSaveRequest(DataProfile& profile)
{
    // Compares the object, not just the name: a different profile that bears a loaded name ends in
    // the exception.
    if (Find(loadedProfiles, profile.name) == &profile)
        return SaveProfile(profile.name);
    throw InvalidOperationError(
        Format("{0} was unable to handle the remote saving of '{1}' as it was not included in the "
               "loaded profiles. This should not happen",
               GetClass().Name(), profile.name));
}

bool MultiDataManager::SaveProfile(const std::string& name)
{
    if (auto profile = Find(loadedProfiles, name))
        return Write(*profile);
    Log::Error(Format("{0} is unable to save the profile '{1}' as there is no active profile with this name",
                      GetClass().Name(), name));
    return false;
}

bool MultiDataManager::SaveAllProfiles()
{
    bool saved = true;
    // The &= still calls Write after a failure, so one bad profile doesn't keep the rest from
    // being written.
    for (const auto& [name, profile] : loadedProfiles)
        saved &= Write(*profile);
    return saved;
}

bool MultiDataManager::CloseProfile(bool saveBeforeClose, const std::string& name)
{
    auto profile = Find(loadedProfiles, name);
    if (!profile)
    {
        Log::Error(Format("{0} is unable to close the profile '{1}' as there is no active profile with this name",
                          GetClass().Name(), name));
        return false;
    }
    if (saveBeforeClose && !Write(*profile))
    {
        Log::Error(Format("{0} was unable to save the profile '{1}' while closing it. Profile was not closed",
                          GetClass().Name(), name));
        return false;
    }
    // Reached only when the write succeeded or wasn't asked for; after a failed one the profile
    // stays loaded.
    Release(*profile);
    loadedProfiles.erase(name);
    return true;
}

bool MultiDataManager::CloseAllProfiles(bool saveBeforeClose)
{
    // Goes through a copy, as CloseProfile erases from the map. The name passed by reference lives
    // in the copy, too, and outlasts the erasure.
    for (const auto& [name, profile] : OrderedMap(loadedProfiles))
        CloseProfile(saveBeforeClose, name);
    return loadedProfiles.empty();
}

bool MultiDataManager::DeleteProfileData()
{
    std::string folder = SafePath(Files::DataFolder(), dataStorageSubDirectory);
    std::vector<std::string> names = Files::List(folder, dataStorageExtension);
    // No files at all gives false. So does a single failure, but the loop still tries the other
    // files.
    bool deleted = !names.empty();
    for (const std::string& name : names)
    {
        std::string path = folder + "/" + name;
        try
        {
            deleted &= Files::Delete(path);
        }
        catch (const FileError& error)
        {
            Log::Error(Format("Unable to delete the identified profile file '{0}'. ERROR: {1}", path, error.what()));
            deleted = false;
        }
    }
    return deleted;
}

bool MultiDataManager::HasLoadedProfile(const std::string& name) const
{
    return bool(Find(loadedProfiles, name));
}

bool MultiDataManager::HasProfileData(const std::string& name) const
{
    return HasLoadedProfile(name) || Files::Exists(PathOf(name));
}
