#pragma once

#include "engine/loop/task.h"
#include "game/store/panels/store_tiles.h"

class StoreManager;

// Shows what the platform's store sells, and follows it as long as it is seen.
class StoreProductVisualiser : public Component
{
public:
    static void Describe(Class<StoreProductVisualiser>& c);

protected:
    void OnEnable() override; // an override calls this one
    void OnDisable() override;
    virtual void UpdateVisuals() = 0;
    StoreFrontItemState GetProductState(const IAPProduct& product) const;

    static inline StoreManager* storeManager = nullptr;

private:
    void StoreInitializedCallback(bool) { UpdateVisuals(); }
    void StoreItemSuccessfulModificationCallback(ProductRef) { UpdateVisuals(); }
};

// A counter for play money: what he has of it, and what there is to buy. Each purchase is asked by the platform's bill.
class UI_VirtualStoreFront : public StoreProductVisualiser
{
public:
    static void Describe(Class<UI_VirtualStoreFront>& c);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void UpdateVisuals() override;

private:
    void BuyItemCallback(StoreFrontItem& tile);
    Task<> Buy(ProductRef product);

    std::vector<Ref<StoreFrontItem>> storeProducts;
    Ref<Label> purseText;
    Ref<SceneObject> openContent;
    Ref<SceneObject> closedContent; // while the platform's store doesn't answer
};
