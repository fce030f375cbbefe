/*
 * Keeps parts of the scene in step with the platform's store: switches that depend on what was
 * bought, and fronts of tiles that sell for play money. The base class listens to StoreManager
 * between OnEnable and OnDisable and answers each of its signals with the virtual UpdateVisuals,
 * where the derived classes read the present state afresh. A press travels from a tile's OnBuyItem
 * to the front, which starts Buy. The result comes back through the manager's signals, not through
 * the task.
 */
#include "game/store/panels/store_front.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/store/store_manager.h"
#include "game/ui/screens/ui_loading_overlay.h"

DESCRIBE(StoreProductVisualiser)
{
    c.Extends<Component>();
}

void StoreProductVisualiser::OnEnable()
{
    auto* store = Service::TryGet<StoreManager>();
    if (!store)
        return;
    // These four have their counterparts in OnDisable. A signal added here must be removed there
    // with the same method, or it would go on calling a disabled object.
    store->OnStoreInitialised.Add(this, &StoreProductVisualiser::StoreInitializedCallback);
    store->OnPurchaseSuccessful.Add(this, &StoreProductVisualiser::StoreItemSuccessfulModificationCallback);
    store->OnSubscriptionExpired.Add(this, &StoreProductVisualiser::StoreItemSuccessfulModificationCallback);
    store->OnPurseChanged.Add(this, &StoreProductVisualiser::UpdateVisuals);
    // A store that was ready earlier may not announce it again, so the first drawing is made here.
    // Otherwise it waits for OnStoreInitialised.
    if (store->IsStoreReady())
        UpdateVisuals();
}

void StoreProductVisualiser::OnDisable()
{
    auto* store = Service::TryGet<StoreManager>();
    if (!store)
        return;
    store->OnStoreInitialised.Remove(this, &StoreProductVisualiser::StoreInitializedCallback);
    store->OnPurchaseSuccessful.Remove(this, &StoreProductVisualiser::StoreItemSuccessfulModificationCallback);
    store->OnSubscriptionExpired.Remove(this, &StoreProductVisualiser::StoreItemSuccessfulModificationCallback);
    store->OnPurseChanged.Remove(this, &StoreProductVisualiser::UpdateVisuals);
}

// A switch

DESCRIBE(ToggleForProductPurchase)
{
    c.Extends<StoreProductVisualiser>();
    FIELDS(products, processingOperator, purchaseState, unavailableProductFlag, targets);
}

void ToggleForProductPurchase::OnEnable()
{
    // Has to come before the base call, which may run UpdateVisuals at once. An empty state makes
    // that first result count as a change, so the targets are set even if it equals the one from
    // before.
    currentState.reset();
    StoreProductVisualiser::OnEnable();
}

// With A bought, B not, and purchaseState true, And gives off and Or gives on. With purchaseState
// false, And is on only while none of them is bought. An empty list is on for And and off for Or.
void ToggleForProductPurchase::UpdateVisuals()
{
    auto counts = [this](const std::string& id)
    {
        const ProductRef product = Service::Get<StoreManager>().Products().GetProduct(id);
        return (product ? Service::Get<StoreManager>().HasProductBeenBought(*product) : unavailableProductFlag) ==
               purchaseState;
    };
    const bool isOn = processingOperator == LogicalOperation::And ? std::ranges::all_of(products, counts)
                                                                  : std::ranges::any_of(products, counts);
    // An empty optional differs from both true and false, so the first result always gets through.
    // Later ones do so only when they change.
    if (std::exchange(currentState, isOn) != isOn)
        SetTargetState(isOn);
}

void ToggleForProductPurchase::SetTargetState(bool active)
{
    for (const auto& target : targets)
        target->SetActive(active);
}

// Tiles

DESCRIBE(BasicVirtualStoreFront)
{
    c.Extends<StoreProductVisualiser>();
    FIELDS(storeProducts);
}

void BasicVirtualStoreFront::OnEnable()
{
    for (const auto& tile : storeProducts)
        tile->OnBuyItem.Add(this, &BasicVirtualStoreFront::BuyItemCallback);
    StoreProductVisualiser::OnEnable();
}

void BasicVirtualStoreFront::OnDisable()
{
    StoreProductVisualiser::OnDisable();
    for (const auto& tile : storeProducts)
        tile->OnBuyItem.Remove(this, &BasicVirtualStoreFront::BuyItemCallback);
}

void BasicVirtualStoreFront::UpdateVisuals()
{
    using enum StoreFrontItemState;
    for (const auto& tile : storeProducts)
    {
        const ProductRef product = Service::Get<StoreManager>().Products().GetProduct(tile->ProductId());
        // The signal also comes when the store failed to start, and then a missing product is no
        // error. It is logged only if the store is ready.
        if (!product && Service::Get<StoreManager>().IsStoreReady())
            Log::Error("Couldn't find product in store catalog: " + tile->ProductId());
        if (!product)
            tile->SetDisplayForProduct(nullptr, Unavailable, false);
        else
            tile->SetDisplayForProduct(
                product, Service::Get<StoreManager>().HasProductBeenBought(*product) ? Purchased : Available,
                Service::Get<StoreManager>().CanPay(*product));
    }
}

// The second press of a fast one finds the manager busy.
void BasicVirtualStoreFront::BuyItemCallback(StoreFrontItem& tile)
{
    // The product is tested first: a tile has one only after UpdateVisuals found it through the
    // manager, so an unfilled tile never gets as far as asking the service. Buy is virtual, so the
    // derived front's version runs here.
    if (tile.Product() && !BalanceBot::RefusesPresents() && !Service::Get<StoreManager>().IsProcessingAction())
        Buy(tile.Product()).Forget();
}

// The tiles follow by themselves.
Task<> BasicVirtualStoreFront::Buy(ProductRef product)
{
    co_await Service::Get<StoreManager>().BuyProductAsync(product);
}

// The store's own

DESCRIBE(UI_VirtualStoreFront)
{
    c.Extends<BasicVirtualStoreFront>();
    FIELDS(purseText, openContent, closedContent);
}

void UI_VirtualStoreFront::OnEnable()
{
    // The base subscribes first, so the answer to SetupShopAsync below can't be missed. If the
    // store is ready, the base has already drawn everything.
    BasicVirtualStoreFront::OnEnable();
    if (!Service::TryGet<StoreManager>() || Service::Get<StoreManager>().IsStoreReady())
        return;
    UpdateVisuals();
    Service::Get<StoreManager>().SetupShopAsync().Forget(); // it may answer by now
}

void UI_VirtualStoreFront::UpdateVisuals()
{
    const bool isOpen = Service::Get<StoreManager>().IsStoreReady();
    openContent->SetActive(isOpen);
    closedContent->SetActive(!isOpen);
    if (purseText)
        purseText->SetText(isOpen ? PlatformStore::PriceText(Service::Get<StoreManager>().Purse()) : "");
    // While closed the tiles keep their last state beneath the hidden content.
    if (isOpen)
        BasicVirtualStoreFront::UpdateVisuals();
}

// What the player has to know of it he hears by PurchaseStageEvents.
Task<> UI_VirtualStoreFront::Buy(ProductRef product)
{
    const Task<bool> purchase = Service::Get<StoreManager>().BuyProductAsync(product);
    // The overlay gets the task before the wait begins, and both follow the same single purchase.
    UILoadingOverlay::ShowLoadingOverlay(purchase);
    co_await purchase;
}
