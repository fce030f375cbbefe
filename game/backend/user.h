#pragma once

#include "game/backend/server_adapter.h"

// The player's account while he is signed in.
class User : public Object
{
public:
    User(ServerUser userData, Ref<ServerAdapter> server) : UserData(std::move(userData)), server(std::move(server)) {}

    bool IsNewUser() const; // he is still in the first city

    // The copies of the save
    Task<> FetchLargeUserDataAsync(); // what is further is played from now on
    bool RemoteCopiesAreRead() const { return remoteCopiesAreRead; }
    // Somebody has come back to the game after a pause. Perhaps he has played elsewhere meanwhile.
    Task<> LookForOtherDevice();
    bool IsLooking() const { return isLooking; }
    // Never throws. As long as the remote copies couldn't be read, it tries that first: a good one must not be replaced
    // by a game that began without it. A game that is left alone uploads nothing: it may go on elsewhere. It counts as
    // left alone, too, when somebody else's copy turns up, until the next touch.
    Task<> SaveCoreDataAsync(std::string coreData);
    bool uploadsAtOnce = false; // he goes away: no save is dropped for having come too soon

    // What he owns at the back end
    Task<> FetchInventory();
    Task<> PurchaseItemAsync(CatalogItem item, std::string currencyCode = "", int amount = 1);
    Task<> RevokeItemsAsync(std::vector<ItemInventoryQuantity> items);
    Task<> RunInventoryUpdateServerScript(std::string functionName, Json arguments);

    Task<bool> CheckIfDeveloperUser();

    ServerUser UserData;
    ServerInventory Inventory; // as the back end told last
    bool IsDevUser = false;

private:
    Task<> Receive(OrderedMap<std::string, std::string> copies);
    Task<> CatchUp();
    Task<bool> HasAllOf(const OrderedMap<std::string, std::string>& copies); // which outlive the task
    Task<bool> Upload(std::string coreData, bool canWait);
    Task<bool> MayReplaceCopy(); // of another game

    Ref<ServerAdapter> server;
    bool remoteCopiesAreRead = false;
    bool isLooking = false;
    std::string uploadName; // of the next copy, once they are read
    std::string lastUpload; // perhaps its answer got lost
};
