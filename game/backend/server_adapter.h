#pragma once

#include "game/backend/authentication_adapter.h"
#include "game/backend/inventory_adapter.h"
#include "game/backend/user_data_adapter.h"

// The game's way to its back end. Each login attempt makes a new one.
class ServerAdapter : public Object
{
public:
    ServerAdapter();

    // Signs the device in, finds the versions that fit the app, and reads the server's time.
    Task<> Initialise(std::string userId = "");

    const std::string& CatalogVersion() const { return session->versions.CatalogVersion; }
    const std::string& Ticket() const { return session->ticket; }      // for what else is asked in the player's name
    DateTime ServerStartTimeUTC() const { return serverStartTimeUTC; } // when the program started, by its clock

private:
    Ref<ServerSession> session;
    DateTime serverStartTimeUTC;

public:
    const Ref<AuthenticationAdapter> Authentication;
    const Ref<UserDataAdapter> UserData;
    const Ref<ServerScriptAdapter> ServerScript;
    const Ref<InventoryAdapter> Inventory;
};
