// What a player owns at the back end, what he can buy there, and the scripts that work on it.
#include "engine/core/content.h"
#include "engine/core/date_time.h"
#include "engine/core/text.h"
#include "engine/device/bytes.h"
#include "engine/device/files.h"
#include "engine/loop/time.h"
#include "game/server/back_end_operations.h"
#include "game/server/platform_store.h"

#include <algorithm>
#include <filesystem>

// Sells things from the catalogue for balances in the account, lists them and uses them up. Buy
// takes the price and adds to account.items, Consume takes away from it, and InventoryOf, StoreOf
// and BakeInventoryToSaveData read it for their answers. FillPurse has to run before the purse is
// read or spent, as Buy and StoreOf see to. RunScript and RunFunction choose their work by a name
// in the request. The handlers change the account they are given and neither lock nor save it
// themselves.
static Json InventoryOf(const Account& account)
{
    Json inventory = Json::NewObject();
    inventory.Set("Inventory", Json(Json::Array(account.items)));
    Json balances = Json::NewObject();
    for (const auto& [code, amount] : account.balances)
        balances.Set(code, amount);
    inventory.Set("VirtualCurrency", std::move(balances));
    return inventory;
}
static const BackEndOperation catalogue("Catalogue", [](Account&, const Json&)
                                        { return Content::ReadJson("outside/catalogue.json"); });
static const BackEndOperation inventory("Inventory",
                                        [](Account& account, const Json&) { return InventoryOf(account); });

// The purse

static int Today()
{
    // Whole days in UTC, so a new day begins at midnight UTC and not at the player's.
    return int(Time::DeviceUtc() / TimeSpan::ticksPerDay);
}

// A clock that was set back gives nothing twice. One that was ahead by more than a month is forgotten, or he would wait
// for years.
static void FillPurse(Account& account)
{
    // A purse of 10 that was filled three days ago becomes 13, and one of 29 stops at 30. One that
    // holds more than 30 already isn't cut down.
    constexpr int atFirst = 5, aDay = 1, atMost = 30, month = 31;
    const int days = Today() - account.purseDay;
    // Asked before the subscript below, which would make the entry.
    const bool isNew = !account.balances.contains(PlatformStore::currencyCode);
    // From 0 down to -31 days nothing changes, and purseDay stays ahead until the clock has caught
    // up. At -40 the code goes on: nothing is added, but purseDay is set to today.
    if (!isNew && days <= 0 && days >= -month)
        return;
    int& balance = account.balances[PlatformStore::currencyCode];
    if (isNew)
        balance = atFirst;
    else if (days > 0 && balance < atMost)
        balance = std::min(balance + days * aDay, atMost);
    // Set even when the purse was full, so days with a full purse aren't saved up for later.
    account.purseDay = Today();
}

// Purchases

static bool IsForPlayMoney(const Json& owned)
{
    // Buy sets "Confirmed" for play money alone. That it is there decides, not its value, so a
    // confirmed purchase still counts.
    return owned.Find("Confirmed") != nullptr;
}

// All or nothing: the price is that of the catalogue, whatever the game believes. A thing whose order came before is
// paid for already.
static void Buy(Account& account, const std::string& itemId, const std::string& currency, std::int64_t count,
                const std::string& order = "")
{
    // When an answer got lost and the game asks again with the same order, nothing is charged or
    // added a second time.
    if (!order.empty() && std::ranges::any_of(account.items, [&](const Json& owned)
                                              { return owned["ItemInstanceId"].AsText() == order; }))
        return;
    const bool isPlayMoney = currency == PlatformStore::currencyCode;
    // The days since the last visit are credited first, so they count for this purchase.
    if (isPlayMoney)
        FillPurse(account);
    const Json catalogue = Content::ReadJson("outside/catalogue.json");
    // An unknown thing, a currency it isn't sold for and a count outside 1 to 1000 end in the same
    // refusal.
    const Json* item = catalogue.Find(itemId);
    const Json* price = item ? (*item)["VirtualCurrencyPrices"].Find(currency) : nullptr;
    if (!price || count < 1 || count > 1000)
        Refuse("ItemNotFound", Format("The catalogue has no '{0}' for {1}", itemId, currency));
    // Reckoned in 64 bits: a price of 500 for 3 things gives 1500, and a large product isn't cut
    // to an int before it is compared.
    const std::int64_t total = price->AsInt() * count;
    if (account.balances[currency] < total)
        Refuse("InsufficientFunds", Format("'{0}' costs {1} {2}", itemId, total, currency));
    // The balance is an int and has just been found to cover the total, so the cast loses nothing.
    account.balances[currency] -= int(total);
    for (std::int64_t i = 0; i < count; ++i)
    {
        Json owned = Json::NewObject();
        owned.Set("ItemId", itemId);
        // The order's number becomes the id of the thing, which is what the test at the top looks
        // for. Without an order, 9 random bytes give 12 characters.
        owned.Set("ItemInstanceId", order.empty() ? Bytes::ToBase64(Bytes::Random(9)) : order);
        owned.Set("ItemClass", (*item)["ItemClass"]);
        // Optional: Consume takes a thing without "RemainingUses" as good for one use.
        if (const Json* uses = item->Find("Uses"))
            owned.Set("RemainingUses", *uses);
        // Counts from the purchase: 7 days are 7 times ticksPerDay added to the present time.
        if (const Json* days = item->Find("Days"))
            owned.Set("Expiration", Time::DeviceUtc() + days->AsInt() * TimeSpan::ticksPerDay);
        if (isPlayMoney)
        {
            owned.Set("PurchaseDate", Time::DeviceUtc());
            owned.Set("Price", *price);
            owned.Set("Confirmed", false); // until the buyer says that he has got it
        }
        account.items.push_back(std::move(owned));
    }
}

