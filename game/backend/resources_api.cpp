/*
 * Gets files from the resources server and keeps them in the data folder, so that one whose entry
 * is unchanged needn't be downloaded again. GetItemList has to come first: it reads the index of
 * the kept files and fills the server's list, from which DownloadItems and GetOutOfDateFiles
 * choose. Entries from the server pass FaultOf before they get into that list. A failed request is
 * logged and answered with nullopt or false. Uploads go the other way and send what a settings
 * asset has that isn't as shipped.
 */
#include "game/backend/resources_api.h"

#include "engine/core/log.h"
#include "engine/core/safe_path.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "engine/device/http.h"
#include "game/backend/remote_settings_asset.h"
#include "game/framework/start/game_settings.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

DESCRIBE(FileLocation)
{
    FIELDS(location, size, lastModified, url);
}

static constexpr std::string_view appId = "Dunmarrow";

static std::string ServerPath()
{
    return EnvironmentSettings::GetVariable("ResourcesServer");
}

// "https://api.localhost/"
static std::string ServerOf(const std::string& address)
{
    // The search begins behind the two slashes of the scheme. From the start it would stop at the
    // first of them and answer "https:/".
    return address.substr(0, address.find('/', std::string_view("https://").size()) + 1);
}

// Asked before the list and before an upload, the two requests that go to ServerPath() itself.
static bool IsServerSafe()
{
    const bool isSafe = ServerPath().starts_with("https://");
    if (!isSafe)
        Log::Error("The address of the resources server has to begin with https://");
    return isSafe;
}

static HttpOptions Options()
{
    HttpOptions options;
    options.timeout = 10;
    // A redirect could lead to another server, past the comparison that FaultOf makes with a
    // file's address.
    options.followsRedirects = false;
    return options;
}

Task<std::optional<std::string>> ResourcesAPI::SendRequest(std::string url)
{
    const HttpOptions options = Options();
    const Task<HttpResponse> answer = Http::Get(url, options).Response();
    const HttpResponse response = co_await answer;
    // A text that is too long counts as a failure like any other, so callers have only nullopt to
    // deal with.
    if (response.Succeeded() && std::int64_t(response.text.size()) <= maxFileSize)
        co_return response.text;
    Log::Error(Format("{0} can't be had: {1}", url, response.Succeeded() ? "it is too long" : response.error));
    co_return std::nullopt;
}

// What was downloaded

static std::vector<FileLocation> savedFiles;  // as they lie in the folder
static std::vector<FileLocation> serverFiles; // of the last list

// All paths in the folder are made here. SafePath refuses a location with an ArgumentError, which
// FaultOf turns into a reason not to take the file.
static std::string SavePath(std::string_view location)
{
    return SafePath(Files::DataFolder() + "/ResourcesAPI_Data", location);
}

static void ReadSaveFile()
{
    // Emptied first, so without a readable index no file counts as kept.
    savedFiles.clear();
    try
    {
        if (std::optional<std::string> index = Files::Read(SavePath("SavedFiles.json")))
            savedFiles = FromJson<std::vector<FileLocation>>(Json::Parse(*index)["data"]);
    }
    catch (const Error& error)
    {
        Log::Warning(Format("All files are downloaded anew: {0}", error.what()));
    }
}

static void UpdateSaveFile(const FileLocation& file, const std::string& text)
{
    try
    {
        // The text is written before its entry, so a failed write adds no entry for it. The old
        // entry of the same location goes, which leaves one for each.
        Files::Write(SavePath(file.location), text);
        std::erase_if(savedFiles, [&](const FileLocation& old) { return old.location == file.location; });
        savedFiles.push_back(file);
        Json index = Json::NewObject();
        index.Set("data", ToJson(savedFiles));
        Files::Write(SavePath("SavedFiles.json"), index.Dump());
    }
    catch (const Error& error)
    {
        Log::Warning(Format("{0} isn't kept: {1}", file.location, error.what()));
    }
}

