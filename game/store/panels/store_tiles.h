#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/signal.h"
#include "engine/scene/component.h"
#include "game/records/currency_types.h"
#include "game/store/iap_product.h"

class Image;
class Label;
class PriceLabel;
class UILocLabelBase;
struct HardCurrencyProduct;

ENUM(StoreFrontItemState, Unavailable, Purchased, Available);

// What is sold for play money, as it stands in a store front. The front hears who wants to buy it.
class StoreFrontItem : public Component
{
public:
    static void Describe(Class<StoreFrontItem>& c);

    virtual void SetDisplayForProduct(ProductRef shown, StoreFrontItemState state, bool canPay);
    virtual void BuyItem() { OnBuyItem(*this); }

    std::string ProductId() const;                        // that is sold here now
    const ProductRef& Product() const { return product; } // null until it is shown
    Signal<StoreFrontItem&> OnBuyItem;

protected:
    std::string productId;
    Ref<Image> spriteDisplay;
    Ref<UILocLabelBase> titleDisplay;
    Ref<PriceLabel> costDisplay;

private:
    ProductRef product;
};

// A tile of the store: something for gold, or for play money. It promises what the till pays.
class UI_StoreItem : public StoreFrontItem
{
public:
    static void Describe(Class<UI_StoreItem>& c);

    void SetDisplayForProduct(ProductRef shown, StoreFrontItemState state, bool canPay) override;
    void SetDisplayForHardCurrencyProduct();
    void BuyItem() override;

    void RefreshAmount();                     // hours of income are worth more in a better moment
    bool Sells(CurrencyTypes currency) const; // in the player's city

private:
    const HardCurrencyProduct* GoldProduct() const; // null: this costs play money
    const RewardBundle* Bundle() const;             // null: nothing is shown yet

    Ref<Label> amountText;
    std::string amountFormat = "{0}";
    Ref<UILocLabelBase> bonusFirstPurchaseText;
    Ref<SceneObject> lockedContent; // until its city
    Ref<SceneObject> unlockedContent;
    Ref<UILocLabelBase> unlockText;
};
