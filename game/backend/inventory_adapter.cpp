/*
 * Turns the player's purchases and uses into back end calls, and the JSON answers into
 * inventories. Single purchases and single revokes go through the session and then fetch the
 * inventory afresh; larger amounts and lists go to a script whose answer is itself an inventory.
 * ParseInventory reads both kinds of answer, so they must keep the same shape. Errors pass through
 * to the caller, except in ExecuteFunctionAsync, which logs a BackEndError and returns empty text.
 */
#include "game/backend/inventory_adapter.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/server/back_end.h"

Task<Json> ServerScriptAdapter::ExecuteCloudscriptFunctionAsync(std::string functionName, Json arguments,
                                                                Version version)
{
    // "Standard-PurchaseItem" splits into two parts, of which only "PurchaseItem" is sent on. A
    // name without a hyphen, or with a second one, is refused here before anything is sent.
    std::vector<std::string_view> parts = Split(functionName, '-');
    if (parts.size() != 2 || (parts[0] != "Standard" && parts[0] != "Entity"))
        throw InvalidOperationError(
            Format("Invalid function name '{0}', must be prefixed with execution type ('Standard' or 'Entity')",
                   functionName));
    // Version 0 stands for none given. It is looked up at the time of the call, so a changed
    // session version counts from the next call on.
    if (version.versionNumber == 0)
        version = session->versions.CloudScriptVersion;
    Json request = Json::NewObject();
    request.Set("FunctionName", parts[1]);
    request.Set("Revision", version.versionNumber);
    request.Set("FunctionParameter", std::move(arguments));
    Json answer = co_await session->Call("RunScript", std::move(request));
    // The call itself went through, hence the 200, but callers read fields from the answer and
    // need an object. As a BackEndError it reaches the same handlers as a refusal.
    if (!answer.IsObject())
        throw BackEndError(200, "InvalidAnswer",
                           Format("The script {0} returned {1}", functionName, answer.KindName()));
    co_return answer;
}

Task<std::string> ServerScriptAdapter::ExecuteFunctionAsync(std::string functionName, Json parameters)
{
    Json request = Json::NewObject();
    request.Set("FunctionName", functionName);
    request.Set("FunctionParameter", std::move(parameters));
    try
    {
        Json answer = co_await BackEnd::Call("RunFunction", std::move(request), session->ticket);
        const std::string& text = answer.AsText();
        Log::Info(functionName + (text.empty() ? "  Returned Nothing" : " Returned: " + text.substr(0, 200)));
        // A function may report its own failure as plain text: "Error: no such item" is logged as
        // a warning because its first five letters match in any case. The text is still returned,
        // so the caller has to look at it.
        if (ToLower(text.substr(0, 5)) == "error")
            Log::Warning(Format("{0} returned an error of its own: {1}", functionName, text));
        co_return text;
    }
    catch (const BackEndError& error)
    {
        Log::Warning(Format("{0} returned {1}", functionName, error.what()));
        // Empty text also comes from a function that returned nothing; only the log tells the two
        // apart.
        co_return "";
    }
}

Task<> ServerScriptAdapter::SendFriendRequest(std::string friendId)
{
    Json arguments = Json::NewObject();
    arguments.Set("friendId", std::move(friendId));
    // The script's answer is dropped. A failure reaches the caller as an exception.
    co_await ExecuteCloudscriptFunctionAsync("Standard-SendFriendRequest", std::move(arguments));
}

Task<std::vector<CatalogItem>> InventoryAdapter::GetCatalogueAsync()
{
    Json answer = co_await session->Call("Catalogue");
    std::vector<CatalogItem> items;
    // The catalogue is an object with the item ids as its keys, so the id comes from the key and
    // not from the entry.
    for (const auto& [id, entry] : answer.All())
    {
        CatalogItem& item = items.emplace_back();
        item.ItemId = id;
        for (const auto& [code, price] : entry["VirtualCurrencyPrices"].All())
            item.VirtualCurrencyPrices[code] = std::uint32_t(price.AsInt());
        // Having "Uses" at all is what makes an item consumable; its value isn't looked at.
        item.IsConsumable = entry.Find("Uses") != nullptr;
        item.PlatformProductId = entry["CustomData"]["android_iap_id"].AsText();
    }
    co_return items;
}

