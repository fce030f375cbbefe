#pragma once

#include "engine/device/file_lock.h"
#include "engine/outside/back_end.h"

#include <map>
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
    std::vector<Json> items;

    static void Describe(Class<Account>& c);
};

// All accounts, a folder each. Another game may work in the same place: who changes one holds the lock meanwhile.
namespace Accounts
{
FileLock Lock();
std::string FolderOf(const std::string& accountId);
std::optional<Account> Find(std::string Account::*field, std::string_view value);
void Save(const Account& account);
} // namespace Accounts

// Introduces an operation: BackEndOperation("AccountInfo", &AccountInfo). What its handler throws is the refusal.
struct BackEndOperation
{
    using Handler = Json (*)(Account& account, const Json& request); // of whoever shows the ticket; it is kept after it
    BackEndOperation(const char* name, Handler handler);

    using SlowHandler = Task<Json> (*)(std::string accountId, Json request); // without an account where none signed in
    BackEndOperation(const char* name, SlowHandler handler, bool needsTicket);
};

[[noreturn]] void Refuse(const char* code, const std::string& message);
std::string GiveTicket(const std::string& accountId);
