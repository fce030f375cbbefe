// The files and values that a player keeps at the back end. Texts travel through the HTTP client, to addresses that
// nobody can guess.
#include "engine/core/safe_path.h"
#include "engine/device/bytes.h"
#include "engine/device/files.h"
#include "engine/device/http.h"
#include "engine/loop/background.h"
#include "game/server/back_end_operations.h"

#include <algorithm>
#include <filesystem>

// Lists, uploads, downloads and deletes a player's files and keeps named values in his account. An
// upload takes three steps: StartUpload locks the file and gives an address, a PUT to it leaves
// the text in memory through Receive, and FinishUpload writes it to the drive. For a download,
// ListFiles gives an address that a GET resolves in Send. The maps downloads and uploads connect
// the operations with AnswerFileRequest, which answers the HTTP client for addresses with this
// beginning.
static constexpr std::string_view addresses = "https://files.localhost/";

// Addresses from an earlier ListFiles stay good beside the new ones. The file is read at the
// download, so its text is that of then and not of the listing.
static std::map<std::string, std::string> downloads; // from the address to the file's path

// Lives from StartUpload until FinishUpload, AbortUpload or HangUp. The text has no value until
// Receive sets it, which tells an upload that hasn't arrived from one that is empty.
struct OpenUpload
{
    SharedLock lock; // another game's upload of this file has to wait; it ends with this game at the latest
    std::string address;
    // Kept because FinishUpload compares its "Replaces" once more.
    Json request;
    std::optional<std::string> text;
};
static std::map<std::string, OpenUpload> uploads; // by the file's path

// FinishUpload takes its entry out before it writes, so this may be false while the file is still
// being written.
bool BackEnd::IsUploadOpen()
{
    return !uploads.empty();
}

void BackEnd::HangUp(const std::string& uploadAddress)
{
    // The map goes by path and the caller knows just the address, so the entries are searched.
    auto isIt = [&](const auto& upload) { return upload.second.address == uploadAddress; };
    const auto open = std::ranges::find_if(uploads, isIt);
    if (open == uploads.end())
        return;
    // Letting go of the lock touches the drive. The lock moves into work that does nothing but own
    // it, and the erase below then finds an empty pointer and can't hang.
    auto letGo = [lock = std::move(open->second.lock)] {};
    Background::Add(std::move(letGo), Background::Drive::Others); // the drive may hang
    uploads.erase(open);
}

// 24 random bytes make 32 characters of Base64, without padding as 24 divides by 3. A slash among
// them would look like a part of the path.
static std::string NewAddress()
{
    std::string secret = Bytes::ToBase64(Bytes::Random(24));
    std::ranges::replace(secret, '/', '_');
    return std::string(addresses) + secret;
}

static std::string PathOf(const std::string& accountId, const Json& name)
{
    const std::string& text = name.AsText();
    // The view is given its length, 2, because the zero character would otherwise end it after the
    // slash.
    if (text.empty() || text.size() > 100 || text.find_first_of(std::string_view("/\0", 2)) != text.npos)
        Refuse("InvalidParams", "This is no name of a file");
    // "save" becomes Files/save.file. ListFiles takes the ending off again.
    return SafePath(Accounts::FolderOf(accountId) + "/Files", text + ".file");
}

static Json ListFiles(Account& account, const Json&)
{
    const std::string folder = Accounts::FolderOf(account.id) + "/Files";
    Json files = Json::NewArray();
    for (const std::string& name : Files::List(folder, "file"))
    {
        Json file = Json::NewObject();
        // Only the last ending goes: "save.1.file" gives "save.1".
        file.Set("FileName", std::filesystem::path(name).stem().string());
        file.Set("DownloadUrl", NewAddress());
        // Must come before the move below, which empties the object that the address is read from.
        downloads[file["DownloadUrl"].AsText()] = folder + "/" + name;
        files.Add(std::move(file));
    }
    return files;
}
static const BackEndOperation listFiles("ListFiles", &ListFiles);

// An upload may name the digest of the text that it replaces: so no game writes over what it hasn't seen.
static void CheckReplaced(const std::string& path, const Json& request)
{
    const Json* digest = request.Find("Replaces");
    if (!digest)
        return;
    // A missing file is compared as well, so an upload can also insist that there is none yet.
    const std::optional<std::string> text = Files::Read(path);
    if (digest->AsText() != (text ? Bytes::ToBase64(Bytes::Sha256(*text)) : ""))
        Refuse("FileChanged", "Another game has uploaded this file");
}

// Refuses at once when the lock is held, instead of waiting as Accounts::Lock does. The digest is
// checked under the lock. If that refuses, the lock goes with the exception and no entry is left
// behind.
static Json StartUpload(Account& account, const Json& request)
{
    const std::string path = PathOf(account.id, request["FileName"]);
    auto lock = std::make_shared<FileLock>(FileLock::TryTake(path + ".upload"));
    if (!*lock)
        Refuse("FileOperationPending", "An upload of this file is open");
    CheckReplaced(path, request);
    OpenUpload& upload = uploads[path] = {std::move(lock), NewAddress(), request, {}};
    Json answer = Json::NewObject();
    answer.Set("UploadUrl", upload.address);
    return answer;
}
static const BackEndOperation startUpload("StartUpload", &StartUpload);

