#pragma once

#include "engine/loop/task.h"
#include "game/family/cases/case_reveal.h"
#include "game/framework/services/service_kinds.h"
#include "game/store/iap_product.h"
#include "game/ui/panels/popup_queue_sources.h"

// Brings what was bought for play money into the save. The back end knows all that the account ever bought, and each
// save knows what of it has arrived there. So every save gets every thing once, whoever asks, and however often.
class StoreService : public Object, public IServiceStandard, public IStarterPacks
{
public:
    static void Describe(Class<StoreService>& c);

    // True when all that the account has bought is saved. What the player waits for opens at once; what comes by itself
    // asks the Doorman.
    Task<bool> BakeInventoryToSaveData();

    bool IsOpen() const override;
    bool StarterPackAvailable() const override;
    bool CanPayFor(std::string_view products) const override;

    // Products that our own catalogue lacks: whatever the back end sells through the platform's store. From then on
    // they can be bought as all others.
    Task<std::vector<ProductRef>> FetchProductsFromCatalogue();

    // What a price would be without its discount: "¤5.00" at a half was "¤10.00".
    static std::string GetPreviousPriceString(const std::string& priceString, double discount);

    void InitEssentials() override;
    void InitFinal() override;

private:
    void BeginStarterOffer();
    void TakeMissing(const Json& orders);
    Task<> ShowAfterBill(bool isPaid);
    void ShowArrived();

    Ref<ProductCatalogue> catalogue;
    CaseReveal::Rewards unseen; // his already
};
