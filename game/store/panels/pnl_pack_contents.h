#pragma once

#include "engine/core/callback.h"
#include "game/store/iap_product.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class PriceLabel;
class Rect;
class UILocLabelBase;
class UI_InventoryItem;

// Everything that a product of the store brings, as cards, and the button that buys it. People and guns that it names
// stand beside it, larger.
class PNL_PackContents : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PackContents>& c);

    void Refresh(ProductRef shown, Callback<void()> whenBought);
    void UI_BuyClicked();

protected:
    void OnInit() override;

private:
    void ShowPrice();

    ProductRef product;
    std::vector<Ref<UI_InventoryItem>> uiItems;
    std::vector<Ref<UI_InventoryItem>> highlights;
    Ref<Rect> window;
    Ref<UILocLabelBase> nameText;
    Ref<PriceLabel> priceText;
    Callback<void()> onBuyItem;
};
