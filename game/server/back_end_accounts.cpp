// Sign in, add an e-mail, and what an account says about itself.
#include "engine/core/content.h"
#include "engine/core/date_time.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/safe_path.h"
#include "engine/core/value_types.h"
#include "engine/device/bytes.h"
#include "engine/device/files.h"
#include "engine/loop/background.h"
#include "game/server/back_end_operations.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <openssl/crypto.h>
#include <unistd.h>

// Keeps each account as JSON text in a folder of its own and answers the operations that sign in,
// add an e-mail address and tell about an account. Reading goes through Find or Get, which turn to
// the second file of an account when the first is of no use. Writing has an order: take
// Accounts::Lock, read the account, change it, then hand it to Save together with the lock, which
// the background work holds until the files are written. Handlers that are given an Account& just
// change that object. Static BackEndOperation objects tie the names of operations to their
// handlers.
DESCRIBE(Account)
{
    // These names are the keys in the stored files, as writing and reading both go by this
    // description. A renamed key no longer matches the files that exist already.
    c.Field("Id", &Account::id);
    c.Field("Created", &Account::created);
    c.Field("CustomId", &Account::customId);
    c.Field("Email", &Account::email);
    c.Field("UserName", &Account::userName);
    c.Field("PasswordSalt", &Account::passwordSalt);
    c.Field("PasswordHash", &Account::passwordHash);
    c.Field("DeviceToken", &Account::deviceToken);
    c.Field("Statistics", &Account::statistics);
    c.Field("Values", &Account::values);
    c.Field("Balances", &Account::balances);
    c.Field("PurseDay", &Account::purseDay);
    c.Field("Items", &Account::items);
}

// Where accounts lie

static std::string chosenFolder;

// An empty text leads back to the default folder: Folder, MissingFolder and AccountsFolder take an
// empty chosenFolder as the sign that none was named.
void BackEnd::SetFolder(std::string folder)
{
    chosenFolder = std::move(folder);
}

std::string BackEnd::Folder()
{
    return chosenFolder.empty() ? SafePath(Files::DataFolder(), "Outside") : chosenFolder;
}

// Puts the path together without looking at the drive. Operations go through AccountsFolder
// instead, which makes the default folder and checks a named one.
static std::string AccountsPath()
{
    return BackEnd::Folder() + "/Accounts";
}

void BackEnd::MakeFolder()
{
    Files::CreateFolder(AccountsPath());
}

// The default folder is never reported, since AccountsFolder makes it on demand. So the drive is
// asked only when a folder was named.
std::string BackEnd::MissingFolder()
{
    return chosenFolder.empty() || Files::Exists(AccountsPath()) ? "" : AccountsPath();
}

// Where a drive isn't mounted nobody may begin anew: his accounts lie there.
static std::string AccountsFolder()
{
    if (chosenFolder.empty())
        BackEnd::MakeFolder();
    // Code 0 means that nobody answered. IsRefusal is false for it, so a missing drive can be told
    // from a refusal such as AccountNotFound.
    if (const std::string missing = BackEnd::MissingFolder(); !missing.empty())
        throw BackEndError(0, "ServiceUnavailable", "The accounts can't be reached: there is no " + missing);
    return AccountsPath();
}

// A folder that doesn't exist yet can be written if the nearest one above it can: without
// /data/Outside the question goes to /data. Errors other than ENOENT mean no. The test for a
// relative part ends the climb at the root, which is its own parent.
static bool CanWrite(const std::filesystem::path& folder)
{
    return faccessat(AT_FDCWD, folder.c_str(), W_OK, AT_EACCESS) == 0 ||
           (errno == ENOENT && folder.has_relative_path() && CanWrite(folder.parent_path()));
}

// Where nothing can be written nobody needs it.
static std::shared_ptr<FileLock> TryLock()
{
    AccountsFolder(); // if it is away, the file of the lock would make the folder above it anew
    try
    {
        // A lock that another game holds gives a null pointer, on which Accounts::Lock tries
        // again.
        auto lock = std::make_shared<FileLock>(FileLock::TryTake(BackEnd::Folder() + "/accounts.lock"));
        return *lock ? lock : nullptr;
    }
    catch (const FileError&)
    {
        // In a folder that can be written the error is a real one and goes on to the caller.
        // Otherwise an empty FileLock is returned: its pointer isn't null, so Accounts::Lock stops
        // waiting, and reading still works from a folder that is write-protected.
        if (CanWrite(BackEnd::Folder()))
            throw;
        return std::make_shared<FileLock>();
    }
}

