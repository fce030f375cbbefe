#pragma once

#include "engine/core/callback.h"
#include "game/server/platform_store.h"
#include "game/store/iap_product.h"

ENUM(InitialisationState, Failed = -1, NotInitialized, Initializing, Initialized);

// The platform's store in terms of our products. It serves one login; the next one gets another.
class PlatformStoreAdapter : public Object
{
public:
    PlatformStoreAdapter(std::string ticket, Callback<void()> onAnswer)
        : ticket(std::move(ticket)), onAnswer(std::move(onAnswer))
    {
    }
    void StopListening() { onAnswer = {}; }

    // All of these throw when the store doesn't answer, or refuses.
    Task<> InitialiseStoreAsync(std::vector<ProductRef> products);
    Task<> Refresh();                                // purse, prices and purchases
    Task<std::string> SendOrder(ProductRef product); // and returns its number; the player has agreed
    Task<> ConfirmPurchase(std::string order);
    Task<SubscriptionInfo> IsSubscriptionProductActiveAsync(ProductRef product);
    void Offer(ProductRef product); // beside those that it began with, or in place of the one with this id

    InitialisationState State() const { return state; }
    const StoreProducts& Products() const { return offered; }
    const PlatformStore::Answer& LastAnswer() const { return lastAnswer; }

    static std::string MakeReceipt(const PlatformStore::Purchase& purchase); // as a real store writes it
    // Without a receipt the price is that of the product.
    static StoreReceipt CreateStoreReceipt(const std::string& rawReceipt, const IAPProduct& product);

private:
    void Take(PlatformStore::Answer answer);
    void OfferProducts();

    std::string ticket;
    Callback<void()> onAnswer; // of the store, whatever it was asked
    InitialisationState state = InitialisationState::NotInitialized;
    std::vector<ProductRef> catalogue;
    StoreProducts offered;
    PlatformStore::Answer lastAnswer;
};