static std::optional<std::string> ReadSaved(const FileLocation& file)
{
    // The whole entry is looked for, not just its location: once the server's entry differs from
    // the kept one, the file is downloaded again.
    if (std::ranges::find(savedFiles, file) == savedFiles.end())
        return std::nullopt;
    std::optional<std::string> text = Files::Read(SavePath(file.location));
    // The length has to fit as well: if the entry says 2048 bytes and 2000 lie on the disk, the
    // kept text isn't used.
    return text && std::int64_t(text->size()) == file.size ? text : std::nullopt;
}

// The server's files

static std::string FaultOf(const FileLocation& file)
{
    try
    {
        // Called only for the error that it may throw. The path itself isn't needed.
        SavePath(file.location);
    }
    catch (const ArgumentError& error)
    {
        return error.what();
    }
    if (!file.url.starts_with(ServerOf(ServerPath())))
        return Format("its address {0} is on another server", file.url);
    // An empty text means that there is no fault, and ReadList relies on that.
    return file.size > ResourcesAPI::maxFileSize ? "it is longer than a megabyte" : "";
}

std::vector<FileLocation> ResourcesAPI::ReadList(std::string_view text)
{
    std::vector<FileLocation> files;
    try
    {
        files = FromJson<std::vector<FileLocation>>(Json::Parse(text)["data"]);
    }
    catch (const JsonError& error)
    {
        // The list is then empty, so the caller gets no files instead of an error.
        Log::Error(Format("The resources server's list can't be read: {0}", error.what()));
    }
    std::erase_if(files,
                  [](const FileLocation& file)
                  {
                      // What has no size is dropped without a word in the log, while a real file
                      // that is turned away leaves its reason there.
                      const std::string fault = file.size > 0 ? FaultOf(file) : "";
                      if (!fault.empty())
                          Log::Error(Format("The file '{0}' isn't taken: {1}", file.location, fault));
                      return file.size <= 0 || !fault.empty(); // a folder has no size
                  });
    return files;
}

Task<std::optional<std::vector<FileLocation>>> ResourcesAPI::GetItemList()
{
    if (!IsServerSafe())
        co_return std::nullopt;
    const Task<std::optional<std::string>> request = SendRequest(ServerPath() + std::string(appId));
    const std::optional<std::string> answer = co_await request;
    // Done before the answer is looked at, so the kept files are known even when the server is
    // silent.
    ReadSaveFile();
    if (!answer)
        co_return std::nullopt;
    // Replaced only after an answer: a failed request leaves the earlier list for the downloads
    // below.
    serverFiles = ReadList(*answer);
    co_return serverFiles;
}

Task<std::optional<std::string>> ResourcesAPI::GetItem(FileLocation file)
{
    // A kept text is answered without a request.
    std::optional<std::string> text = ReadSaved(file);
    if (text)
        co_return text;
    const Task<std::optional<std::string>> request = SendRequest(file.url);
    text = co_await request;
    // If keeping it fails, that is only logged: the caller gets the text all the same, and the
    // next time it is downloaded again.
    if (text)
        UpdateSaveFile(file, *text);
    co_return text;
}

static Task<> DownloadAll(std::vector<FileLocation> files)
{
    // All downloads are started before the first is awaited, so they run side by side. One that
    // fails gives nullopt and doesn't hold up the others.
    std::vector<Task<std::optional<std::string>>> downloads;
    for (const FileLocation& file : files)
        downloads.push_back(ResourcesAPI::GetItem(file));
    for (const Task<std::optional<std::string>>& download : downloads)
        co_await download;
}