// Tries at once, then once a frame until secondsToWait have passed. The lock lasts as long as
// somebody holds the pointer, so a caller keeps it or passes it on until his change is written.
Task<SharedLock> Accounts::Lock()
{
    const double end = Time::Unscaled() + secondsToWait;
    SharedLock lock = TryLock();
    while (!lock)
    {
        if (Time::Unscaled() >= end)
            throw BackEndError(0, "ServiceUnavailable", "Another game doesn't let go of the accounts");
        co_await NextFrame();
        lock = TryLock();
    }
    co_return lock;
}

// Checks on each call that the accounts can be reached, and throws a BackEndError if they can't.
// Paths that are built on it get this check too.
std::string Accounts::FolderOf(const std::string& accountId)
{
    return SafePath(AccountsFolder(), accountId);
}

// Each account is kept twice: a damaged file costs nobody his game. Both hold the same.
static std::vector<std::string> PathsOf(const std::string& accountId)
{
    const std::string folder = Accounts::FolderOf(accountId);
    // The order counts: FindAmong takes the first file that can be read, and Save writes this list
    // backwards.
    return {folder + "/account.json", folder + "/account-copy.json"};
}

// A missing or damaged file gives nothing, so that the caller goes on to the copy. A FileError
// isn't caught here: it says that the file can't be reached, which FindAmong must not mistake for
// a missing one.
static std::optional<Account> ReadFile(const std::string& path)
{
    std::optional<std::string> text = Files::Read(path);
    if (!text)
        return {};
    try
    {
        Account account;
        LenientReader reader;
        FromJson(account, Json::Parse(*text, path), reader);
        return account;
    }
    catch (const JsonError& error)
    {
        Log::Error(Format("An account can't be read: {0}", error.what()));
        return {};
    }
}

// The first that is found. While one place can't be read, it may be there: then nobody knows.
template <class Places, class Look>
static std::optional<Account> FindAmong(const Places& places, Look look)
{
    // If account.json can't be reached but the copy can be read, the copy is returned and the
    // error dropped. If the copy is missing, the error is thrown again. Were it taken for "no
    // account", SignInWithCustomId would make a second one.
    std::exception_ptr unreachable;
    for (const auto& place : places)
        try
        {
            if (std::optional<Account> account = look(place))
                return account;
        }
        catch (const FileError&)
        {
            // The search goes on, as a later place may still have it.
            unreachable = std::current_exception();
        }
    if (unreachable)
        std::rethrow_exception(unreachable);
    return {};
}

// None where there is no such account, or only a damaged one, which is left alone.
static std::optional<Account> Read(const std::string& accountId)
{
    return FindAmong(PathsOf(accountId), &ReadFile);
}

// Turns a missing account into a refusal. The last line relies on Refuse not returning.
Account Accounts::Get(const std::string& accountId)
{
    std::optional<Account> account = Read(accountId);
    if (!account)
        Refuse("AccountNotFound", "The account is gone");
    return std::move(*account);
}

// Reads one account after the other until the field fits, so the cost grows with their number. The
// comparison is exact, which is why e-mail addresses are put in lower case before. An empty value
// fits the first account whose field is empty; both sign-ins rule that out.
std::optional<Account> Accounts::Find(std::string Account::*field, std::string_view value)
{
    auto isIt = [&](const std::filesystem::directory_entry& folder)
    {
        std::optional<Account> account = Read(folder.path().filename());
        return account && *account.*field == value ? account : std::nullopt;
    };
    return FindAmong(std::filesystem::directory_iterator(AccountsFolder()), isIt);
}

// The caller takes the lock before he reads the account. Otherwise a change that another game
// saved in between would be overwritten.
Task<> Accounts::Save(Account account, SharedLock lock)
{
    std::vector<std::string> paths = PathsOf(account.id);
    std::ranges::reverse(paths); // the one that counts comes last: what fails before that hasn't happened
    co_await WriteFiles(std::move(paths), ToJson(account).DumpPretty(), std::move(lock));
}

// Writes the same text to the paths in their order, away from the game's thread. The work owns its
// texts and the lock, so the lock stays taken until the writing has ended. A failure ends the
// loop, and the paths after it keep what they had.
Task<> WriteFiles(std::vector<std::string> paths, std::string text, SharedLock lock)
{
    auto write = [accounts = AccountsFolder(), paths = std::move(paths), text = std::move(text), lock = std::move(lock)]
    {
        for (const std::string& path : paths)
        {
            // Asked again before each file, because writing could otherwise make the folder anew
            // where the drive was mounted.
            if (!Files::Exists(accounts)) // it went away since
                throw FileError("Can't reach", accounts, ENOENT);
            Files::Write(path, text);
        }
        return true;
    };
    co_await RunInBackground(std::move(write), Background::Drive::Others);
}

// Signing in

