#pragma once

#include "engine/loop/task.h"
#include "game/store/panels/store_tiles.h"

// Follows what the platform's store sells, and what has been bought there, as long as it is seen.
class StoreProductVisualiser : public Component
{
public:
    static void Describe(Class<StoreProductVisualiser>& c);

protected:
    void OnEnable() override; // an override calls this one
    void OnDisable() override;
    virtual void UpdateVisuals() = 0; // not before the store has answered, or couldn't

private:
    void StoreInitializedCallback(bool) { UpdateVisuals(); }
    void StoreItemSuccessfulModificationCallback(ProductRef) { UpdateVisuals(); }
};

ENUM(LogicalOperation, And, Or);

// Shows something to whoever has bought certain products for good, or to whoever hasn't.
class ToggleForProductPurchase : public StoreProductVisualiser
{
public:
    static void Describe(Class<ToggleForProductPurchase>& c);

protected:
    void OnEnable() override;
    void UpdateVisuals() override;
    virtual void SetTargetState(bool active);

private:
    std::vector<std::string> products; // by id
    LogicalOperation processingOperator = LogicalOperation::And;
    bool purchaseState = true;          // what counts: that they are bought, or that they aren't
    bool unavailableProductFlag = true; // whether one that isn't sold counts as bought
    std::vector<Ref<SceneObject>> targets;
    std::optional<bool> currentState; // none: not shown yet
};

// Tiles for what costs play money. The platform's bill asks whoever taps one.
class BasicVirtualStoreFront : public StoreProductVisualiser
{
public:
    static void Describe(Class<BasicVirtualStoreFront>& c);
    const std::vector<Ref<StoreFrontItem>>& Tiles() const { return storeProducts; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void UpdateVisuals() override;
    virtual Task<> Buy(ProductRef product);

private:
    void BuyItemCallback(StoreFrontItem& tile);

    std::vector<Ref<StoreFrontItem>> storeProducts;
};

// The store's own: it also tells what he has in his purse, and covers the screen while he buys.
class UI_VirtualStoreFront : public BasicVirtualStoreFront
{
public:
    static void Describe(Class<UI_VirtualStoreFront>& c);

protected:
    void OnEnable() override;
    void UpdateVisuals() override;
    Task<> Buy(ProductRef product) override;

private:
    Ref<Label> purseText;
    Ref<SceneObject> openContent;
    Ref<SceneObject> closedContent; // while the platform's store doesn't answer
};
