#pragma once

#include "game/store/panels/store_tiles.h"
#include "game/store/timed_store.h"

// Something that is there today only: at a good price, or sold.
class UI_TimedStoreItem : public StoreFrontItem
{
public:
    static void Describe(Class<UI_TimedStoreItem>& c);

    void Refresh(TimedStoreOffer newOffer);
    void RefreshAmount(); // hours of income are worth more in a better moment
    void BuyItem() override { offer.Buy(); }

private:
    TimedStoreOffer offer;
    Ref<Image> halo;
    Ref<SceneObject> quantity;
    Ref<Label> quantityText;
    Ref<SceneObject> purchaseButtonObj;
    Ref<SceneObject> purchasedContent;
    Ref<SceneObject> discountContent;
    Ref<Label> discountText;
    Ref<Label> originalPriceText;
};

// The shelf "Today only" on the store's first page. Until its city its place is closed up.
class UI_TimedStore : public Component
{
public:
    static void Describe(Class<UI_TimedStore>& c);

    void Init(); // once
    void RefreshTimedStoreItems();
    void UI_RefreshTimedItems(); // other goods

protected:
    void OnUpdate() override;

private:
    void ResetTimedStoreItemRefreshes(); // a new day

    std::vector<Ref<UI_TimedStoreItem>> items; // the first is the model of the others
    Ref<Label> refreshTimerText;
    Ref<Label> refreshCountText; // "4 / 5": left today
    Ref<SceneObject> freeRefreshObject;
    Ref<SceneObject> refreshCostObject;
    Ref<PriceLabel> refreshCostText;
    double shownRefreshCost = 0;
    double nextAmounts = 0; // when they are looked at again
};
