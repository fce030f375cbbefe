/*
 * Takes a purchase from the bill into the save, and keeps asking the platform's store until what
 * was paid has arrived. Serve lets the player sit before one bill at a time, while Purchase sends
 * the order and waits for its delivery. The delivery itself is started by OnStoreAnswered, which
 * goes through each answer of the store, so an order left from an earlier session takes the same
 * path as a fresh one. The map of deliveries joins both sides by order. Setup makes the adapter
 * after a login, and CloseShop drops it together with what belongs to that account.
 */
#include "game/store/store_manager.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/preferences.h"
#include "engine/loop/guard.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"
#include "game/server/back_end.h"
#include "game/store/platform_bill.h"
#include "game/ui/texts/loc_manager.h"

static constexpr double patience = 2;               // seconds that he waits before the bill for an answer
static constexpr double firstPause = 10;            // seconds until the store is asked for what hasn't arrived,
static constexpr double laterPause = 60;            // and from one question to the next
static constexpr double subscriptionInterval = 300; // seconds from one look at subscriptions to the next

DESCRIBE(StoreManager)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<ServerService>();
}

// One try to buy, shared by Serve and Purchase: Purchase notes in it when he agreed to pay, and
// Serve reads from that how long he has waited.
struct StoreManager::Request
{
    ProductRef product;
    // Empty while he reads the bill, and also where Purchase joins an order that was paid before;
    // IsLate is false that long. With 100 here, it is late from 102 on.
    std::optional<double> paidAt; // seconds since the start

    bool IsLate() const { return paidAt && Time::Unscaled() >= *paidAt + patience; }
};

LocID SentenceOf(PurchaseStage stage)
{
    return stage == PurchaseStage::Delayed  ? "Store_OnItsWay"
           : stage == PurchaseStage::Jammed ? "Store_Jammed_Purchase"
                                            : LocID();
}

// A price of 500 is reported as 5. The title is taken in English whatever language he plays in,
// and the total equals the price because the amount stays at 1.
IAPEvent IAPEvent::Of(const IAPProduct& product, bool isBought)
{
    const ProductMetaData& metaData = product.GetOverridableMetaData();
    const float price = metaData.price / 100;
    return {.IAPProductID = product.generalProductId,
            .IAPProductName = LocManager::GetTextViaLocHashID(metaData.title, LocLanguages::English),
            .IAPProductPrice = price,
            .IAPProductTotalPrice = price,
            .IAPProductUnit = metaData.currencyCode,
            .IAPStatus = isBought ? 1 : 0};
}

// A listener that throws stops neither the others nor the purchase.
template <class... Args>
static void Raise(const Signal<Args...>& signal, const std::type_identity_t<Args>&... args)
{
    signal.ForEach([&](const auto& listener) { RunGuarded("a listener of the store", [&] { listener(args...); }); });
}

void StoreManager::Tell(const RequestRef& request, PurchaseStage stage)
{
    // Whether he is waiting is read at each stage anew: one request can tell Delayed while it is
    // awaited, and Paid after Serve has let go of it.
    EventManager::FireGuarded(PurchaseStageEvent{request->product, stage, request == awaited}, this);
}

void StoreManager::Report(const std::string& error)
{
    Log::Warning(error);
    Raise(OnError, error);
}

void StoreManager::SetProcessing(bool value)
{
    // The exchange gives back the old value, so setting the same value twice raises nothing.
    if (std::exchange(isProcessingAction, value) != value)
        Raise(OnProcessingStateChange, value);
}

// The shop

void StoreManager::InitEssentials()
{
    EventManager::Listen<UserLoggedInEvent>({this, [this] { SetupShopAsync().Forget(); }});
    EventManager::Listen<UserLoggingOutEvent>({this, [this] { CloseShop(); }});
}

const StoreProducts& StoreManager::Products() const
{
    // Callers get a reference, so there must be an empty list that outlives the call while nobody
    // is logged in.
    static const StoreProducts none;
    return store ? store->Products() : none;
}

