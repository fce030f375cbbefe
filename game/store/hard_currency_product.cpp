/*
 * Finds what is sold for gold, words it for the shelf and carries out the sale. Purchase settles
 * bundle, price and title from the terms or the product's own values and shows a question. Its
 * callback runs Sell, which takes the gold, pays out the goods and then shows them. Lookups return
 * pointers into the list of the settings, so callers don't own what they get.
 */
#include "game/store/hard_currency_product.h"

#include "engine/core/number_text.h"
#include "engine/loop/guard.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/picture_index.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/openings.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/screens/message_popups.h"

DESCRIBE(HardCurrencyProduct)
{
    FIELDS(id, rewardBundle);
    c.Field("icon", &HardCurrencyProduct::icon, pictureName);
    FIELDS(halo, titleLocId, descriptionLocId, hardCurrencyCost, unlocksAtLevel, isAlwaysSold, replaces);
}

DESCRIBE(HardCurrencyProducts)
{
    FIELDS(products);
}

const HardCurrencyProduct* HardCurrencyProduct::Find(std::string_view id)
{
    const auto& products = SettingsAssets::Get<HardCurrencyProducts>()->products;
    return UvUtils::Find(products, [id](const auto& product) { return product.id == id; });
}

const HardCurrencyProduct* HardCurrencyProduct::FindOnShelf(std::string_view id)
{
    const auto& products = SettingsAssets::Get<HardCurrencyProducts>()->products;
    // The replacement is looked for first and wins even when the product asked for is still in the
    // list.
    const auto* other = UvUtils::Find(products, [id](const auto& product) { return product.replaces.IsNow(id); });
    return other ? other : Find(id);
}

LocStruct HardCurrencyProduct::Title() const
{
    return {titleLocId, {Amount()}};
}

std::string HardCurrencyProduct::Amount() const
{
    using enum CurrencyTypes;
    // The order matters: a bundle with hours of both Soft and Perk shows those of Soft. Silver is
    // looked at only when none of the four has hours, and a bundle with neither gives an empty
    // text.
    for (CurrencyTypes type : {Soft, Capo, Perk, Weapon})
        if (const double hours = rewardBundle.Hours(type); hours > 0)
            return ToText(hours);
    const double silver = rewardBundle.Payout(Mansion);
    return silver > 0 ? UvUtils::AbbreviatedString(silver) : "";
}

std::string HardCurrencyProduct::IconOf(const RewardBundle& sold) const
{
    // The bundle is passed in because the terms of a sale can put another in place of the
    // product's own.
    const std::optional<RewardObject> promised = sold.Promise();
    return promised && promised->IsCard ? promised->CardDetails->IconAddress() : icon;
}

bool HardCurrencyProduct::IsUnlocked() const
{
    return Openings::HasReached(unlocksAtLevel);
}

static void Sell(const RewardBundle& bundle, double cost, const std::string& what, const Callback<void()>& whenPaid)
{
    // Spending comes first: when it fails, nothing is handed out, noted or shown.
    if (!Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, cost, what))
        return;
    CaseReveal::NoteBelongings();
    BundleRevealData contents = bundle.Contents();
    // The bonus has to be in the contents before Pay, which hands out what it finds there.
    bundle.AddFirstTimeBonus(contents);
    bundle.NoteFirstTimeBonus();
    CaseReveal::Rewards bought =
        Service::Get<RewardService>().Pay(contents, {.name = "Store", .item = what, .kind = "IAP"});
    // Runs after the payment and before the reveal; it may be empty.
    if (whenPaid)
        RunGuarded("a purchase", whenPaid);
    CaseReveal::ShowBought(std::move(bought));
    EventManager::FireGuarded(StoreChangedEvent{}, what);
}

// Money tells how much it is; cards tell how far they will lead.
static GoodsInQuestion GoodsOf(const HardCurrencyProduct& product, const RewardBundle& sold)
{
    GoodsInQuestion goods{.icon = product.IconOf(sold), .note = product.descriptionLocId};
    const std::optional<RewardObject> promised = sold.Promise();
    if (!promised)
        return goods;
    // Goods with a stock of cards show progress; others show an amount, and only when it is more
    // than one.
    if (const auto stock = InventoryService::StockOf(*promised->CardDetails))
    {
        // With 3 cards in stock and 5 promised this gives 8, set against the next cost if the
        // thing is made already and against the crafting cost if not.
        goods.cards = stock->cards + int(promised->Quantity);
        goods.cardsNeeded = stock->made ? stock->nextCost : stock->craftingCost;
    }
    else if (promised->Quantity > 1)
        goods.amount = "+" + UvUtils::AbbreviatedString(promised->Quantity);
    return goods;
}

void HardCurrencyProduct::Purchase(const Terms& terms) const
{
    const RewardBundle& bundle = terms.bundle ? *terms.bundle : rewardBundle;
    const double cost = terms.cost.value_or(hardCurrencyCost);
    // Names the sale for both the spending and the payment: a bundle called "A" becomes "timed_A"
    // on the changing shelf.
    const std::string what = (terms.isTimedStorePurchase ? "timed_" : "") + bundle.name;
    // The callback holds its own copies of bundle, cost, name and whenPaid, since the terms may be
    // gone by the time the player answers.
    PNL_PopupDefault* question = Service::Get<DunmarrowUIPanelService>().ShowPurchasePopup_HardCurrency(
        "Popup_Purchase_Title", terms.title.value_or(Title()), cost,
        [=, whenPaid = terms.whenPaid] { Sell(bundle, cost, what, whenPaid); });
    if (question)
        question->ShowGoods(GoodsOf(*this, bundle));
}
