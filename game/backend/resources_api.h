#pragma once

#include "engine/core/class_info.h"
#include "engine/core/enum_names.h"
#include "engine/loop/task.h"

class RemoteSettingsAsset;
class ResourcesFilter;

ENUM(EReleaseEnvironment, None, Development, Staging, Production);

// A file that the resources server has.
struct FileLocation
{
    static void Describe(Class<FileLocation>& c);

    std::string location; // "Dunmarrow/Production/1.5.0/Capo_List.csv"
    std::int64_t size = 0;
    std::string lastModified; // another text for each version of it
    std::string url;

    std::string FileName() const { return location.substr(location.rfind('/') + 1); }
    friend bool operator==(const FileLocation&, const FileLocation&) = default;
};

// Settings that a developer sends to the server.
struct RemoteSettingsFileData
{
    std::string FilePath; // "Assets/Settings/CapoSettings.asset"
    Ref<RemoteSettingsAsset> Settings;
    std::string VersionNumber; // of the game that shall take them
    EReleaseEnvironment ReleaseEnvironment = EReleaseEnvironment::None;

    std::string Key() const; // "_Sandboxes/Production/1.5.0/Settings/CapoSettings.json"
};

// The client of the resources server, which has newer tables and settings than the program. The settings of the
// environment say where it is. Whatever it sends is refused when it would leave that server, or the folder in which
// downloads are kept. No request throws: the log says what failed.
class ResourcesAPI
{
public:
    static constexpr std::int64_t maxFileSize = 1'000'000;

    static Task<std::optional<std::vector<FileLocation>>> GetItemList(); // none when the server doesn't answer
    static std::vector<FileLocation> ReadList(std::string_view text);    // without those that are refused
    static Task<std::optional<std::string>> GetItem(FileLocation file);  // downloads each version once

    // Downloads what the last list has in the filter's folders for this environment.
    static Task<> DownloadItems(const ResourcesFilter& filter, EReleaseEnvironment environment);

    // What was downloaded once and has another version in the last list.
    static std::vector<FileLocation> GetOutOfDateFiles();
    static Task<> UpdateOutOfDateFiles();

    // For developers: puts a file into one of the server's sandboxes. Whoever may do that has a token in the
    // environment variable DUNMARROW_UPLOAD_TOKEN, since all content is shipped to players. False when the server
    // refuses it.
    static Task<bool> UploadFile(std::string key, std::string fileName, std::string contents);
    static Task<bool> UploadFile(RemoteSettingsFileData file); // names what differs from the shipped settings

private:
    static Task<std::optional<std::string>> SendRequest(std::string url);
};
