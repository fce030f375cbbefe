#pragma once

#include "engine/core/date_time.h"
#include "game/backend/server_session.h"

#include <map>
#include <optional>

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

// A thing that the player owns at the back end.
struct ServerItem
{
    std::string ItemId;
    std::string ItemInstanceId;
    std::string ItemClass;
    int Count = 1;
    std::optional<DateTime> Expires;
    std::map<std::string, Json> CustomData;
};

struct ServerInventory
{
    std::vector<ServerItem> Items;
    std::map<std::string, int> VirtualCurrency; // balances by currency code
};

struct CatalogItem
{
    std::string ItemId;
    std::map<std::string, std::uint32_t> VirtualCurrencyPrices; // by currency code
    bool IsConsumable = false;
    std::string PlatformProductId; // by which the platform's store sells it; empty: it doesn't
};

struct ItemInventoryQuantity
{
    int Count = 1;
    std::string ItemInstanceId;
};

// The player's things at the back end. Every operation answers with all that he owns afterwards.
class InventoryAdapter : public Object
{
public:
    InventoryAdapter(Ref<ServerSession> session, Ref<ServerScriptAdapter> scripts)
        : session(std::move(session)), scripts(std::move(scripts))
    {
    }

    Task<std::vector<CatalogItem>> GetCatalogueAsync(); // all that can be bought
    static ServerInventory ParseInventory(const Json& json);
    Task<ServerInventory> GetInventoryAsync();
    Task<ServerInventory> PurchaseItemAsync(CatalogItem item, std::string currencyCode, int amount,
                                            std::string catalogVersion = "");
    Task<ServerInventory> RevokeItemAsync(ItemInventoryQuantity item);
    Task<ServerInventory> RevokeItemsAsync(std::vector<ItemInventoryQuantity> items);

private:
    Ref<ServerSession> session;
    Ref<ServerScriptAdapter> scripts;
};