static Json SignedIn(const Account& account, bool isNew)
{
    // The answer of both sign-ins. NewlyCreated is true only after SignInWithCustomId has saved a
    // new account.
    Json answer = Json::NewObject();
    answer.Set("AccountId", account.id);
    answer.Set("Ticket", GiveTicket(account.id));
    answer.Set("NewlyCreated", isNew);
    return answer;
}

// A missing or unreachable file counts as not holding the text, so MendFiles tries to write it.
static bool Holds(const std::string& path, const std::string& text)
{
    try
    {
        return Files::Read(path) == text;
    }
    catch (const FileError&)
    {
        return false;
    }
}

// One of its files may be damaged by now, or missing: old versions had only the first.
static Task<> MendFiles(std::string accountId, SharedLock lock)
{
    // Read again, now under the lock: what the sign-in found may be older than what is saved by
    // now.
    const Account account = Accounts::Get(accountId);
    const std::string text = ToJson(account).DumpPretty();
    // The comparison is with the text that Save would write. So a file that is readable but was
    // written in another form is renewed as well.
    if (std::ranges::all_of(PathsOf(accountId), [&](const std::string& path) { return Holds(path, text); }))
        co_return;
    try
    {
        // A FileError doesn't spoil the sign-in, since the account has just been read.
        co_await Accounts::Save(account, std::move(lock));
    }
    catch (const FileError& error)
    {
        Log::Warning(error.what()); // the other one is enough for now
    }
}

// The lock is taken before the search. Two games that start together with the same new id would
// otherwise both find nothing and make two accounts.
static Task<Json> SignInWithCustomId(std::string, Json request)
{
    const std::string& customId = request["CustomId"].AsText();
    if (customId.empty())
        Refuse("InvalidParams", "A custom id is missing");
    SharedLock lock = co_await Accounts::Lock();
    if (std::optional<Account> known = Accounts::Find(&Account::customId, customId))
    {
        co_await MendFiles(known->id, std::move(lock));
        co_return SignedIn(*known, false);
    }
    if (!request["CreateAccount"].AsBool())
        Refuse("AccountNotFound", "Nobody has this custom id");
    Account account;
    // Eight random bytes become 16 hexadecimal digits, the byte 10 for instance "0A". The id is
    // also the name of the account's folder.
    for (unsigned char byte : Bytes::Random(8))
        account.id += ToText(byte, "X2");
    account.created = Time::DeviceUtc();
    account.customId = customId;
    co_await Accounts::Save(account, std::move(lock));
    co_return SignedIn(account, true);
}
static const BackEndOperation signInWithCustomId("SignInWithCustomId", &SignInWithCustomId, false);

// Password and salt are copied into the work, which may run on while the caller's own are gone. In
// the background the hashing holds up no frame.
static Task<std::string> HashOf(std::string password, std::string salt)
{
    auto hash = [=] { return Bytes::PasswordHash(password, salt); };
    return RunInBackground(hash);
}

// An unknown e-mail gets the same answer as a wrong password, and waits as long for it.
static Task<Json> SignInWithEmail(std::string, Json request)
{
    // The same trimming and lower case as in AddEmail, or the exact comparison in Find would miss
    // the stored address.
    const std::string email = ToLower(Trim(request["Email"].AsText()));
    std::optional<Account> account = Accounts::Find(&Account::email, email);
    // An empty address would fit an account that never got one, so it counts as unknown.
    const bool isKnown = account && !email.empty();
    std::string salt = isKnown ? Bytes::FromBase64(account->passwordSalt) : Bytes::Random(16);
    std::string hash = co_await HashOf(request["Password"].AsText(), salt);
    // For an unknown address the salt was random too. The hash is computed all the same and
    // compared with random bytes of equal length.
    const std::string wanted = isKnown ? Bytes::FromBase64(account->passwordHash) : Bytes::Random(hash.size());
    // The sizes come first, because CRYPTO_memcmp reads as many bytes from both. Its time doesn't
    // depend on where they differ.
    if (wanted.size() != hash.size() || CRYPTO_memcmp(hash.data(), wanted.data(), hash.size()) != 0)
        Refuse("InvalidEmailOrPassword", "The e-mail address or the password is wrong");
    // Taken only after the hashing, so other games don't wait for that. Mending the files is what
    // needs it.
    SharedLock lock = co_await Accounts::Lock();
    co_await MendFiles(account->id, std::move(lock));
    co_return SignedIn(*account, false);
}
static const BackEndOperation signInWithEmail("SignInWithEmail", &SignInWithEmail, false);