// What the platform's store tells after each of its operations.
static Json StoreOf(Account& account)
{
    // First of all, as Purse and DaysToNext below are right only after it.
    FillPurse(account);
    const Json catalogue = Content::ReadJson("outside/catalogue.json");
    Json prices = Json::NewObject(), purchases = Json::NewArray();
    // Things that have no price in play money don't appear in the store.
    for (const auto& [id, item] : catalogue.All())
        if (const Json* price = item["VirtualCurrencyPrices"].Find(PlatformStore::currencyCode))
            prices.Set(id, *price);
    // Confirmed purchases are listed too, and "Confirmed" in each tells them apart.
    for (const Json& owned : account.items)
        if (IsForPlayMoney(owned))
            purchases.Add(owned);
    Json answer = Json::NewObject();
    answer.Set("AccountId", account.id);
    answer.Set("Purse", account.balances[PlatformStore::currencyCode]);
    // Usually 1, as the purse was filled today. With a clock set back by three days purseDay is
    // today + 3, and the answer is 4.
    answer.Set("DaysToNext", account.purseDay - Today() + 1);
    answer.Set("Prices", std::move(prices));
    answer.Set("Purchases", std::move(purchases));
    return answer;
}
static const BackEndOperation openStore("OpenStore", [](Account& account, const Json&) { return StoreOf(account); });

// Needs nothing from the account or the request: being asked is answered with an empty object.
static Task<Json> AnswerReview(std::string, Json)
{
    co_return Json::NewObject();
}
static const BackEndOperation askForReview("AskForReview", &AnswerReview, false);

static const BackEndOperation buyItem("BuyItem",
                                      [](Account& account, const Json& request)
                                      {
                                          const std::string& currency = request["VirtualCurrency"].AsText();
                                          // One thing at a time, with the order's number from the
                                          // request. The price isn't taken from there.
                                          Buy(account, request["ItemId"].AsText(), currency, 1,
                                              request["Order"].AsText());
                                          // After a purchase with play money the store wants its
                                          // new state. Other currencies get an empty answer.
                                          return currency == PlatformStore::currencyCode ? StoreOf(account)
                                                                                         : Json::NewObject();
                                      });

static const BackEndOperation confirmItem("ConfirmItem",
                                          [](Account& account, const Json& request)
                                          {
                                              // An unknown id changes nothing and is no error, and
                                              // confirming twice does no harm. The answer is the
                                              // store's state either way.
                                              for (Json& owned : account.items)
                                                  if (IsForPlayMoney(owned) &&
                                                      owned["ItemInstanceId"] == request["ItemInstanceId"])
                                                      owned.Set("Confirmed", true);
                                              return StoreOf(account);
                                          });

// Asking for more uses than are left is refused as a whole. Of 5 uses, 2 leave 3, and 5 take the
// thing away.
static void Consume(Account& account, const std::string& instanceId, std::int64_t count)
{
    auto item = std::ranges::find_if(account.items,
                                     [&](const Json& owned) { return owned["ItemInstanceId"].AsText() == instanceId; });
    if (item == account.items.end())
        Refuse("ItemNotFound", "The player doesn't own this");
    // The 1 stands in for a missing "RemainingUses".
    const std::int64_t uses = (*item)["RemainingUses"].AsInt(1);
    if (count < 1 || count > uses)
        Refuse("NoRemainingUses", "The player doesn't own as many");
    // The last use removes the thing, so none stays behind with 0 uses.
    if (count == uses)
        account.items.erase(item);
    else
        item->Set("RemainingUses", uses - count);
}