Task<> ResourcesAPI::DownloadItems(const ResourcesFilter& filter, EReleaseEnvironment environment)
{
    const std::string group = ToText(environment);
    auto isWanted = [&](const FileLocation& file)
    {
        // The slash ends the folder's name: "Shop" takes "Shop/X/prices.json" but not
        // "Shops/X/prices.json". The group, here X, has to be a folder further in, and the filter
        // has to be meant for the same group.
        auto isIn = [&](const std::string& folder) { return file.location.starts_with(folder + "/"); };
        return file.location.find("/" + group + "/") != std::string::npos &&
               std::ranges::any_of(filter.filters, [&](const ResourcesFilter::FilterData& data)
                                   { return data.group == group && std::ranges::any_of(data.filters, isIn); });
    };
    std::vector<FileLocation> files;
    std::ranges::copy_if(serverFiles, std::back_inserter(files), isWanted);
    // The choice is made before the task begins, so the filter needn't outlive this call.
    return DownloadAll(std::move(files));
}

std::vector<FileLocation> ResourcesAPI::GetOutOfDateFiles()
{
    std::vector<FileLocation> files;
    std::ranges::copy_if(serverFiles, std::back_inserter(files),
                         [](const FileLocation& file)
                         {
                             // A file that was never downloaded isn't out of date. Only one that
                             // is kept with a different entry is.
                             auto saved = std::ranges::find(savedFiles, file.location, &FileLocation::location);
                             return saved != savedFiles.end() && *saved != file;
                         });
    return files;
}

Task<> ResourcesAPI::UpdateOutOfDateFiles()
{
    return DownloadAll(GetOutOfDateFiles());
}

// Uploads

std::string RemoteSettingsFileData::Key() const
{
    // Without an environment the file lies at the top under its class name. Else
    // "Assets/Shop/Prices.asset" in version 12 goes to "Shop/Prices.json" below the sandbox
    // folders of the environment and of 12.
    if (ReleaseEnvironment == EReleaseEnvironment::None)
        return Settings->GetClass().Name() + ".json";
    static constexpr std::string_view projectFolder = "Assets/";
    const std::string path = std::filesystem::path(FilePath).replace_extension(".json");
    return Format("_Sandboxes/{0}/{1}/{2}", ReleaseEnvironment, VersionNumber, ReplaceAll(path, projectFolder, ""));
}

Task<bool> ResourcesAPI::UploadFile(std::string key, std::string fileName, std::string contents)
{
    if (!IsServerSafe())
        co_return false;
    std::string boundary = "----DunmarrowFile";
    // The boundary mustn't occur in the contents, or the form would end there. Each round adds a
    // dash, so a text that has "----DunmarrowFile" in it gets "----DunmarrowFile-".
    while (contents.find(boundary) != contents.npos)
        boundary += "-";
    const std::string form = Format("--{0}\r\nContent-Disposition: form-data; name=\"key\"\r\n\r\n{1}\r\n"
                                    "--{0}\r\nContent-Disposition: form-data; name=\"upload\"; filename=\"{2}\"\r\n\r\n"
                                    "{3}\r\n--{0}--\r\n",
                                    boundary, key, fileName, contents);
    HttpOptions options = Options();
    options.contentType = "multipart/form-data; boundary=" + boundary;
    // Without the variable the form is sent without this header, and the server's answer decides.
    if (const char* token = std::getenv("DUNMARROW_UPLOAD_TOKEN"))
        options.headers = {Format("api: {0}", token)};
    const Task<HttpResponse> answer = Http::Post(ServerPath() + std::string(appId), form, options).Response();
    const HttpResponse response = co_await answer;
    if (!response.Succeeded())
        Log::Error(Format("{0} isn't uploaded: {1}", key, response.error));
    co_return response.Succeeded();
}

Task<bool> ResourcesAPI::UploadFile(RemoteSettingsFileData file)
{
    // Sends only the members that differ from the shipped ones. ConstructDataFromJSON leaves those
    // that aren't named as they are, so such a file is enough to read back. Settings has to be
    // set.
    return UploadFile(file.Key(), file.Settings->GetClass().Name() + ".json", file.Settings->ChangesAsJSON());
}