static Task<Json> FinishUpload(std::string accountId, Json request)
{
    const std::string path = PathOf(accountId, request["FileName"]);
    auto open = uploads.find(path);
    if (open == uploads.end() || !open->second.text)
        Refuse("NoUpload", "Nothing was uploaded");
    // Taken out of the map before the wait, during which other calls may change the map. Whatever
    // fails from here on ends this upload, and a new one begins with StartUpload.
    OpenUpload upload = std::move(open->second);
    uploads.erase(open);
    CheckReplaced(path, upload.request); // a drive may have forgotten the lock while the computer slept
    // The lock goes along, so the next upload of this file can't start before the text is written.
    co_await WriteFiles(std::vector(1, path), std::move(*upload.text), std::move(upload.lock));
    co_return Json::NewObject();
}
static const BackEndOperation finishUpload("FinishUpload", &FinishUpload, true);

static const BackEndOperation abortUpload("AbortUpload",
                                          [](Account& account, const Json& request)
                                          {
                                              // Drops the text in memory and lets go of the lock.
                                              // The file on the drive stays as it was, and without
                                              // an open upload nothing happens.
                                              uploads.erase(PathOf(account.id, request["FileName"]));
                                              return Json::NewObject();
                                          });

static const BackEndOperation deleteFile("DeleteFile",
                                         [](Account& account, const Json& request)
                                         {
                                             if (!Files::Delete(PathOf(account.id, request["FileName"])))
                                                 Refuse("FileNotFound", "There is no such file");
                                             return Json::NewObject();
                                         });

static std::string Send(const std::string& address)
{
    auto download = downloads.find(address);
    std::optional<std::string> text = download == downloads.end() ? std::nullopt : Files::Read(download->second);
    // An unknown address and a file that has gone since the listing give the same 404.
    return text ? std::move(*text) : throw BackEndError(404, "FileNotFound", "There is no such file");
}

// Only keeps the text; FinishUpload writes it. A second PUT to the address replaces the first.
static void Receive(const std::string& address, std::string text)
{
    auto open = std::ranges::find_if(uploads, [&](const auto& upload) { return upload.second.address == address; });
    if (open == uploads.end())
        throw BackEndError(404, "NoUpload", "No such upload is open");
    open->second.text = std::move(text);
}

// Turns errors into a status, since the HTTP client expects a response. A BackEndError gives its
// own code, which is 0 when nobody answered, and a FileError gives 500, which doesn't count as a
// refusal.
static Task<HttpResponse> AnswerFileRequest(Http::Message message)
{
    const bool isUpload = message.method == "PUT";
    const std::string operation = isUpload ? "PutFile" : "GetFile";
    HttpResponse response;
    try
    {
        Journey journey = co_await Travel(operation);
        // With an answer set for this journey, neither Receive nor Send runs.
        if (journey.answer)
            response.text = std::move(*journey.answer);
        else if (isUpload)
            Receive(message.url, std::move(message.text));
        else
            response.text = Send(message.url);
        // Comes after the work: if the way back fails, an upload has arrived although the sender
        // hears of an error.
        co_await TravelBack(journey);
        response.status = isUpload ? 201 : 200;
    }
    catch (const BackEndError& error)
    {
        response.status = error.httpCode;
        response.error = error.what();
    }
    catch (const FileError& error)
    {
        response.status = 500;
        response.error = error.what();
    }
    co_return response;
}
// Registers the handler while the program starts. The comma gives the variable a value, as a call
// can't stand alone at this level.
[[maybe_unused]] static const bool answersHere = (Http::AnswerHere(std::string(addresses), &AnswerFileRequest), true);

// Named values

static const BackEndOperation setValues("SetValues",
                                        [](Account& account, const Json& request)
                                        {
                                            // The request itself is the list of names and values.
                                            // Names that it doesn't mention keep their values.
                                            for (const auto& [name, value] : request.All())
                                                account.values[name] = value;
                                            return Json::NewObject();
                                        });

static const BackEndOperation getValues("GetValues",
                                        [](Account& account, const Json&)
                                        {
                                            Json values = Json::NewObject();
                                            for (const auto& [name, value] : account.values)
                                                values.Set(name, value);
                                            return values;
                                        });

static const BackEndOperation getStatistics("Statistics",
                                            [](Account& account, const Json& request)
                                            {
                                                Json values = Json::NewObject();
                                                // Names without a statistic are left out and not
                                                // answered with 0.
                                                for (const Json& name : request["Names"].Elements())
                                                    if (auto known = account.statistics.find(name.AsText());
                                                        known != account.statistics.end())
                                                        values.Set(known->first, known->second);
                                                return values;
                                            });