static const BackEndOperation consumeItem("ConsumeItem",
                                          [](Account& account, const Json& request)
                                          {
                                              Consume(account, request["ItemInstanceId"].AsText(),
                                                      request["ConsumeCount"].AsInt());
                                              return Json::NewObject();
                                          });

// Scripts

static Json PurchaseItem(Account& account, const Json& arguments)
{
    // Passes no order, so each call buys anew, and a repeated one is charged again.
    Buy(account, arguments["itemId"].AsText(), arguments["currencyCode"].AsText(), arguments["amount"].AsInt());
    return InventoryOf(account);
}

static Json RevokeItems(Account& account, const Json& arguments)
{
    // Goes through Consume like ConsumeItem, so the same limits hold for each entry.
    for (const Json& item : arguments["items"].Elements())
        Consume(account, item["itemInstanceId"].AsText(), item["count"].AsInt());
    return InventoryOf(account);
}

static Json SendFriendRequest(Account&, const Json& arguments)
{
    // Find compares the id with the stored ones. Get would build a path from a text that comes
    // from the request.
    if (!Accounts::Find(&Account::id, arguments["friendId"].AsText()))
        Refuse("AccountNotFound", "Nobody has this id");
    return Json::NewObject();
}

// Deletes the uploaded files. Values, statistics, balances and things stand in the account itself
// and stay.
static Json DebugClearSaveData(Account& account, const Json&)
{
    const std::string folder = Accounts::FolderOf(account.id) + "/Files/";
    for (const std::string& name : Files::List(folder, "file"))
        Files::Delete(folder + name);
    return Json::NewObject();
}

static const BackEndOperation
    runScript("RunScript",
              [](Account& account, const Json& request)
              {
                  // Built at the first call. A new script needs a function with the handler's
                  // parameters and a line here; other names are refused.
                  static const std::map<std::string, BackEndOperation::Handler, std::less<>> scripts{
                      {"PurchaseItem", &PurchaseItem},
                      {"RevokeItems", &RevokeItems},
                      {"SendFriendRequest", &SendFriendRequest},
                      {"DebugClearSaveData", &DebugClearSaveData},
                  };
                  auto script = scripts.find(request["FunctionName"].AsText());
                  if (script == scripts.end())
                      Refuse("ScriptNotFound", "There is no such script");
                  // The script sees only "FunctionParameter", not the request around it.
                  return script->second(account, request["FunctionParameter"]);
              });

// Functions

// All that the account ever bought and that belongs into a save: what is in it, with the order's number. Nothing is
// struck off: whoever asks knows what he has. The answer is packed as saves are.
static std::string BakeInventoryToSaveData(const Account& account)
{
    const Json catalogue = Content::ReadJson("outside/catalogue.json");
    Json::Array orders;
    for (const Json& owned : account.items)
        if (const Json* contents = catalogue[owned["ItemId"].AsText()].Find("Contents"))
        {
            // A copy, so a thing that was bought twice gives two orders, each with its own number.
            Json order = *contents;
            order.Set("Order", owned["ItemInstanceId"]);
            order.Set("Item", owned["ItemId"]);
            orders.push_back(std::move(order));
        }
    Json values = Json::NewObject();
    // Packed in layers: the list of orders is a text within the values, and these are a Base64
    // text within the container. Whoever reads it parses the container, decodes the Base64, parses
    // the values and then parses the list.
    values.Set("SaveSync", Json(std::move(orders)).Dump());
    Json container = Json::NewObject();
    container.Set("33AD5861-53ED-49D4-BD2D-6899CC77DA3B", Bytes::ToBase64(values.Dump()));
    return container.Dump();
}

// They answer with a text.
static Json RunFunction(Account& account, const Json& request)
{
    // The whole name has to fit, with the numbers at its end.
    if (request["FunctionName"].AsText() != "BakeInventoryToSaveData_1_4_0")
        Refuse("FunctionNotFound", "There is no such function");
    // The result is one JSON text value that holds the packed container, not an object.
    return BakeInventoryToSaveData(account);
}
static const BackEndOperation runFunction("RunFunction", &RunFunction);
