#pragma once

#include "engine/device/file_lock.h"
#include "game/server/back_end.h"

#include <map>
#include <memory>
#include <optional>

template <class T>
class Class;

// What the back end knows of one player.
struct Account
{
    std::string id;
    std::int64_t created = 0; // ticks
    std::string customId;     // of the device that he began on
    std::string email;
    std::string userName;
    std::string passwordSalt; // these two in Base64
    std::string passwordHash;
    std::string deviceToken;
    std::map<std::string, int> statistics;
    std::map<std::string, Json> values;
    std::map<std::string, int> balances; // by currency code
    int purseDay = 0;                    // up to which he has got his play money
    std::vector<Json> items;

    friend bool operator==(const Account&, const Account&) = default;
    static void Describe(Class<Account>& c);
};

inline constexpr double secondsToWait = 5; // for an answer, until a call fails

using SharedLock = std::shared_ptr<FileLock>;

// All accounts, a folder each. Other games may work in the same place: who changes an account holds the lock meanwhile.
namespace Accounts
{
Task<SharedLock> Lock(); // waits for the others, as long as a call may take
std::string FolderOf(const std::string& accountId);
Account Get(const std::string& accountId); // or refuses
std::optional<Account> Find(std::string Account::*field, std::string_view value);
Task<> Save(Account account, SharedLock lock);
} // namespace Accounts

// Writes beside the frames, one file after the other. Others keep out until it has happened, even when nobody waits for
// it any more.
Task<> WriteFiles(std::vector<std::string> paths, std::string text, SharedLock lock);

// Introduces an operation: BackEndOperation("AccountInfo", &AccountInfo). What its handler throws is the refusal.
struct BackEndOperation
{
    using Handler = Json (*)(Account& account, const Json& request); // of whoever shows the ticket; it is kept after it
    BackEndOperation(const char* name, Handler handler);

    using SlowHandler = Task<Json> (*)(std::string accountId, Json request); // without an account where none signed in
    BackEndOperation(const char* name, SlowHandler handler, bool needsTicket);
};

// The way there: takes a frame or as long as a test wants it to, and throws what goes wrong on it.
struct Journey
{
    std::optional<std::string> answer; // that a test gives in place of the real one
    bool losesAnswer = false;
};
Task<Journey> Travel(std::string operation);
Task<> TravelBack(Journey journey);

[[noreturn]] void Refuse(const char* code, const std::string& message);
std::string GiveTicket(const std::string& accountId);
