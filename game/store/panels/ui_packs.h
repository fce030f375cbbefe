#pragma once

#include "game/store/panels/store_tiles.h"

// A pack, as long as it is on offer. A tap shows what is in it, and there he can buy it.
class UI_LimitedTimeStoreItem : public StoreFrontItem
{
public:
    static void Describe(Class<UI_LimitedTimeStoreItem>& c);

    void SetDisplayForProduct(ProductRef shown, StoreFrontItemState state, bool canPay) override;
    void UI_ProductClicked();
    void UI_ShowStarterPacks(); // all that are on offer

protected:
    void OnUpdate() override;

private:
    bool IsDue() const;
    void RefreshTime();

    bool hasLargePlace = false;     // where only the first of all packs is seen
    std::vector<Ref<Image>> things; // beside the one that its picture shows
    Ref<UILocLabelBase> descriptionDisplay;
    Ref<Label> previousPriceText;
    Ref<Label> discountText;
    Ref<UILocLabelBase> timeRemainingText;
};

// Follows the first starter pack that is left: the bubble that leads to them shows what he finds there.
class StarterPackPicture : public Component
{
public:
    static void Describe(Class<StarterPackPicture>& c);

protected:
    void OnUpdate() override;

private:
    Ref<Image> picture;
};

// A favour: better terms for a while, or for good. While he has it, its price gives way to the time that is left.
class UI_StoreItemTimed : public StoreFrontItem
{
public:
    static void Describe(Class<UI_StoreItemTimed>& c);

    void SetDisplayForProduct(ProductRef shown, StoreFrontItemState state, bool canPay) override;
    void UI_ProductClicked(); // tells more about it, and there he can buy it

protected:
    void OnUpdate() override { RefreshState(); }

private:
    void RefreshState();

    Ref<UILocLabelBase> descriptionDisplay;
    Ref<SceneObject> availableContent;
    Ref<SceneObject> purchasedContent;
    Ref<UILocLabelBase> timeRemainingText;
    Ref<UILocLabelBase> potentialIncomeText; // of a night that is longer
};
