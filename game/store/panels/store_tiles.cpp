/*
 * Draws single tiles of the store and decides where a press on them goes. A tile for play money is
 * filled by its front through SetDisplayForProduct and only signals OnBuyItem when pressed. A
 * UI_StoreItem whose id is found among the gold products fills itself from that product and buys
 * it directly, without the front. Both kinds get their amounts from a reward bundle, which Bundle
 * picks.
 */
#include "game/store/panels/store_tiles.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/state/currency_service.h"
#include "game/state/price_label.h"
#include "game/store/hard_currency_product.h"
#include "game/ui/texts/ui_loc_label_base.h"

// In a store front

DESCRIBE(StoreFrontItem)
{
    c.Extends<Component>();
    FIELDS(productId, spriteDisplay, titleDisplay, costDisplay);
    c.Operation("BuyItem", &StoreFrontItem::BuyItem);
}

std::string StoreFrontItem::ProductId() const
{
    // The tile's own id may stand for another product that is on the shelf now. If nothing is
    // found there, the id is used as it is.
    const ProductRef onShelf = SettingsAssets::Get<ProductCatalogue>()->FindOnShelf(productId);
    return onShelf ? onShelf->generalProductId : productId;
}

void StoreFrontItem::SetDisplayForProduct(ProductRef shown, StoreFrontItemState state, bool canPay)
{
    // Stored even when null, so that an emptied tile also stops offering its old product to the
    // front.
    product = std::move(shown);
    // A product already bought hides its tile just as a missing one does. One he can't pay for
    // stays, and only its price label is told.
    GetObject().SetActive(state == StoreFrontItemState::Available);
    if (!product)
        return;
    const ProductMetaData& data = product->GetOverridableMetaData();
    spriteDisplay->SetPicture(data.icon);
    if (titleDisplay)
        titleDisplay->Set(data.title);
    costDisplay->Show(data.priceString, canPay);
}

// In the store

DESCRIBE(UI_StoreItem)
{
    c.Extends<StoreFrontItem>();
    FIELDS(amountText, amountFormat, bonusFirstPurchaseText, lockedContent, unlockedContent, unlockText);
}

const HardCurrencyProduct* UI_StoreItem::GoldProduct() const
{
    return HardCurrencyProduct::FindOnShelf(productId);
}

const RewardBundle* UI_StoreItem::Bundle() const
{
    if (const HardCurrencyProduct* forGold = GoldProduct())
        return &forGold->rewardBundle;
    return Product() ? &Product()->rewardBundle : nullptr;
}

void UI_StoreItem::SetDisplayForProduct(ProductRef shown, StoreFrontItemState state, bool canPay)
{
    // The base must store the product first, since RefreshAmount finds its bundle through it.
    StoreFrontItem::SetDisplayForProduct(std::move(shown), state, canPay);
    RefreshAmount();
}

// Only for tiles whose id leads to a gold product, because the result is used without a null test.
// A locked one is still drawn in full, but dark and with the level that unlocks it.
void UI_StoreItem::SetDisplayForHardCurrencyProduct()
{
    const HardCurrencyProduct& shown = *GoldProduct();
    const bool isUnlocked = shown.IsUnlocked();
    lockedContent->SetActive(!isUnlocked);
    unlockedContent->SetActive(isUnlocked);
    unlockText->SetSubstituteStrings({ToText(shown.unlocksAtLevel)});
    spriteDisplay->SetPicture(shown.icon);
    spriteDisplay->color = isUnlocked ? glm::vec4(1) : glm::vec4(0.35f, 0.35f, 0.45f, 1);
    titleDisplay->Set(shown.Title());
    costDisplay->Show(CurrencyTypes::Hard, shown.hardCurrencyCost);
    RefreshAmount();
}

void UI_StoreItem::RefreshAmount()
{
    const RewardBundle* bundle = Bundle();
    if (!bundle)
        return;
    const RewardService::Rewards promise = RewardService::Promise(bundle->Contents());
    // Only the first promised reward is shown as the amount, so the order of the bundle's contents
    // matters.
    const double amount = promise.empty() ? 0 : promise.front().Quantity;
    amountText->SetText(Format(amountFormat, UvUtils::AbbreviatedString(amount)));
    if (!bonusFirstPurchaseText)
        return;
    // Takes the first bonus above zero that is due, gold before Mansion: with 50 and 200 due it
    // shows 50. If none is due, the text's parent is hidden along with it.
    double bonus = 0;
    for (CurrencyTypes type : {CurrencyTypes::Hard, CurrencyTypes::Mansion})
        if (bonus == 0 && bundle->IsFirstTimeBonusDue(type))
            bonus = bundle->FirstTimeBonus(type);
    bonusFirstPurchaseText->SetSubstituteStrings({UvUtils::AbbreviatedString(bonus)});
    bonusFirstPurchaseText->GetObject().Parent()->SetActive(bonus > 0);
}

bool UI_StoreItem::Sells(CurrencyTypes currency) const
{
    const HardCurrencyProduct* forGold = GoldProduct();
    const RewardBundle* bundle = Bundle();
    // The lock counts only for gold products; one for play money needs just a payout in this
    // currency.
    return bundle && bundle->Payout(currency) > 0 && (!forGold || forGold->IsUnlocked());
}

void UI_StoreItem::BuyItem()
{
    const HardCurrencyProduct* forGold = GoldProduct();
    if (!forGold)
        return StoreFrontItem::BuyItem();
    // The purchase goes ahead only if he can afford it, and OnBuyItem stays silent for gold.
    if (CurrencyService::CanAfford(CurrencyTypes::Hard, forGold->hardCurrencyCost, true))
        forGold->Purchase();
}
