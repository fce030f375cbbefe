/*
 * Fills a window with the contents of one store product and passes a tap on the buy button to
 * whoever opened it. Refresh keeps the product and the callback, then walks the reward bundle kind
 * by kind and takes one card for each entry it can show, adding a highlight for named people and
 * guns. The price is drawn apart from the cards, because it is shown again whenever the purse
 * changes.
 */
#include "game/store/panels/pnl_pack_contents.h"

#include "engine/ui/rect.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/framework/services/service.h"
#include "game/state/price_label.h"
#include "game/store/store_manager.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PNL_PackContents)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(uiItems, highlights, window, nameText, priceText);
    c.Operation("UI_BuyClicked", &PNL_PackContents::UI_BuyClicked);
}

void PNL_PackContents::OnInit()
{
    Service::Get<StoreManager>().OnPurseChanged.Add(this, &PNL_PackContents::ShowPrice);
}

void PNL_PackContents::ShowPrice()
{
    // The purse can change before a product has been set, as the listener is added in OnInit.
    if (product)
        priceText->Show(product->GetOverridableMetaData().priceString, Service::Get<StoreManager>().CanPay(*product));
}

// Things that nobody knows take no card.
void PNL_PackContents::Refresh(ProductRef shown, Callback<void()> whenBought)
{
    // The product has to be stored before ShowPrice, which reads the member and not the argument.
    product = std::move(shown);
    onBuyItem = std::move(whenBought);
    nameText->Set(product->GetOverridableMetaData().title);
    ShowPrice();
    const RewardBundle& bundle = product->rewardBundle;

    int count = 0, highlightCount = 0;
    // Grows the group by one and returns its last item, so cards appear in the order of the loops
    // below. Call it only when there is something to show, since each call uses up a place.
    auto next = [&]() -> UI_InventoryItem&
    {
        UvUtils::SetInstanceGroupToCount(uiItems, ++count);
        return *uiItems[size_t(count - 1)];
    };
    auto nextHighlight = [&]() -> UI_InventoryItem&
    {
        UvUtils::SetInstanceGroupToCount(highlights, ++highlightCount);
        return *highlights[size_t(highlightCount - 1)];
    };
    auto showCards = [&](const CardRef& card, int quantity)
    {
        // A lookup that found nothing arrives as an empty reference and must not reach next(), or
        // a blank card would stay in the row.
        if (card)
            next()
                .Refresh({.cardDetails = card,
                          .quantity = quantity,
                          .requiredCardsToUpgrade = 1,
                          .showRequiredAmount = false})
                .Forget();
    };
    // Amounts below 1 get no card: 0.5 is passed over, 1 is shown.
    for (const CurrencyQuantity& currency : bundle.Contents().amountCurrencies)
        if (currency.value >= 1)
            next().Refresh(currency.value, currency.key).Forget();
    for (const RewardBundle::BriefcaseReward& briefcase : bundle.briefcases)
        next().Refresh(briefcase.type, briefcase.quantity).Forget();
    for (const RarityReward& tokens : bundle.CapoTokens)
        next().RefreshRandomToken(tokens.rarity, tokens.quantity, 1, true).Forget();
    // A reward that is random or names no one gets a card by rarity and no highlight. A named one
    // is looked up first; if the lookup fails, neither card nor highlight is made.
    for (const CapoCardReward& capo : bundle.CapoCards)
        if (capo.isRandom || capo.capoId.empty())
            next().RefreshRandomCapo(capo.rarity, capo.quantity, true).Forget();
        else if (const CharacterRef character = Service::Get<CharacterDataService>().FindInTables(capo.capoId))
        {
            showCards(character, capo.quantity);
            // Somebody already hired is highlighted as the capo he is now, anybody else from the
            // plain character data.
            if (const auto hired = Service::Get<CapoService>().GetCapoOfCharacter(capo.capoId))
                nextHighlight().Refresh(hired).Forget();
            else
                nextHighlight().Refresh(*character, {}, {}, [](const CharacterData&) { return true; }).Forget();
        }
    for (const WeaponCardReward& weapon : bundle.WeaponCards)
        if (weapon.isRandom || weapon.weaponId.empty())
            next().RefreshRandomWeapon(weapon.rarity, weapon.quantity, true).Forget();
        else if (const auto gun = WeaponService::TryGet(weapon.weaponId))
        {
            showCards(gun, weapon.quantity);
            nextHighlight().Refresh({.cardDetails = gun, .requiredCardsToUpgrade = 0}).Forget();
        }
    for (const PerkCardReward& perk : bundle.PerkCards)
        if (perk.isRandom)
            next().RefreshRandomPerk(perk.rarity, perk.quantity, true).Forget();
        else
            showCards(PerkService::TryGet(perk.id), perk.quantity);
    // Settles both groups on the final counts. A bundle without cards or highlights never calls
    // the helpers above, and items from the product shown before would otherwise remain.
    UvUtils::SetInstanceGroupToCount(uiItems, count);
    UvUtils::SetInstanceGroupToCount(highlights, highlightCount);
    constexpr int cardsInRow = 4;
    // Four cards fit one row and give a height of 570; a fifth makes it 870. Highlights do not
    // count, and the width stays as it is.
    window->SetSize({window->Place().size.x, count > cardsInRow ? 870 : 570});
}

void PNL_PackContents::UI_BuyClicked()
{
    if (!IsOpen())
        return;
    // Closes before the callback runs, so the purchase starts with this window already dismissed.
    // The callback may be empty.
    UI_ClosePopup_Confirm();
    if (onBuyItem)
        onBuyItem();
}
