/*
 * Keeps one signed-in player's save in step with the back end and holds his inventory. Copies that
 * are fetched go to the active saved game, which returns the name for uploads. remoteCopiesAreRead
 * guards those uploads: while it is false, a save first runs CatchUp. The save's number, compared
 * before and after a wait, shows whether another game is being played by then.
 */
#include "game/backend/user.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/loop/waits.h"
#include "engine/ui/input.h"
#include "game/backend/saved_game.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"

bool User::IsNewUser() const
{
    return ISavedGame::Active->IsInFirstCity();
}

Task<> User::FetchLargeUserDataAsync()
{
    OrderedMap<std::string, std::string> copies =
        co_await server->UserData->LoadAllAsync(UserDataStorageType::LargeAndSlow);
    co_await Receive(std::move(copies));
}

Task<> User::Receive(OrderedMap<std::string, std::string> copies)
{
    uploadName = co_await ISavedGame::Active->ReceiveCopies(std::move(copies));
    // Set last, so that copies which couldn't be received don't count as read.
    remoteCopiesAreRead = true;
}

// A game that lies open elsewhere may have uploaded once more, but nothing that he did there.
Task<bool> User::HasAllOf(const OrderedMap<std::string, std::string>& copies)
{
    const auto own = copies.find(uploadName);
    if (own == copies.end())
        co_return false;
    // The server still has what was sent last from here, so the other copies aren't compared.
    if (!lastUpload.empty() && own->second == lastUpload)
        co_return true;
    for (const auto& [_, copy] : copies)
    {
        const bool isKnown = co_await ISavedGame::Active->HasAllOf(copy);
        if (!isKnown)
            co_return false;
    }
    co_return true;
}

// In the middle of the game. Whoever plays another save from now on has to begin with it.
Task<> User::CatchUp()
{
    const int played = ISavedGame::Active->Number();
    OrderedMap<std::string, std::string> copies =
        co_await server->UserData->LoadAllAsync(UserDataStorageType::LargeAndSlow);
    if (ISavedGame::Active->Number() != played)
        co_return; // somebody else may have signed in, and these aren't his
    remoteCopiesAreRead = co_await HasAllOf(copies);
    if (remoteCopiesAreRead)
        co_return; // nobody else was there
    co_await Receive(std::move(copies));
    // A received copy has taken the place of the running game, so the player goes back to the
    // login to begin with it.
    if (ISavedGame::Active->Number() != played)
        EventManager::FireGuarded(BootBackToLoginEvent{}, this);
}

Task<> User::LookForOtherDevice()
{
    // Takes the flag down before the first wait, so a failed look leaves it false and the next
    // save repeats CatchUp. Already false means that a look is running or still due.
    if (!std::exchange(remoteCopiesAreRead, false))
        co_return; // the next upload looks first
    isLooking = true;
    try
    {
        co_await CatchUp();
    }
    catch (const Error& error)
    {
        Log::Warning(Format("Whether he has played elsewhere isn't known yet: {0}", error.what()));
    }
    isLooking = false;
}

Task<bool> User::Upload(std::string coreData, bool canWait)
{
    return server->UserData->SaveAsync(uploadName, std::move(coreData), UserDataStorageType::LargeAndSlow, canWait);
}

// A game that lay open elsewhere has uploaded nothing new.
Task<bool> User::MayReplaceCopy()
{
    OrderedMap<std::string, std::string> copies =
        co_await server->UserData->LoadAllAsync(UserDataStorageType::LargeAndSlow);
    const auto copy = copies.find(uploadName);
    if (copy == copies.end())
        co_return true;
    const bool hasAll = co_await ISavedGame::Active->HasAllOf(std::move(copy->second));
    co_return hasAll;
}

Task<> User::SaveCoreDataAsync(std::string coreData)
{
    if (Input::IsLeftAlone())
        co_return;
    try
    {
        const int played = ISavedGame::Active->Number();
        // A running look may swap the save, so its end is awaited. The number was read before: if
        // it has changed, coreData belongs to the former game and isn't sent.
        while (isLooking)
            co_await NextFrame();
        if (!remoteCopiesAreRead)
            co_await CatchUp();
        if (ISavedGame::Active->Number() != played)
            co_return;
        Log::Info("Saving CoreData");
        // Noted before the upload: if it arrives but its answer is lost, HasAllOf still recognises
        // the copy.
        lastUpload = coreData;
        const bool isDone = co_await Upload(coreData, !uploadsAtOnce);
        if (isDone)
            co_return;
        // An upload that wasn't done gets one more try, and only if the server's copy holds
        // nothing that this game lacks.
        const bool mayReplace = co_await MayReplaceCopy();
        if (mayReplace)
            co_await Upload(std::move(coreData), false);
        else
        {
            Log::Info("He has played elsewhere: nothing is uploaded until he comes back");
            Input::LeaveAlone();
        }
    }
    catch (const Error& error)
    {
        Log::Warning(Format("The save didn't reach the server: {0}", error.what())); // the next one tries again
    }
}

Task<> User::FetchInventory()
{
    Inventory = co_await server->Inventory->GetInventoryAsync();
}

Task<> User::PurchaseItemAsync(CatalogItem item, std::string currencyCode, int amount)
{
    // Without a currency the item's first price counts; an item without prices leaves the code
    // empty.
    if (currencyCode.empty() && !item.VirtualCurrencyPrices.empty())
        currencyCode = item.VirtualCurrencyPrices.begin()->first;
    Inventory = co_await server->Inventory->PurchaseItemAsync(std::move(item), std::move(currencyCode), amount);
}

Task<> User::RevokeItemsAsync(std::vector<ItemInventoryQuantity> items)
{
    if (items.size() == 1)
        Inventory = co_await server->Inventory->RevokeItemAsync(std::move(items.front()));
    else
        Inventory = co_await server->Inventory->RevokeItemsAsync(std::move(items));
}

Task<> User::RunInventoryUpdateServerScript(std::string functionName, Json arguments)
{
    Json answer =
        co_await server->ServerScript->ExecuteCloudscriptFunctionAsync(std::move(functionName), std::move(arguments));
    // The script has to answer with an inventory, which replaces the one held here.
    Inventory = InventoryAdapter::ParseInventory(answer);
}

Task<bool> User::CheckIfDeveloperUser()
{
    const int isDev = co_await server->UserData->GetStatisticValue("isDev");
    IsDevUser = isDev > 0;
    co_return IsDevUser;
}
