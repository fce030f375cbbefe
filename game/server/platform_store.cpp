/*
 * Asks the store through the back end and turns its JSON into an Answer. Open, Buy and Confirm
 * each make one call and pass the reply through Read. An order's number lives in the device's
 * preferences, by account and product: OrderFor notes it before Buy sends it, and Read deletes it
 * once a reply lists a purchase with that number.
 */
#include "game/server/platform_store.h"

#include "engine/core/number_text.h"
#include "engine/device/bytes.h"
#include "engine/device/preferences.h"
#include "game/server/back_end.h"

#include <algorithm>

static std::string KeyOf(const std::string& accountId, const std::string& productId)
{
    return Format("platform_store_order_{0}_{1}", accountId, productId);
}

static PlatformStore::Purchase ReadPurchase(const Json& owned)
{
    return {.productId = owned["ItemId"].AsText(),
            .order = owned["ItemInstanceId"].AsText(),
            .date = owned["PurchaseDate"].AsInt(),
            .expires = owned["Expiration"].AsInt(),
            .price = int(owned["Price"].AsInt()),
            .isConfirmed = owned["Confirmed"].AsBool()};
}

static PlatformStore::Answer Read(const Json& json)
{
    // The account is needed to find the noted orders, so a reply without it is refused before
    // anything is read or deleted.
    if (!json["AccountId"].IsText())
        throw BackEndError(200, "InvalidAnswer", "The platform's store doesn't say whose account it is");
    PlatformStore::Answer answer{.accountId = json["AccountId"].AsText(),
                                 .purse = int(json["Purse"].AsInt()),
                                 .daysToNext = int(json["DaysToNext"].AsInt(1))};
    for (const auto& [id, price] : json["Prices"].All())
        answer.prices[id] = int(price.AsInt());
    bool hasArrived = false;
    for (const Json& owned : json["Purchases"].Elements())
    {
        // The reference holds only until the next emplace_back, which is long enough for one
        // round.
        const PlatformStore::Purchase& purchase = answer.purchases.emplace_back(ReadPurchase(owned));
        const std::string key = KeyOf(answer.accountId, purchase.productId);
        // An earlier purchase of the same product has another number. The note must outlive it, or
        // a repeated order would set off with a new number.
        if (Preferences::GetText(key) != purchase.order)
            continue;
        Preferences::DeleteKey(key);
        hasArrived = true;
    }
    // One flush serves all deleted notes.
    if (hasArrived)
        Preferences::Flush();
    return answer;
}

namespace PlatformStore
{
std::string PriceText(int price)
{
    return "¤" + ToText(double(price), "N2");
}

int Answer::DaysUntil(int price) const
{
    // Counts on one unit a day after the next one. With a price of 8, a purse of 5 and 2 days to
    // the next, 3 are missing: the first comes after 2 days, the others a day later each, so 3 + 2
    // - 1 = 4.
    return price <= purse ? 0 : price - purse + daysToNext - 1;
}

std::string OrderFor(const std::string& accountId, const std::string& productId)
{
    const std::string key = KeyOf(accountId, productId);
    std::string order = Preferences::GetText(key);
    if (order.empty())
    {
        // Twelve bytes make sixteen characters in Base64, without padding.
        order = Bytes::ToBase64(Bytes::Random(12));
        Preferences::SetText(key, order);
    }
    // Also asked for a number that was noted before, since its writing may not have finished. If
    // the number set off unwritten and the program ended, the next try would make a new one and
    // could pay twice.
    if (!Preferences::FinishWriting())
        throw Error("The order can't be noted, so it isn't sent");
    return order;
}

Task<Answer> Open(std::string ticket)
{
    Json answer = co_await BackEnd::Call("OpenStore", Json::NewObject(), std::move(ticket));
    co_return Read(answer);
}

Task<Answer> Buy(std::string productId, std::string order, std::string ticket)
{
    Json request = Json::NewObject();
    request.Set("ItemId", std::move(productId));
    request.Set("VirtualCurrency", currencyCode);
    request.Set("Order", std::move(order));
    Json answer = co_await BackEnd::Call("BuyItem", std::move(request), std::move(ticket));
    co_return Read(answer);
}

Task<Answer> Confirm(std::string order, std::string ticket)
{
    Json request = Json::NewObject();
    // The same number that Buy sent as "Order": the store lists it as the purchase's
    // "ItemInstanceId".
    request.Set("ItemInstanceId", std::move(order));
    Json answer = co_await BackEnd::Call("ConfirmItem", std::move(request), std::move(ticket));
    co_return Read(answer);
}

Task<> AskForReview()
{
    co_await BackEnd::Call("AskForReview", Json::NewObject());
}
} // namespace PlatformStore
