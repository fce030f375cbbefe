#include "game/store/panels/store_front.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/framework/events/event_manager.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/store/store_manager.h"
#include "game/ui/screens/ui_loading_overlay.h"

DESCRIBE(StoreProductVisualiser)
{
    c.Extends<Component>();
    c.InjectOptional(&storeManager);
}

void StoreProductVisualiser::OnEnable()
{
    if (!storeManager)
        return;
    storeManager->OnStoreInitialised.Add(this, &StoreProductVisualiser::StoreInitializedCallback);
    storeManager->OnPurchaseSuccessful.Add(this, &StoreProductVisualiser::StoreItemSuccessfulModificationCallback);
    storeManager->OnSubscriptionExpired.Add(this, &StoreProductVisualiser::StoreItemSuccessfulModificationCallback);
    storeManager->OnPurseChanged.Add(this, &StoreProductVisualiser::UpdateVisuals);
    UpdateVisuals();
}

void StoreProductVisualiser::OnDisable()
{
    if (!storeManager)
        return;
    storeManager->OnStoreInitialised.Remove(this, &StoreProductVisualiser::StoreInitializedCallback);
    storeManager->OnPurchaseSuccessful.Remove(this, &StoreProductVisualiser::StoreItemSuccessfulModificationCallback);
    storeManager->OnSubscriptionExpired.Remove(this, &StoreProductVisualiser::StoreItemSuccessfulModificationCallback);
    storeManager->OnPurseChanged.Remove(this, &StoreProductVisualiser::UpdateVisuals);
}

StoreFrontItemState StoreProductVisualiser::GetProductState(const IAPProduct& product) const
{
    using enum StoreFrontItemState;
    if (!storeManager->Products().HasProduct(product))
        return Unavailable;
    return storeManager->HasProductBeenBought(product) ? Purchased : Available;
}

// The counter for play money

DESCRIBE(UI_VirtualStoreFront)
{
    c.Extends<StoreProductVisualiser>();
    FIELDS(storeProducts, purseText, openContent, closedContent);
}

void UI_VirtualStoreFront::OnEnable()
{
    for (const auto& tile : storeProducts)
        tile->OnBuyItem.Add(this, &UI_VirtualStoreFront::BuyItemCallback);
    StoreProductVisualiser::OnEnable();
}

void UI_VirtualStoreFront::OnDisable()
{
    StoreProductVisualiser::OnDisable();
    for (const auto& tile : storeProducts)
        tile->OnBuyItem.Remove(this, &UI_VirtualStoreFront::BuyItemCallback);
}

void UI_VirtualStoreFront::UpdateVisuals()
{
    const bool isOpen = storeManager->IsStoreReady();
    openContent->SetActive(isOpen);
    closedContent->SetActive(!isOpen);
    purseText->SetText(isOpen ? PlatformStore::PriceText(storeManager->Purse()) : "");
    if (!isOpen)
        return;
    for (const auto& tile : storeProducts)
        if (const ProductRef product = storeManager->Products().GetProduct(tile->ProductId()))
            tile->SetDisplayForProduct(product, GetProductState(*product),
                                       float(storeManager->Purse()) >= product->GetOverridableMetaData().price);
        else
            Log::Error("Couldn't find product in store catalog: " + tile->ProductId());
}

void UI_VirtualStoreFront::BuyItemCallback(StoreFrontItem& tile)
{
    if (BalanceBot::IsBalanceBotRunning)
        return SaveGameService::SaveGame();
    if (!storeManager->IsProcessingAction()) // else it is the second press of a fast one
        Buy(tile.Product()).Forget();
}

// What the player has to know of it he hears by PurchaseStageEvents. The tiles follow by themselves.
Task<> UI_VirtualStoreFront::Buy(ProductRef product)
{
    const Task<bool> purchase = storeManager->BuyProductAsync(product);
    UILoadingOverlay::ShowLoadingOverlay(purchase);
    bool isBought = false;
    try
    {
        isBought = co_await purchase;
    }
    catch (const std::exception&)
    {
        co_return; // the manager has logged it
    }
    if (isBought)
        SaveGameService::SaveGame();
    EventManager::FireGuarded(IAPEvent::Of(*product, isBought), this);
}