ServerInventory InventoryAdapter::ParseInventory(const Json& json)
{
    ServerInventory inventory;
    for (const Json& owned : NeedList(json["Inventory"]))
    {
        ServerItem& item = inventory.Items.emplace_back();
        item.ItemId = NeedText(owned, "ItemId");
        // Both revoke operations send this id, which tells one owned item from another of the same
        // ItemId. A purchase sends the ItemId.
        item.ItemInstanceId = NeedText(owned, "ItemInstanceId");
        item.ItemClass = owned["ItemClass"].AsText();
        item.Count = int(owned["RemainingUses"].AsInt(1));
        if (const Json* expires = owned.Find("Expiration"))
            item.Expires = DateTime{expires->AsInt()};
        // Each value is a text that holds JSON of its own, so it has to be parsed a second time.
        for (const auto& [name, text] : owned["CustomData"].All())
            item.CustomData[name] = Json::Parse(text.AsText(), name);
    }
    for (const auto& [code, balance] : json["VirtualCurrency"].All())
        inventory.VirtualCurrency[code] = int(balance.AsInt());
    return inventory;
}

Task<ServerInventory> InventoryAdapter::GetInventoryAsync()
{
    Json answer = co_await session->Call("Inventory");
    co_return ParseInventory(answer);
}

Task<ServerInventory> InventoryAdapter::PurchaseItemAsync(CatalogItem item, std::string currencyCode, int amount,
                                                          std::string catalogVersion)
{
    if (catalogVersion.empty())
        catalogVersion = session->versions.CatalogVersion;
    // The request for BuyItem below has no place for an amount, so three of a thing go to the
    // script, which gets no price from here. The keys of script arguments begin with a small
    // letter and those of session calls with a capital; both spellings belong to the other side.
    if (amount != 1)
    {
        Json arguments = Json::NewObject();
        arguments.Set("itemId", item.ItemId);
        arguments.Set("currencyCode", currencyCode);
        arguments.Set("amount", amount);
        arguments.Set("catalogVersion", catalogVersion);
        Json answer = co_await scripts->ExecuteCloudscriptFunctionAsync("Standard-PurchaseItem", std::move(arguments));
        co_return ParseInventory(answer);
    }
    // A single purchase names the price that the player was shown. If the item isn't sold in this
    // currency, the error comes before any call, and nothing has been bought.
    auto price = item.VirtualCurrencyPrices.find(currencyCode);
    if (price == item.VirtualCurrencyPrices.end())
        throw KeyNotFoundError(Format("'{0}' has no price in {1}", item.ItemId, currencyCode));
    Json request = Json::NewObject();
    request.Set("CatalogVersion", catalogVersion);
    request.Set("ItemId", item.ItemId);
    request.Set("Price", price->second);
    request.Set("VirtualCurrency", currencyCode);
    co_await session->Call("BuyItem", std::move(request));
    // The answer to BuyItem isn't used, so what he owns now has to be fetched. An error from this
    // call comes after the purchase was made.
    ServerInventory owned = co_await GetInventoryAsync();
    co_return owned;
}

Task<ServerInventory> InventoryAdapter::RevokeItemAsync(ItemInventoryQuantity item)
{
    Json request = Json::NewObject();
    request.Set("ItemInstanceId", item.ItemInstanceId);
    // Takes this many uses from the one owned item, not from others of its kind.
    request.Set("ConsumeCount", item.Count);
    co_await session->Call("ConsumeItem", std::move(request));
    ServerInventory owned = co_await GetInventoryAsync();
    co_return owned;
}

Task<ServerInventory> InventoryAdapter::RevokeItemsAsync(std::vector<ItemInventoryQuantity> items)
{
    // The whole list goes out in one script call, so there is a single inventory to answer with,
    // however many items it names.
    Json list = Json::NewArray();
    for (const ItemInventoryQuantity& item : items)
    {
        Json entry = Json::NewObject();
        entry.Set("count", item.Count);
        entry.Set("itemInstanceId", item.ItemInstanceId);
        list.Add(std::move(entry));
    }
    Json arguments = Json::NewObject();
    arguments.Set("items", std::move(list));
    Json answer = co_await scripts->ExecuteCloudscriptFunctionAsync("Standard-RevokeItems", std::move(arguments));
    co_return ParseInventory(answer);
}
