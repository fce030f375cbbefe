/*
 * Puts the platform's store into terms of the game's products, for the login that its ticket
 * stands for. Each question goes to PlatformStore with that ticket, and each answer passes through
 * Take, which stores it, prices the products anew and then tells the listener. The last answer is
 * thus the one source of prices, purse and purchases. The second half writes purchases as receipts
 * and reads such receipts back.
 */
#include "game/store/platform_store_adapter.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/loop/time.h"
#include "game/server/back_end.h"

#include <cmath>

Task<> PlatformStoreAdapter::InitialiseStoreAsync(std::vector<ProductRef> products)
{
    // Only a fresh adapter or one that has failed may begin, so a failed start can be tried again,
    // but two can't overlap.
    if (state != InitialisationState::NotInitialized && state != InitialisationState::Failed)
        throw InvalidOperationError(
            Format("{0} can't initialize as it's state is already {1}", "PlatformStoreAdapter", state));
    state = InitialisationState::Initializing;
    catalogue = std::move(products);
    try
    {
        // There is no line for success here: Take sets the state to Initialized.
        co_await Refresh();
    }
    catch (...)
    {
        // The state must change before the error goes on, or the next try would be refused as
        // still running.
        state = InitialisationState::Failed;
        throw;
    }
}

void PlatformStoreAdapter::Take(PlatformStore::Answer answer)
{
    // The order matters: OfferProducts reads the prices of this answer, and the listener comes
    // last so that it finds products and state up to date.
    lastAnswer = std::move(answer);
    OfferProducts();
    state = InitialisationState::Initialized;
    onAnswer();
}

// Those that the store doesn't know keep the price of the catalogue, and can't be bought.
void PlatformStoreAdapter::OfferProducts()
{
    // The list is built anew each time, so a product that the store no longer names drops out.
    offered.Clear();
    for (const ProductRef& product : catalogue)
    {
        const std::string& id = product->GetProductIdForPlatform(runningPlatform);
        auto price = lastAnswer.prices.find(id);
        if (price == lastAnswer.prices.end())
            continue;
        product->SetOverrideMetaData({.currencyCode = PlatformStore::currencyCode,
                                      .price = float(price->second),
                                      .priceString = PlatformStore::PriceText(price->second)},
                                     true);
        offered.AddProduct(product, id);
    }
}

void PlatformStoreAdapter::Offer(ProductRef product)
{
    // A product with the same id is taken out first, so the catalogue never holds two of one id.
    // The prices come from the last answer; the store isn't asked again.
    std::erase_if(catalogue,
                  [&](const ProductRef& other) { return other->generalProductId == product->generalProductId; });
    catalogue.push_back(std::move(product));
    OfferProducts();
}

Task<> PlatformStoreAdapter::Refresh()
{
    // If this throws, Take isn't reached and the earlier answer stays in force.
    PlatformStore::Answer answer = co_await PlatformStore::Open(ticket);
    Take(std::move(answer));
}

Task<std::string> PlatformStoreAdapter::SendOrder(ProductRef product)
{
    const std::string id = offered.GetProductId(*product);
    // The order number is made with the account id of the last answer, so the store must have
    // answered once before anything is ordered.
    std::string order = PlatformStore::OrderFor(lastAnswer.accountId, id);
    // The order is passed without a move because it is returned below. When the purchase throws,
    // the caller gets no number.
    PlatformStore::Answer answer = co_await PlatformStore::Buy(id, order, ticket);
    Take(std::move(answer));
    co_return order;
}

Task<> PlatformStoreAdapter::ConfirmPurchase(std::string order)
{
    PlatformStore::Answer answer = co_await PlatformStore::Confirm(std::move(order), ticket);
    Take(std::move(answer));
}

Task<SubscriptionInfo> PlatformStoreAdapter::IsSubscriptionProductActiveAsync(ProductRef product)
{
    if (product->productType != ProductType::Subscription)
        throw InvalidOperationError(
            Format("{0} is unable to check the subscription state of {1} as it's not a subscription product",
                   "PlatformStoreAdapter", *product));
    // This copy is needed after the refresh, which clears and refills the offered products.
    const std::string id = offered.GetProductId(*product);
    if (id.empty())
        throw InvalidOperationError(
            Format("{0} is unable to check the subscription state of {1} as it's not available in the store",
                   "PlatformStoreAdapter", *product));
    co_await Refresh();
    SubscriptionInfo info;
    // Of several purchases that still run, the latest end counts: with 5 and 35 days left, it is
    // 35. If none runs, the info goes back as it was made.
    for (const PlatformStore::Purchase& purchase : lastAnswer.purchases)
        if (purchase.productId == id && purchase.expires > Time::DeviceUtc())
            info = {true, std::max(info.subscriptionEnd, DateTime{purchase.expires})};
    co_return info;
}