Task<bool> StoreManager::SetupShopAsync()
{
    // A call during a running setup gets that same task, so the login, the screens and the asking
    // loop never put two questions at once through here.
    if (setup.IsDone())
        setup = Setup();
    setup.Forget();
    return setup;
}

Task<bool> StoreManager::Setup()
{
    if (!ServerService::UserLoggedIn())
        co_return false;
    if (!store)
        store = New<PlatformStoreAdapter>(ServerService::Server().Ticket(),
                                          Callback<void()>(this, &StoreManager::OnStoreAnswered));
    // Holds the adapter through the wait, and shows afterwards whether a logout has replaced it.
    const Ref<PlatformStoreAdapter> asked = store;
    // Must be read before the wait, which changes the state. After a failed first try the store
    // still isn't ready, so the next setup initialises again instead of refreshing.
    const bool isFirstAnswer = !IsStoreReady();
    const auto products = SettingsAssets::Get<ProductCatalogue>()->GetProductsForPlatform(runningPlatform);
    std::string problem;
    try
    {
        if (isFirstAnswer)
            co_await asked->InitialiseStoreAsync(products);
        else
            co_await asked->Refresh();
    }
    catch (const Error& error)
    {
        // Only noted here, since a setup that a logout has overtaken ends below without a report.
        problem = error.what();
    }
    if (asked != store)
        co_return false; // he has logged out meanwhile
    if (!problem.empty())
    {
        Report(Format("{0} was unable to initialise the store of type [{1}]: {2}", "StoreManager",
                      "PlatformStoreAdapter", problem));
        isAnswerMissing = true;
        // When the asking loop itself has called this setup, it is still running and goes on; a
        // second one would double the questions.
        if (asking.IsDone())
            asking = AskUntilAllIsHis();
    }
    else if (isFirstAnswer)
        WatchSubscriptions();
    if (isFirstAnswer)
        Raise(OnStoreInitialised, problem.empty());
    co_return problem.empty();
}

// What was on its way stays open at the platform's store, which tells of it after the next login.
void StoreManager::CloseShop()
{
    // Comes before the rest, while the request is still the awaited one.
    if (awaited)
        Tell(awaited, PurchaseStage::Cancelled); // the bill goes
    if (store)
        store->StopListening();
    store = nullptr;
    setup = {};
    // Deliveries and watched subscriptions belong to the account that leaves. The steps stay, as
    // they serve the next one too.
    deliveries.clear();
    isAnswerMissing = false;
    asking = {};
    subscriptionProducts.clear();
    watching = {};
}

// Buying

Task<bool> StoreManager::BuyProductAsync(ProductRef product)
{
    Task<bool> purchase = Serve(std::move(product));
    purchase.Forget(); // whoever asked for it may be gone before it ends
    return purchase;
}

// Ends with the purchase or when patience runs out, whichever is first. In the second case it
// returns false though the purchase goes on, and its later stages are told as not awaited.
Task<bool> StoreManager::Serve(ProductRef product)
{
    const auto request = std::make_shared<Request>(Request{product});
    // The first reason that holds is the one reported. Consumables are never registered as bought,
    // so the last one stops only the other kinds.
    const char* problem = isProcessingAction               ? "store is already processing another action"
                          : !IsStoreReady()                ? "store hasn't been initialised"
                          : HasProductBeenBought(*product) ? "it has already been purchased"
                                                           : nullptr;
    if (problem)
    {
        Report(Format("{0} can't start the purchase of {1}, {2}", "StoreManager", *product, problem));
        if (!IsStoreReady())
            Tell(request, PurchaseStage::Jammed);
        co_return false;
    }

    awaited = request;
    SetProcessing(true);
    Task<bool> purchase = Purchase(request);
    purchase.Forget();
    std::function<bool()> hasWaited = [=] { return purchase.IsDone() || request->IsLate(); };
    co_await WaitUntil(hasWaited);
    const bool isBought = purchase.IsDone() && purchase.Result();
    // Told before awaited is cleared, so that the event still reaches the bill he sits before.
    if (!purchase.IsDone())
        Tell(request, PurchaseStage::Delayed);
    awaited = nullptr;
    SetProcessing(false);
    co_return isBought;
}