// Not one with a name around it, as it is copied from a letter.
static bool IsEmail(std::string_view text)
{
    const size_t at = text.find('@');
    auto isAllowed = [](char c) { return c > ' ' && c < 127 && c != '<' && c != '>'; };
    return at > 0 && at != text.npos && text.rfind('@') == at && text.find('.', at + 2) < text.size() - 1 &&
           text.size() <= 100 && !text.ends_with('.') && std::ranges::all_of(text, isAllowed);
}

// Counts UTF-16 units and not bytes: "é" is one, though it takes two bytes in UTF-8, and most
// emoji are two. Both limits are included.
static bool HasLength(std::string_view text, size_t least, size_t most)
{
    const size_t letters = ToUtf16(text).size();
    return letters >= least && letters <= most;
}

// The first rule that is broken decides the refusal. The tests for taken names come last, because
// each may read all accounts.
static void CheckEmail(const Account& account, const std::string& email, const Json& request)
{
    const std::string &password = request["Password"].AsText(), &userName = request["Username"].AsText();
    auto isTaken = [&](std::string Account::*field, const std::string& value)
    {
        std::optional<Account> other = Accounts::Find(field, value);
        return other && other->id != account.id;
    };
    if (!account.email.empty())
        Refuse("AccountAlreadyLinked", "The account has an e-mail address");
    if (!IsEmail(email))
        Refuse("InvalidEmailAddress", "This is no e-mail address");
    if (!HasLength(password, 6, 100))
        Refuse("InvalidPassword", "A password has 6 to 100 characters");
    // Bytes from 128 on belong to letters outside ASCII in UTF-8 and pass. The parameter is
    // unsigned because isalnum isn't defined for negative values.
    if (!HasLength(userName, 3, 20) ||
        !std::ranges::all_of(userName, [](unsigned char c) { return std::isalnum(c) || c >= 128 || c == '_'; }))
        Refuse("InvalidUsername", "A user name has 3 to 20 letters and digits");
    if (isTaken(&Account::email, email))
        Refuse("EmailAddressNotAvailable", "Another account has this e-mail address");
    if (isTaken(&Account::userName, userName))
        Refuse("UsernameNotAvailable", "Another account has this user name");
}

// Checks once before the costly hash, to refuse early, and once more under the lock, where the
// result counts. The account is read again there too, so that saving it doesn't undo what changed
// during the hashing.
static Task<Json> AddEmail(std::string accountId, Json request)
{
    const std::string email = ToLower(Trim(request["Email"].AsText()));
    CheckEmail(Accounts::Get(accountId), email, request);
    const std::string salt = Bytes::Random(16);
    std::string hash = co_await HashOf(request["Password"].AsText(), salt);

    SharedLock lock = co_await Accounts::Lock();
    Account account = Accounts::Get(accountId);
    CheckEmail(account, email, request); // all may have changed meanwhile
    account.email = email;
    account.userName = request["Username"].AsText();
    // Salt and hash are raw bytes, which JSON text can't hold as they are. SignInWithEmail decodes
    // them again.
    account.passwordSalt = Bytes::ToBase64(salt);
    account.passwordHash = Bytes::ToBase64(hash);
    co_await Accounts::Save(account, std::move(lock));
    co_return Json::NewObject();
}
static const BackEndOperation addEmail("AddEmail", &AddEmail, true);

// What the game asks about accounts and itself

static const BackEndOperation accountInfo("AccountInfo",
                                          [](Account& account, const Json&)
                                          {
                                              Json answer = Json::NewObject();
                                              answer.Set("DisplayName", account.userName);
                                              answer.Set("Email", account.email);
                                              answer.Set("Created", account.created);
                                              return answer;
                                          });

static const BackEndOperation keepDeviceToken("KeepDeviceToken",
                                              [](Account& account, const Json& request)
                                              {
                                                  // Replaces the former token, so an account has one
                                                  // at a time.
                                                  account.deviceToken = request["DeviceToken"].AsText();
                                                  return Json::NewObject();
                                              });

// Each entry is a text, whatever stands in it.
static const BackEndOperation titleData("TitleData",
                                        [](Account&, const Json& request)
                                        {
                                            const Json all = Content::ReadJson("outside/title_data.json");
                                            Json data = Json::NewObject();
                                            // Unknown keys are left out of the answer. The number
                                            // 5 goes out as the text 5, and a text keeps its JSON
                                            // quotes.
                                            for (const Json& key : request["Keys"].Elements())
                                                if (const Json* entry = all.Find(key.AsText()))
                                                    data.Set(key.AsText(), entry->Dump());
                                            return data;
                                        });

static const BackEndOperation tellTime("Time",
                                       [](Account&, const Json&)
                                       {
                                           Json answer = Json::NewObject();
                                           answer.Set("Time", Time::DeviceUtc());
                                           return answer;
                                       });