// Receipts

std::string PlatformStoreAdapter::MakeReceipt(const PlatformStore::Purchase& purchase)
{
    const TimeSpan sinceEpoch = DateTime{purchase.date} - DateTime::From(1970, 1, 1);
    Json details = Json::NewObject(), bought = Json::NewObject(), payload = Json::NewObject(), receipt;
    // The price is widened before it is multiplied: 3000 * 1'000'000 wouldn't fit into 32 bits.
    details.Set("price_amount_micros", std::int64_t(purchase.price) * 1'000'000);
    details.Set("price_currency_code", PlatformStore::currencyCode);
    bought.Set("orderId", purchase.order);
    bought.Set("productId", purchase.productId);
    // Ticks become whole milliseconds, so anything finer is lost when the receipt is read back.
    bought.Set("purchaseTime", sinceEpoch.ticks / TimeSpan::ticksPerMillisecond);
    // The inner objects go in as text, not as objects. ReadReceipt therefore has to parse each
    // layer by itself.
    payload.Set("json", bought.Dump());
    payload.Set("skuDetails", Json::Array{details.Dump()});
    receipt = Json::NewObject();
    receipt.Set("Payload", payload.Dump());
    return receipt.Dump();
}

static const Json& Need(const Json& object, std::string_view member)
{
    const Json* found = object.Find(member);
    // The result refers into the object that was passed, so it is valid only as long as that
    // object lives.
    return found ? *found : throw Error(Format("'{0}' is missing", member));
}

static void ReadReceipt(StoreReceipt& receipt)
{
    const Json payload = Json::Parse(Need(Json::Parse(receipt.rawReceipt), "Payload").AsText());
    const Json bought = Json::Parse(Need(payload, "json").AsText());
    // The first element is read next, so an empty list is turned into an error that
    // CreateStoreReceipt can report.
    if (payload["skuDetails"].Elements().empty())
        throw Error("'skuDetails' is empty");
    const Json details = Json::Parse(payload["skuDetails"].Elements()[0].AsText());
    receipt.orderId = Need(bought, "orderId").AsText();
    receipt.productId = Need(bought, "productId").AsText();
    receipt.orderDate =
        DateTime::From(1970, 1, 1) + TimeSpan{Need(bought, "purchaseTime").AsInt() * TimeSpan::ticksPerMillisecond};
    receipt.priceAmountMicros = Need(details, "price_amount_micros").AsInt();
    receipt.priceCurrencyCode = Need(details, "price_currency_code").AsText();
}

// Reports have always had it this way: 4.99 becomes 499, and 5 stays 5.
static std::int64_t PriceWithoutPoint(float price)
{
    // With 4.99 the point is at 1 of 4 characters, which leaves 2 decimals and a factor of 100.
    // The price as a float is slightly off, hence the rounding to 499. At most six decimals are
    // counted.
    const std::string text = ToText(price, "0.######");
    const size_t point = text.find('.');
    const size_t decimals = point == text.npos ? 0 : text.size() - point - 1;
    return std::llrint(price * std::pow(10, decimals));
}

StoreReceipt PlatformStoreAdapter::CreateStoreReceipt(const std::string& rawReceipt, const IAPProduct& product)
{
    // The product's own id is only a start; a receipt that can be read replaces it with the one it
    // names.
    StoreReceipt receipt{.packageName = "Dunmarrow",
                         .productId = product.GetProductIdForPlatform(runningPlatform),
                         .rawReceipt = rawReceipt};
    const ProductMetaData& metaData = product.GetOverridableMetaData();
    try
    {
        // A receipt of nothing but blanks counts as none.
        if (!Trim(rawReceipt).empty())
            ReadReceipt(receipt);
        else
        {
            receipt.priceCurrencyCode = metaData.currencyCode;
            receipt.priceAmountMicros = PriceWithoutPoint(metaData.price);
        }
        return receipt;
    }
    catch (const Error& error)
    {
        // The answer starts from StoreReceipt::Error and not from the receipt above, which may be
        // half filled when the reading fails. Its raw text carries the message, and callers get
        // this instead of the error itself.
        StoreReceipt unreadable = StoreReceipt::Error;
        unreadable.rawReceipt =
            Format("{0} failed to profailed to process the receipt data of a purchase into a usable receipt format. "
                   "ERROR: {1}, raw receipt: {2}",
                   "PlatformStoreAdapter", error.what(), rawReceipt);
        Log::Error(unreadable.rawReceipt);
        return unreadable;
    }
}