// Each way out tells one closing stage: Paid, Cancelled or Jammed. A failure after the order was
// sent doesn't mean that it is lost, so the catch decides between a refusal and an order that may
// still arrive.
Task<bool> StoreManager::Purchase(RequestRef request)
{
    const ProductRef product = request->product;
    const Ref<PlatformStoreAdapter> from = store;
    try
    {
        if (!Products().HasProduct(*product))
            throw Error("No available item in store to purchase");
        // The fresh answer starts deliveries for paid orders that are still open, and PaidOrderOf
        // needs them to find one before he is shown a bill.
        co_await from->Refresh();
        if (from != store)
            throw Error("The player has logged out");
        std::string order = PaidOrderOf(*product);
        if (order.empty())
        {
            Tell(request, PurchaseStage::Asking);
            const bool pays = co_await PlatformBill::Ask(product, from);
            if (!pays)
            {
                Tell(request, PurchaseStage::Cancelled);
                co_return false;
            }
            // Patience starts here, not at the bill, and a refusal counts as one of the purchase
            // only from here on.
            request->paidAt = Time::Unscaled();
            Tell(request, PurchaseStage::Paying);
            order = co_await from->SendOrder(product);
        }
        const bool isHis = co_await DeliveryOf(order);
        if (!isHis)
            throw Error(Format("{0} is paid, and will be brought later", *product));
        Tell(request, PurchaseStage::Paid);
        co_return true;
    }
    catch (const std::exception& error)
    {
        Report(Format("{0} failed to purchase the product {1}. ERROR: {2}", "StoreManager", *product, error.what()));
        // Only a refusal after he agreed to pay is final: it is reported with status 0 and not
        // asked about again. Other errors leave open whether the order went through.
        const auto* answer = dynamic_cast<const BackEndError*>(&error);
        if (request->paidAt && answer && answer->IsRefusal())
            EventManager::FireGuarded(IAPEvent::Of(*product, false), this);
        else if (from == store)
        {
            // The last answer may not list this order, so without this mark the loop could find
            // nothing missing and stop before the store has told of it.
            isAnswerMissing = true;
            asking = AskUntilAllIsHis();
        }
        Tell(request, PurchaseStage::Jammed);
        co_return false;
    }
}

// Of one that he has paid for, but not got yet: nobody pays for it a second time.
std::string StoreManager::PaidOrderOf(const IAPProduct& product) const
{
    const std::string id = Products().GetProductId(product);
    for (const PlatformStore::Purchase& purchase : store->LastAnswer().purchases)
    {
        // A finished delivery doesn't count: if it succeeded, he may buy the product again, and if
        // it failed, there is nothing running to wait for.
        auto delivery = deliveries.find(purchase.order);
        if (purchase.productId == id && delivery != deliveries.end() && !delivery->second.IsDone())
            return purchase.order;
    }
    return "";
}

// What was paid

void StoreManager::OnStoreAnswered()
{
    isAnswerMissing = false;
    const auto purchases = store->LastAnswer().purchases; // a listener may ask it again
    for (const PlatformStore::Purchase& purchase : purchases)
        if (purchase.isConfirmed)
            OnArrivalNoted(purchase);
        else
            OnPurchaseReported(purchase);
    // Deliveries begun just above count as missing too. The loop looks first after its pause, and
    // ends there if they are confirmed by then.
    if (IsAnythingMissing() && asking.IsDone())
        asking = AskUntilAllIsHis();
    Raise(OnPurseChanged);
}

// It is told of with every answer until it is confirmed.
void StoreManager::OnPurchaseReported(const PlatformStore::Purchase& purchase)
{
    if (!Products().GetProduct(purchase.productId))
        return Log::Error(Format("No matching product for the ID '{0}' could be found. It is paid, and stays open",
                                 purchase.productId));
    // An unknown order is delivered, a running one is left alone, a failed one is tried again. One
    // that succeeded is only confirmed once more, since the store still lists it as open.
    auto known = deliveries.find(purchase.order);
    const bool wasTried = known != deliveries.end() && known->second.IsDone();
    if (wasTried && known->second.Result())
        Confirm(purchase.order).Forget();
    else if (wasTried || known == deliveries.end())
        deliveries[purchase.order] = Deliver(purchase);
}

