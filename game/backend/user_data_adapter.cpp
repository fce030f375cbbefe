/*
 * Moves a player's data between the game and the back end, as small named values in one call or as
 * whole files in several steps. A file upload asks for an address, puts the text there and is then
 * finished; a failed start or put is aborted. The digests of the file texts last loaded or saved
 * tie the two directions together: an upload names the one it means to replace, so that a file
 * changed elsewhere can be told apart. File uploads take turns, while one clock for the pause
 * between saves serves both kinds of storage.
 */
#include "game/backend/user_data_adapter.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/bytes.h"
#include "engine/device/http.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "game/server/back_end.h"

static constexpr double secondsBetweenSaves = 7;
static constexpr int uploadAttempts = 5;

static std::string Digest(std::string_view text)
{
    return Bytes::ToBase64(Bytes::Sha256(text));
}

// What the requests to start, finish, abort and delete have in common.
static Json NameOf(const std::string& key)
{
    Json request = Json::NewObject();
    request.Set("FileName", key);
    return request;
}

Task<bool> UserDataAdapter::SaveAsync(std::string key, std::string data, UserDataStorageType storage, bool canWait)
{
    // The pause counts from the last save that got past this check, whatever its key or storage,
    // and even if it failed later. After a save at second 100, one at 105 is dropped and one at
    // 107 goes out; the dropped one doesn't move the clock.
    if (canWait && Time::Now() - lastSaveTime < secondsBetweenSaves)
    {
        Log::Info(Format("Ignoring save request for [{0}] player data file, too soon since last request!", key));
        co_return true;
    }
    lastSaveTime = Time::Now();
    Log::Info(Format("Attempting to upload [{0}] player data file...", key));
    if (storage == UserDataStorageType::SmallAndFast)
    {
        Json values = Json::NewObject();
        values.Set(key, std::move(data));
        co_await session->Call("SetValues", std::move(values));
        co_return true;
    }

    // A second upload would break off the first.
    while (isUploading)
        co_await NextFrame();
    // Holds the turn for one upload. The destructor gives it back when an exception leaves the
    // coroutine, too; otherwise isUploading would stay true and later uploads would wait for ever.
    // No co_await may come between the loop above and this, or two waiting saves could both go on.
    struct Turn
    {
        explicit Turn(bool& taken) : taken(taken) { taken = true; }
        ~Turn()
        {
            taken = false;
            BackEnd::HangUp(address);
        }
        bool& taken;
        std::string address;
    } turn(isUploading);

    // Must be taken before the text is moved into the request.
    std::string digest = Digest(data);
    try
    {
        turn.address = co_await StartUpload(key);
        HttpRequest put = Http::Put(turn.address, std::move(data));
        HttpResponse response = co_await put.Response();
        if (response.status != 200 && response.status != 201)
        {
            co_await Abort(key);
            throw InvalidOperationError(
                Format("Failed to upload the player data file '{0}': {1}", key, response.error));
        }
        co_await BackEnd::Call("FinishUpload", NameOf(key), session->ticket);
    }
    catch (const BackEndError& error)
    {
        // The old digest stays in knownFiles, so further uploads name it again until the files are
        // loaded anew.
        if (error.code != "FileChanged")
            throw;
        co_return false;
    }
    knownFiles[key] = std::move(digest);
    Log::Info(Format("Upload of [{0}] player data file successful!", key));
    co_return true;
}

// An upload that was never finished blocks the next one, until it is aborted.
Task<std::string> UserDataAdapter::StartUpload(std::string key)
{
    Json request = NameOf(key);
    request.Set("Replaces", knownFiles[key]);
    for (int attempt = 0; attempt < uploadAttempts; ++attempt)
    {
        try
        {
            Json started = co_await BackEnd::Call("StartUpload", request, session->ticket);
            co_return NeedText(started, "UploadUrl");
        }
        catch (const BackEndError& error)
        {
            // Trying again wouldn't help: the request would carry the same digest. SaveAsync turns
            // this error into false.
            if (error.code == "FileChanged")
                throw;
            Log::Warning(Format("The upload of [{0}] can't begin: {1}", key, error.what()));
        }
        // Stands after the handler because C++ allows no co_await inside a catch block. It also
        // runs after the fifth failure, before the error is thrown.
        co_await Abort(key);
    }
    throw Error(Format("Hit max retrys on [{0}] player data file upload", key));
}

Task<> UserDataAdapter::Abort(std::string key)
{
    try
    {
        co_await BackEnd::Call("AbortUpload", NameOf(key), session->ticket);
    }
    catch (const BackEndError&)
    {
        // there was nothing to abort, or nobody to ask
    }
}

// The address comes by value, since a coroutine may outlive a text that it merely refers to.
static Task<std::string> Download(std::string address)
{
    HttpRequest request = Http::Get(address);
    HttpResponse response = co_await request.Response();
    if (!response.Succeeded())
        throw Error("A player data file can't be fetched: " + response.error);
    co_return std::move(response.text);
}

Task<OrderedMap<std::string, std::string>> UserDataAdapter::LoadAllAsync(UserDataStorageType storage)
{
    OrderedMap<std::string, std::string> texts;
    if (storage == UserDataStorageType::SmallAndFast)
    {
        Json values = co_await session->Call("GetValues");
        for (const auto& [name, value] : values.All())
            texts[name] = NeedText(values, name);
        co_return texts;
    }
    Json files = co_await session->Call("ListFiles");
    std::vector<Task<std::string>> downloads;
    for (const Json& file : NeedList(files))
        downloads.push_back(Download(NeedText(file, "DownloadUrl")));
    // The results come in the order of the tasks, so index i belongs to file i of the list. The
    // digests are cleared after this line and not before: if a download fails, the old ones
    // remain.
    std::vector<std::string> downloaded = co_await WhenAll(std::move(downloads));
    knownFiles.clear();
    for (size_t i = 0; i < downloaded.size(); ++i)
    {
        const std::string name = NeedText(files.Elements()[i], "FileName");
        knownFiles[name] = Digest(downloaded[i]);
        texts[name] = std::move(downloaded[i]);
    }
    co_return texts;
}

Task<int> UserDataAdapter::GetStatisticValue(std::string statisticName)
{
    Json request = Json::NewObject();
    request.Set("Names", Json::Array{statisticName});
    try
    {
        Json statistics = co_await session->Call("Statistics", std::move(request));
        co_return int(statistics[statisticName].AsInt());
    }
    catch (const BackEndError&)
    {
        co_return 0;
    }
}

Task<> UserDataAdapter::ClearAsync(std::string key)
{
    co_await Abort(key);
    try
    {
        co_await BackEnd::Call("DeleteFile", NameOf(key), session->ticket);
    }
    catch (const BackEndError&)
    {
        Log::Info(Format("Could not find server file {0}... if this is the correct name it may just not have been "
                         "saved yet",
                         key));
    }
}
