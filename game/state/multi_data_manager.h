#pragma once

#include "engine/core/ordered_map.h"
#include "game/state/data_manager.h"

// Keeps several profiles, each in the file of its name.
class MultiDataManager : public DataManagerBase
{
public:
    static constexpr const char* DEFAULT_PROFILE_NAME = "default";

    static void Describe(Class<MultiDataManager>& c);

    // The loaded profile of this name; loads it at first use.
    Ref<DataProfile> GetProfile(const ClassInfo& profileType, const std::string& name = DEFAULT_PROFILE_NAME);
    template <class T>
    Ref<T> GetProfile(const std::string& name = DEFAULT_PROFILE_NAME)
    {
        return GetProfile(ClassOf<T>(), name).template As<T>();
    }

    bool SaveProfile(const std::string& name = DEFAULT_PROFILE_NAME);
    bool SaveAllProfiles();
    bool CloseProfile(bool saveBeforeClose = true, const std::string& name = DEFAULT_PROFILE_NAME);
    bool CloseAllProfiles(bool saveBeforeClose = true); // true when none is left loaded
    bool DeleteProfileData();                           // all files; loaded profiles stay as they are
    bool HasLoadedProfile(const std::string& name = DEFAULT_PROFILE_NAME) const;
    bool HasProfileData(const std::string& name = DEFAULT_PROFILE_NAME) const;

    // What profiles without a file start as, and what developers put in place of all files; by the name of their class.
    using ProfilePool = OrderedMap<std::string, Ref<DataProfile>>;
    ProfilePool defaultDataProfiles;
    ProfilePool debugOverrideDataProfiles;

private:
    bool OnSaveRequest(DataProfile& profile) override;

    OrderedMap<std::string, Ref<DataProfile>> loadedProfiles;
};