// No later answer has it delivered again, so this is the one moment for its report.
void StoreManager::OnArrivalNoted(const PlatformStore::Purchase& purchase)
{
    const ProductRef product = Products().GetProduct(purchase.productId);
    auto known = deliveries.find(purchase.order);
    if (!product || known == deliveries.end() || !known->second.IsDone() || !known->second.Result())
        return;
    // Later answers may still list the order as confirmed; without its entry they report nothing.
    deliveries.erase(known);
    EventManager::FireGuarded(IAPEvent::Of(*product, true), this);
}

Task<bool> StoreManager::DeliveryOf(std::string order)
{
    auto known = deliveries.find(order);
    if (known == deliveries.end())
        co_return false; // another login has begun, or another device has brought it: the next answer tells
    // A copy, because the entry may be erased or replaced during the wait.
    const Task<bool> delivery = known->second;
    const bool isHis = co_await delivery;
    co_return isHis;
}

// Runs the steps in the order they were added, then applies the rewards. The first false or
// exception ends it unconfirmed, and the store's next answer starts it from the first step again,
// so a step must bear being repeated.
Task<bool> StoreManager::Deliver(PlatformStore::Purchase purchase)
{
    const ProductRef product = Products().GetProduct(purchase.productId);
    co_await NextFrame(); // whoever has asked the store sees first that it is on its way
    const StorePurchaseEventArgs args{
        .product = product,
        .receipt = PlatformStoreAdapter::CreateStoreReceipt(PlatformStoreAdapter::MakeReceipt(purchase), *product)};
    try
    {
        // A step may add another while it is awaited, which could move the vector under the loop.
        const std::vector<PurchaseStep> all = steps;
        for (const PurchaseStep& step : all)
        {
            const bool isDone = co_await step(args);
            if (!isDone)
                co_return false;
        }
        const bool isApplied = co_await ProductPurchasedCallback(product);
        if (!isApplied)
            co_return false;
    }
    catch (...)
    {
        LogUnhandled("the delivery of a purchase");
        co_return false;
    }
    // Only now, since a confirmed order is not delivered again. Nobody waits for it: a failed
    // confirmation leaves the delivery a success, and OnPurchaseReported repeats it.
    Confirm(purchase.order).Forget();
    Raise(OnPurchaseRecorded, args);
    Raise(OnPurchaseSuccessful, product);
    co_return true;
}

// Without an answer the store tells of it again, and nothing is brought twice.
Task<> StoreManager::Confirm(std::string order)
{
    try
    {
        co_await store->ConfirmPurchase(order);
    }
    catch (const Error& error)
    {
        Report(Format("{0} couldn't confirm a purchase: {1}", "StoreManager", error.what()));
    }
}

// What this version doesn't know waits for one that does.
bool StoreManager::IsAnythingMissing() const
{
    // A product that isn't in the catalogue can't be delivered here, and counting it would keep
    // the loop asking without end.
    auto isMissing = [this](const PlatformStore::Purchase& purchase)
    { return !purchase.isConfirmed && Products().GetProduct(purchase.productId); };
    return isAnswerMissing || std::ranges::any_of(store->LastAnswer().purchases, isMissing);
}

Task<> StoreManager::AskUntilAllIsHis()
{
    // Asks after 10 seconds, then 60 seconds after each answer. The result of a setup isn't
    // needed, as the next look at what is missing decides.
    for (double seconds = firstPause;; seconds = laterPause)
    {
        co_await RealDelay(seconds);
        if (!IsAnythingMissing())
            co_return;
        co_await SetupShopAsync();
    }
}

