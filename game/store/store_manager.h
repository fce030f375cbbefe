#pragma once

#include "engine/core/signal.h"
#include "game/framework/services/service_kinds.h"
#include "game/store/platform_store_adapter.h"

// How far a purchase for play money is. Each stage is told by a PurchaseStageEvent.
ENUM(PurchaseStage,
     Asking,    // he looks at the bill
     Cancelled, // he doesn't pay, and reads nothing
     Paying,    // the order is on its way
     Delayed,   // no answer yet: he can play on
     Paid,      // all that he bought is his, and saved
     Jammed);   // no answer, or a refusal

struct PurchaseStageEvent
{
    ProductRef product;
    PurchaseStage stage;
    bool isAwaited = false; // he sits before its bill; else it goes on by itself
};

// What the player reads of it: "On its way. It will arrive by itself." The empty text where there is nothing to say.
LocID SentenceOf(PurchaseStage stage);

// The game's report of a purchase: once when it has arrived, or when it was refused. One that he cancels is none.
struct IAPEvent
{
    static IAPEvent Of(const IAPProduct& product, bool isBought);

    std::string IAPProductID;
    std::string IAPProductName;
    int IAPProductAmount = 1;
    float IAPProductPrice = 0; // a hundredth of what it costs
    float IAPProductTotalPrice = 0;
    std::string IAPProductUnit;
    std::optional<int> IAPStatus;
};

// Buys for play money. What was paid stays open at the platform's store until all steps of OnPurchaseProcessing have
// brought it into the save. Whatever happens in between, the store's next answer tells of it again, and it is asked
// until all is his.
class StoreManager : public Object, public IServiceStandard
{
public:
    static void Describe(Class<StoreManager>& c);

    // Happens by itself after each login, at midnight, when his purse is filled up, and as long as something is on its
    // way. Screens that sell call it when they open. False without a store; the log says why.
    Task<bool> SetupShopAsync();
    bool IsStoreReady() const { return store && store->State() == InitialisationState::Initialized; }
    const StoreProducts& Products() const;
    void Offer(ProductRef product) { store->Offer(std::move(product)); } // until the next login
    int Purse() const { return store ? store->LastAnswer().purse : 0; }  // whole ¤
    bool CanPay(const IAPProduct& product) const { return float(Purse()) >= product.GetOverridableMetaData().price; }

    // Shows the bill. True when all is his, false when it isn't, or not yet: PurchaseStageEvents tell why. Let the
    // loading overlay wait for it.
    Task<bool> BuyProductAsync(ProductRef product);
    bool IsProcessingAction() const { return isProcessingAction; }

    bool HasProductBeenBought(const IAPProduct& product) const; // for good, on this device
    Task<bool> RestorePurchasesAsync();                         // always refused: the account has them all

    using PurchaseStep = Callback<Task<bool>(StorePurchaseEventArgs)>;
    void OnPurchaseProcessing(PurchaseStep step) { steps.push_back(std::move(step)); } // true: it is in the save

    Signal<bool> OnStoreInitialised; // whether it worked
    Signal<bool> OnProcessingStateChange;
    Signal<> OnPurseChanged;
    Signal<const StorePurchaseEventArgs&> OnPurchaseRecorded; // once the steps are done
    Signal<ProductRef> OnPurchaseSuccessful;
    Signal<ProductRef, const std::string&> OnPurchaseFailed; // his rewards, or what had come by itself
    Signal<ProductRef> OnSubscriptionExpired;
    Signal<const std::string&> OnError;

    void InitEssentials() override;
    void InitFinal() override { AskEachDay().Forget(); }

private:
    struct Request;
    using RequestRef = std::shared_ptr<Request>;

    Task<bool> Setup();
    void CloseShop();

    Task<bool> Serve(ProductRef product);
    Task<bool> Purchase(RequestRef request);
    std::string PaidOrderOf(const IAPProduct& product) const;

    void OnStoreAnswered();
    void OnPurchaseReported(const PlatformStore::Purchase& purchase);
    void OnArrivalNoted(const PlatformStore::Purchase& purchase);
    Task<bool> DeliveryOf(std::string order);
    Task<bool> Deliver(PlatformStore::Purchase purchase);
    Task<> Confirm(std::string order);

    bool IsAnythingMissing() const;
    Task<> AskUntilAllIsHis();
    Task<> AskEachDay();

    Task<bool> ProductPurchasedCallback(ProductRef product);

    void WatchSubscriptions();
    void Watch(ProductRef subscription);
    Task<> ProcessSubscriptionProductsAsync();
    Task<> CheckSubscription(ProductRef product);

    void SetProcessing(bool value);
    void Tell(const RequestRef& request, PurchaseStage stage);
    void Report(const std::string& error);

    Ref<PlatformStoreAdapter> store; // of the account that is signed in
    Task<bool> setup;
    std::vector<PurchaseStep> steps;
    std::map<std::string, Task<bool>> deliveries; // by order, until the store knows that they have arrived
    bool isAnswerMissing = false;                 // nobody knows what it would have told
    Task<> asking;
    RequestRef awaited; // he sits before its bill
    bool isProcessingAction = false;
    std::map<ProductRef, DateTime> subscriptionProducts; // when each is to be asked for again
    Task<> watching;
};
