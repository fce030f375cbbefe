#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/ordered_map.h"
#include "game/backend/server_session.h"

#include <limits>

// Named values of an account, or whole files.
ENUM(UserDataStorageType, SmallAndFast, LargeAndSlow);

// What a player keeps at the back end: above all, the copies of his save.
class UserDataAdapter : public Object
{
public:
    explicit UserDataAdapter(Ref<ServerSession> session) : session(std::move(session)) {}

    // One that comes within 7 seconds of the last is dropped, and reported as done, unless it can't wait. False when
    // another game has uploaded this file since it was loaded or saved here: then that one stays.
    Task<bool> SaveAsync(std::string key, std::string data, UserDataStorageType storage, bool canWait = true);
    Task<OrderedMap<std::string, std::string>> LoadAllAsync(UserDataStorageType storage); // all of them, or an error
    Task<int> GetStatisticValue(std::string statisticName); // 0 when there is none, or no answer
    Task<> ClearAsync(std::string key);                     // also when there is no such file

private:
    Task<std::string> StartUpload(std::string key); // returns the address
    Task<> Abort(std::string key);

    Ref<ServerSession> session;
    bool isUploading = false;
    OrderedMap<std::string, std::string> knownFiles; // the digests of their texts
    double lastSaveTime = -std::numeric_limits<double>::infinity();
};