// At midnight, when his purse is filled up. An answer that was on its way then may still tell of yesterday's.
Task<> StoreManager::AskEachDay()
{
    auto today = [] { return Time::DeviceUtc() / TimeSpan::ticksPerDay; };
    for (std::int64_t day = today();; day = today())
    {
        // Waits for a running setup, or SetupShopAsync would hand back that one with its older
        // answer. Days are counted in UTC, and several that pass at once lead to one question.
        auto isAnotherDay = [&] { return today() != day && setup.IsDone(); };
        co_await WaitUntil(isAnotherDay);
        SetupShopAsync().Forget();
    }
}

// What stays bought

static std::string RegisterKey(const std::string& storeId)
{
    return "store_manager_" + storeId;
}

static void SetProductBought(const std::string& storeId, bool isBought)
{
    Preferences::SetInt(RegisterKey(storeId), isBought);
    Preferences::Flush();
}

bool StoreManager::HasProductBeenBought(const IAPProduct& product) const
{
    const std::string id = Products().GetProductId(product);
    // A product that the store doesn't list has no id and counts as not bought.
    return !id.empty() && Preferences::GetInt(RegisterKey(id)) == 1;
}

Task<bool> StoreManager::ProductPurchasedCallback(ProductRef product)
{
    // Already applied, as when a confirmation got lost: true lets Deliver confirm it without
    // giving the rewards twice.
    if (HasProductBeenBought(*product))
        co_return true;
    const bool isApplied = co_await ApplyProduct(product);
    if (!isApplied)
    {
        const std::string problem = Format("Unable to apply the '{0}' rewards", *product);
        Report(problem);
        Raise(OnPurchaseFailed, product, problem);
        co_return false;
    }
    // Registered after the rewards are applied, so a failure leaves the way open for another try.
    if (product->productType != ProductType::Consumable)
        SetProductBought(Products().GetProductId(*product), true);
    if (product->productType == ProductType::Subscription)
        Watch(product);
    co_return true;
}

Task<bool> StoreManager::RestorePurchasesAsync()
{
    Report("Unable to restore purchases on the current platform");
    co_return false;
}

// Subscriptions

void StoreManager::WatchSubscriptions()
{
    // The register outlives the session, while the watch list is emptied at logout and has to be
    // filled again from it.
    for (const auto& [product, id] : Products().All())
        if (product->productType == ProductType::Subscription && HasProductBeenBought(*product))
            Watch(product);
}

void StoreManager::Watch(ProductRef subscription)
{
    subscriptionProducts[std::move(subscription)] = {}; // due at once
    if (watching.IsDone())
        watching = ProcessSubscriptionProductsAsync();
}

Task<> StoreManager::ProcessSubscriptionProductsAsync()
{
    while (!subscriptionProducts.empty())
    {
        // Lets WatchSubscriptions add the rest of its products before the copy is made.
        co_await NextFrame();
        // CheckSubscription changes and erases entries, so the loop goes over a copy.
        const std::map<ProductRef, DateTime> all = subscriptionProducts;
        for (const auto& [product, due] : all)
            if (due.ticks < Time::DeviceUtc())
                co_await CheckSubscription(product);
        co_await RealDelay(subscriptionInterval);
    }
}

// Only a clear no takes its rewards back.
Task<> StoreManager::CheckSubscription(ProductRef product)
{
    SubscriptionInfo info;
    try
    {
        info = co_await store->IsSubscriptionProductActiveAsync(product);
    }
    catch (const Error& error)
    {
        Report(Format("Nobody can tell whether {0} still runs: {1}", *product, error.what()));
        // The due time stays as it was, so the next round asks again.
        co_return;
    }
    if (info.isSubscribed)
    {
        // Not asked about again until this end has passed.
        subscriptionProducts[product] = info.subscriptionEnd;
        co_return;
    }
    const bool isRescinded = co_await RescindProduct(product);
    // Leaves the watch list even if the rewards couldn't be taken back. The register then still
    // has it as bought, and the first good setup after the next login watches it again.
    subscriptionProducts.erase(product);
    if (isRescinded)
    {
        SetProductBought(Products().GetProductId(*product), false);
        Raise(OnSubscriptionExpired, product);
    }
    else
        Report(Format("Failed to rescind the expired subscription product {0}", *product));
}
