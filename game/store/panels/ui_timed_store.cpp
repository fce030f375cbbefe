/*
 * Shows today's offers on a shelf, with a countdown to midnight and a button that exchanges them
 * for others. TimedStore holds the offers, the price of an exchange and the number left, and
 * RefreshTimedStoreItems copies all of this to the screen. It has to run again after whatever
 * changes them, as it does here after an exchange and on a new day. Between these runs OnUpdate
 * renews only the countdown and the amounts.
 */
#include "game/store/panels/ui_timed_store.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/state/price_label.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

// One thing

DESCRIBE(UI_TimedStoreItem)
{
    c.Extends<StoreFrontItem>();
    FIELDS(halo, quantity, quantityText, purchaseButtonObj, purchasedContent, discountContent, discountText,
           originalPriceText);
}

void UI_TimedStoreItem::Refresh(TimedStoreOffer newOffer)
{
    // The offer is kept first, because RefreshAmount and later BuyItem work on the member.
    offer = std::move(newOffer);
    const RewardObject promise = offer.Promise();
    halo->color = offer.product->halo;
    spriteDisplay->SetPicture(offer.product->IconOf(offer.bundle));
    // A sold thing stays on the shelf, but pale.
    spriteDisplay->color = glm::vec4(1, 1, 1, offer.isSold ? 0.22f : 1);
    if (promise.IsCard)
        titleDisplay->Set(NameOf(*promise.CardDetails));
    else
        titleDisplay->Set(offer.product->Title());
    RefreshAmount();

    purchaseButtonObj->SetActive(!offer.isSold);
    purchasedContent->SetActive(offer.isSold);
    costDisplay->Show(CurrencyTypes::Hard, offer.price);
    // Here the discount is the part of the price that remains, so 1 means the full price and 0.8
    // gives "-20%". Rounding matters, since (1 - 0.8) * 100 comes out a hair below 20.
    const bool isCheaper = offer.discount < 1 && !offer.isSold;
    discountContent->SetActive(isCheaper);
    discountText->SetText(Format("-{0}%", std::round((1 - offer.discount) * 100)));
    originalPriceText->GetObject().SetActive(isCheaper);
    originalPriceText->SetText(UvUtils::AbbreviatedString(offer.product->hardCurrencyCost));
}

void UI_TimedStoreItem::RefreshAmount()
{
    const double amount = offer.Promise().Quantity;
    // A single piece gets no "+1".
    quantity->SetActive(amount > 1);
    quantityText->SetText("+" + UvUtils::AbbreviatedString(amount));
}

// All of them

DESCRIBE(UI_TimedStore)
{
    c.Extends<Component>();
    FIELDS(items, refreshTimerText, refreshCountText, freeRefreshObject, refreshCostObject, refreshCostText);
    c.Operation("UI_RefreshTimedItems", &UI_TimedStore::UI_RefreshTimedItems);
}

void UI_TimedStore::Init()
{
    EventManager::Listen<OnNewDayEvent>({this, [this] { ResetTimedStoreItemRefreshes(); }});
}

void UI_TimedStore::RefreshTimedStoreItems()
{
    std::vector<TimedStoreOffer> offers = TimedStore::Offers();
    GetObject().SetActive(!offers.empty());
    // The number of tiles has to match before the loop, which uses one index for both lists.
    UvUtils::SetInstanceGroupToCount(items, int(offers.size()));
    for (size_t i = 0; i < offers.size(); ++i)
        items[i]->Refresh(std::move(offers[i]));
    const double cost = TimedStore::RefreshCost();
    const int left = TimedStore::RefreshesLeft();
    const bool canRefresh = left > 0;
    refreshCountText->SetText(Format("{0} / {1}", left, TimedStore::RefreshesPerDay()));
    // At most one of the two is shown: the free one at cost 0, the other above it. With no
    // exchange left, both are hidden.
    freeRefreshObject->SetActive(canRefresh && cost == 0);
    refreshCostObject->SetActive(canRefresh && cost > 0);
    refreshCostText->Show(CurrencyTypes::Hard, cost);
    static constexpr double secondsToReadPrice = 1.5; // else quick taps would pay each dearer one
    // The exchange stores the new cost and returns the old one, so the wait starts only when the
    // price changes. If it goes from 10 to 20 at second 100, paying works from 101.5 on. The first
    // price above 0 also counts as a change, as the field begins at 0. Unscaled time keeps the
    // wait equally long when the game's time runs slower.
    if (std::exchange(shownRefreshCost, cost) != cost)
        refreshCostObject->Need<CanvasGroup>().paysFrom = Time::Unscaled() + secondsToReadPrice;
}

void UI_TimedStore::UI_RefreshTimedItems()
{
    // If the exchange fails, the shelf stays as it was.
    if (TimedStore::Refresh())
        RefreshTimedStoreItems();
}

// Whatever he is asked at midnight may be of yesterday, with yesterday's price.
void UI_TimedStore::ResetTimedStoreItemRefreshes()
{
    // The new day has to start first, or the shelf would be filled below with the old offers.
    TimedStore::StartNewDay();
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    if (panels.PanelIsActive(UIPanelIds::Purchase))
        panels.Hide(UIPanelIds::Purchase);
    RefreshTimedStoreItems();
}

void UI_TimedStore::OnUpdate()
{
    // The time left is dressed up as a time of day so that the clock format fits: 90 minutes
    // become "01:30:00".
    refreshTimerText->SetText(ToText(DateTime{Service::Get<TimeService>().TimeUntilMidnight().ticks}, "HH:mm:ss"));
    if (Time::Now() < nextAmounts)
        return;
    // The countdown is written at each update, the amounts only once a second.
    nextAmounts = Time::Now() + 1;
    for (const auto& item : items)
        if (item->GetObject().IsActive())
            item->RefreshAmount();
}
