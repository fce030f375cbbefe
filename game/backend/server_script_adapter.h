#pragma once

#include "game/backend/server_session.h"

// Runs what the back end has in scripts and functions.
class ServerScriptAdapter : public Object
{
public:
    explicit ServerScriptAdapter(Ref<ServerSession> session) : session(std::move(session)) {}

    // The name begins with whose script it is: "Standard-PurchaseItem" is the player's, "Entity-…" the account's.
    // Without a version the one counts that fits the app.
    Task<Json> ExecuteCloudscriptFunctionAsync(std::string functionName, Json arguments = {}, Version version = {});

    // The text that the function returns, or none: what went wrong stands in the log.
    Task<std::string> ExecuteFunctionAsync(std::string functionName, Json parameters);

    Task<> SendFriendRequest(std::string friendId);

private:
    Ref<ServerSession> session;
};
