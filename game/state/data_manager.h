#pragma once

#include "engine/loop/task.h"
#include "game/state/data_processors.h"
#include "game/state/data_profile.h"

// Between profiles and their files.
namespace DataIOUtility
{
// Where a profile lies in the data folder. A name that leads out of it is an ArgumentError.
std::string GetStoragePath(const std::string& name, const std::string& extension, const std::string& subDirectory);

// A copy to work with. Null, with an error in the log, when the base is not of the wanted class.
Ref<DataProfile> CloneProfileFromBase(const Ref<DataProfile>& base, const ClassInfo& profileType);

// The bytes of a profile's file: a byte-order mark and compact JSON, taken through the processors.
std::string WriteProfile(const DataProfile& profile, const DataProcessingBlock& processingBlock);

// An Error when the bytes are damaged, or were written with other processors.
Ref<DataProfile> ReadProfile(std::string bytes, const ClassInfo& profileType,
                             const DataProcessingBlock& processingBlock);
} // namespace DataIOUtility

// What the managers of profiles share: where the files lie, and how they are written.
class DataManagerBase : public Object
{
public:
    static void Describe(Class<DataManagerBase>& c);

    std::string dataStorageSubDirectory = "SaveData/";
    std::string dataStorageExtension = "data";
    bool saveActiveOnDestroy = true;
    bool processProfileSaves = true; // off: saves succeed without writing anything
    DataProcessingBlock processingBlock;

protected:
    // The profile in the file or, when there is none, a copy of the default profile or an empty one. A file that is
    // damaged or can't be read is set aside.
    Ref<DataProfile> Establish(const ClassInfo& profileType, const std::string& fileName, std::string_view forWhom,
                               const Ref<DataProfile>& overrideProfile, const Ref<DataProfile>& defaultProfile);
    bool Write(DataProfile& profile) const;
    // Nothing is written over a file that wasn't read: it is set aside first. A FileError when it can't be.
    void MakeRoom(const DataProfile& profile) const;
    void Release(DataProfile& profile);
    std::string PathOf(const std::string& fileName) const;

    // A loaded profile that is asked for as another class is an InvalidOperationError.
    void CheckType(const DataProfile& profile, const ClassInfo& profileType) const;

    std::string lastSetAside; // the path of a file that couldn't be loaded

private:
    virtual bool OnSaveRequest(DataProfile& profile) = 0;
    Ref<DataProfile> Load(const ClassInfo& profileType, const std::string& fileName, std::string_view forWhom);
    void LogFailedLoad(const ClassInfo& profileType, std::string_view forWhom, const Error& error) const;
};

// Keeps the one profile of the game.
class DataManager : public DataManagerBase
{
public:
    static void Describe(Class<DataManager>& c);

    // Made from its settings at first use; null, with an error in the log, when they can't be read.
    static DataManager* Instance();
    // At the end of the program: saves and closes the profile.
    static void Unload();

    // The loaded profile; loads it at first use.
    Ref<DataProfile> GetProfile(const ClassInfo& profileType = ClassOf<DataProfile>());
    template <class T>
    Ref<T> GetProfile()
    {
        return GetProfile(ClassOf<T>()).template As<T>();
    }

    // Files that couldn't be read when they were wanted, and can be now: they were set aside, or lie on a disk that has
    // answered late. Whoever has stored what they hold marks them, and they aren't found again.
    struct FoundFile
    {
        std::string path;
        Ref<DataProfile> profile;
    };
    std::vector<FoundFile> FindUnread() const;
    void MarkStored(const FoundFile& file) const;
    std::string PathSetAside() const; // where a file lies that can't be loaded; empty when there is none
    // Writes it to a file like the game's own, beside that. Returns its path.
    std::string KeepAside(const DataProfile& profile) const;

    bool SaveProfile();
    // Saves it with a new value that is made beside the frames, as all the rest of the work. Returns the value; a file
    // that can't be written is a FileError.
    Task<std::string> SaveProfileInBackground(std::string_view key, std::function<std::string()> makeValue);
    void FinishSaving(); // waits for the disk
    bool CloseProfile(bool saveBeforeClose = true);
    bool DeleteProfileData(); // the file; the loaded profile stays as it is
    bool HasLoadedProfile() const { return bool(loadedProfile); }
    bool HasProfileData() const;

    std::string dataFileName = "default";
    Ref<DataProfile> defaultDataProfile;
    Ref<DataProfile> debugOverrideDataProfile;

private:
    bool OnSaveRequest(DataProfile& profile) override;
    Ref<DataProfile> ReadAside(const std::string& path) const;
    Task<std::string> WriteInBackground(std::string_view key, std::function<std::string()> makeValue);

    Ref<DataProfile> loadedProfile;
    std::shared_ptr<struct ValueInTheMaking> madeValue; // by the latest save in the background
};
