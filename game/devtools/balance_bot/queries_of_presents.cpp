// What nobody has to take: the shelf of today, gold for play money, and whatever a commercial brings. Everything here
// is there for a while only, so what can't be reached is left alone.
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "game/ads/ad_service.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/pnl_watch_ad_rewarded_traffic.h"
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/hud/offers/hud_offers.h"
#include "game/records/global_state.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/store/panels/store_front.h"
#include "game/store/panels/ui_timed_store.h"
#include "game/store/platform_bill.h"
#include "game/store/store_manager.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

#include <algorithm>

using enum ProbabilityActionType;

// "Today only"

static bool Wants(const TimedStoreOffer& offer)
{
    const RewardBundle& bundle = offer.bundle;
    const bool hasCards = !bundle.CapoCards.empty() || !bundle.WeaponCards.empty() || !bundle.PerkCards.empty();
    const ProbabilityActionType kind = FSM_BalanceBot::goldStoreProbabilityGroup.CurrentProbabilityActionType;
    // Cards or tokens are wanted according to the current roll; with any other outcome nothing on
    // the shelf is. Sold offers and those beyond his gold are left out in either case.
    return !offer.isSold && CurrencyService::CanAfford(CurrencyTypes::Hard, offer.product->hardCurrencyCost) &&
           ((kind == BuyCards && hasCards) || (kind == BuyTokens && !bundle.CapoTokens.empty()));
}

// The tiles lie in the order of the offers.
static Task<> Async_PurchaseFromTimedStore(size_t place)
{
    co_await Errands::OpenStore("Counter");
    // The tiles are looked up once the store is open. The place was found in the list of offers,
    // so it holds only while both have the same order.
    const auto tiles = Errands::StorePart("Counter/Goods/Today").FindAll<UI_TimedStoreItem>(false);
    co_await Finger::Tap(&tiles.at(place)->GetObject(), "BuyItem");
    co_await Finger::Tap(UIPanelIds::Purchase, "UI_AcceptPopup");
    co_await Errands::GoBack();
    // Rolled anew after a purchase, so the next one may be of the other kind.
    FSM_BalanceBot::goldStoreProbabilityGroup.RollProbabilityActions();
}

bool FSM_BalanceBot::Query_City_TimedStore()
{
    if (!BalanceBot::TakesPresents)
        return false;
    const std::vector<TimedStoreOffer> offers = TimedStore::Offers();
    std::vector<size_t> wanted;
    for (size_t i = 0; i < offers.size(); ++i)
        if (Wants(offers[i]))
            wanted.push_back(i);
    // The check for an empty list comes first, so a random pick is made only when there is
    // something to pick from.
    return !wanted.empty() &&
           RunAsyncTask(Async_PurchaseFromTimedStore(UvUtils::GetRandom(wanted)), "Purchase From Timed Store");
}

// Gold

// The largest heap that his purse is enough for
static const StoreFrontItem* FindHeap()
{
    const auto& store = Service::Get<StoreManager>();
    const StoreFrontItem* largest = nullptr;
    // The last heap that passes is kept, so the result is the largest only while the heaps lie in
    // ascending order. Items without a known product are passed over.
    for (const StoreFrontItem* heap : Errands::StorePart("Bundles/Open/Rest/Gold").FindAll<StoreFrontItem>())
        if (const ProductRef product = store.Products().GetProduct(heap->ProductId());
            product && store.CanPay(*product))
            largest = heap;
    return largest;
}

static Task<> Async_BuyGold()
{
    static constexpr double patience = 10; // seconds
    co_await Errands::OpenTab(NavigationTarget::Bundles, UIPanelIds::Store);
    // The query has already found a heap, but the search is repeated here because the store has
    // been opened since and the tap needs the item as it is now.
    const StoreFrontItem* heap = FindHeap();
    if (!heap)
        co_return;
    co_await Finger::Tap(&heap->GetObject(), "BuyItem");
    // Unscaled time keeps the limit at ten real seconds whatever speed the game runs at.
    const double end = Time::Unscaled() + patience;
    auto findBill = [] { return World::Current().Find<PlatformBill>(); };
    // Ends the wait when the bill appears or the time is up: after a tap at 50, he gives up soon
    // after 60. The search below then tells which of the two it was.
    auto hasCome = [=] { return findBill() || Time::Unscaled() > end; };
    co_await Errands::WaitFor("the bill", hasCome);
    if (const PlatformBill* bill = findBill())
        co_await Finger::Tap(&bill->GetObject(), "UI_Pay");
    auto hasServed = [] { return !Service::Get<StoreManager>().IsProcessingAction(); };
    // The store must be done with the purchase before he leaves the panel.
    co_await Errands::WaitFor("the store", hasServed);
    co_await Errands::GoBack();
}

// Once it isn't enough for the cheapest case
bool FSM_BalanceBot::Query_City_GoldForPlayMoney()
{
    static constexpr double nextToNothing = 30;
    // The conditions run from cheap to costly, with the search through the store's items last. At
    // 29 gold he goes for more, at 30 he doesn't.
    return BalanceBot::TakesPresents && Errands::AreTabsOpen() && buyGoldWhenEmptyProbability.CanPerformAction() &&
           CurrencyService::GetCurrency(CurrencyTypes::Hard) < nextToNothing && FindHeap() &&
           RunAsyncTask(Async_BuyGold(), "Buy Gold");
}

// What a commercial brings

bool FSM_BalanceBot::CanWatch(PlacementId commercial)
{
    return watchesCommercials && !AdService::HasRewardedVideoLimitBeenReached(commercial);
}

// Waits until the panels stand still, then looks for the button in the uppermost one. With no
// panel, no button or one out of reach there is no tap, but he goes back in any case, so the panel
// doesn't stay in the way.
static Task<> WatchInPanel(std::string operation = "UI_WatchAd")
{
    co_await Errands::WaitFor("panels that move",
                              [] { return !Service::Get<DunmarrowUIPanelService>().PanelsAnimating(); });
    const UIPanel* panel = Errands::UppermostPanel();
    const SceneObject* button = panel ? Finger::Find(panel->GetObject(), operation) : nullptr;
    if (button && Finger::CanReach(*button))
        co_await Finger::Tap(panel->PanelId(), operation);
    co_await Errands::GoBack();
}

static bool PaysForBoost()
{
    return FSM_BalanceBot::cashBonusProbabilityGroup.CurrentProbabilityActionType == CashBonus_Premium;
}

static bool IsWorthATap(OfferType offer)
{
    static constexpr double enough = 7; // hours
    const bool isBoost = offer == OfferType::City_IncomeBoost;
    const PlacementId placement = HudOffers::PlacementOf(offer);
    // An offer without a placement has nothing to watch. A running income boost is topped up only
    // below seven hours: at 6.5 it is worth a tap, at 7 it isn't.
    if (placement == PlacementId::NONE ||
        (isBoost && Service::Get<BoostService>().TimeLeft(BoostType::CityIncome).TotalHours() >= enough))
        return false;
    // A boost paid with gold depends on his purse, and everything else on whether the commercial
    // may still be watched.
    return isBoost && PaysForBoost()
               ? CurrencyService::CanAfford(CurrencyTypes::Hard,
                                            AdService::CityIncomeBoostSettings().goldCostToMaxOutTimer)
               : FSM_BalanceBot::CanWatch(placement);
}

static Task<> Async_CollectHUDOffer(Ref<UI_HUDOffer> bubble)
{
    // The type is read before the tap, and the bubble isn't used after it, so it may vanish while
    // the panel is open.
    const bool isBoost = bubble->Type() == OfferType::City_IncomeBoost;
    co_await Finger::Tap(&bubble->GetObject());
    const std::string operation = isBoost && PaysForBoost() ? "UI_PayGoldBtnClicked" : "UI_WatchAd";
    co_await WatchInPanel(operation);
    // The roll comes last: the button above was chosen by the old one, and rolling earlier could
    // make him pay by another way than the one IsWorthATap had checked. Other offers leave it
    // untouched.
    if (isBoost)
        FSM_BalanceBot::cashBonusProbabilityGroup.RollProbabilityActions();
}

bool FSM_BalanceBot::Query_City_HUDOffer()
{
    // This is needed although CanWatch asks the same, because the branch for gold in IsWorthATap
    // doesn't go through CanWatch.
    if (!watchesCommercials)
        return false;
    for (UI_HUDOffer* bubble : Finger::ObjectOf(UIPanelIds::HUD).FindAll<UI_HUDOffer>(false))
        if (bubble->IsShowing() && IsWorthATap(bubble->Type()) && Finger::CanReach(bubble->GetObject()))
            return RunAsyncTask(Async_CollectHUDOffer(bubble), "Collect HUD Offer");
    return false;
}

// Golden cars

// He follows it with his eyes until he can tap it, or it is gone.
static Task<> Async_CollectRewardedTrafficOffer(Ref<UI_RewardedTrafficCar> marker)
{
    static constexpr double patience = 10; // seconds
    const double end = Time::Unscaled() + patience;
    while (!marker->IsDestroyed() && Time::Unscaled() < end)
    {
        // The car keeps moving, so the camera is turned to it anew in each frame.
        CityOverviewService::CityScene()->CityCamera().LookAtObject(
            *marker->GetObject().Need<WorldSpaceToScreenSpace>().parent);
        co_await NextFrame();
        // The marker may be destroyed during the frame just waited for, so it is checked again
        // before its object is searched. If the bubble isn't there or out of reach, the loop
        // condition decides whether to go on.
        const SceneObject* bubble = marker->IsDestroyed() ? nullptr : Finger::Find(marker->GetObject(), "UI_ShowOffer");
        if (!bubble || !Finger::CanReach(*bubble))
            continue;
        // Tapped in the same frame in which it was found within reach, as a moment later it may
        // have moved away.
        Finger::TapAtOnce(*bubble);
        // Gives the panel a moment to open before WatchInPanel looks for the uppermost one.
        co_await Delay(Finger::secondsBetweenTaps);
        co_await WatchInPanel();
        co_return;
    }
}

bool FSM_BalanceBot::Query_City_RewardedTraffic()
{
    if (!CanWatch(PlacementId::CITY_REWARDED_TRAFFIC))
        return false;
    // Reach isn't asked for here, unlike with the HUD offers: the task brings the car into view
    // itself.
    for (UI_RewardedTrafficCar* marker : World::Current().FindAll<UI_RewardedTrafficCar>())
        if (Finger::Find(marker->GetObject(), "UI_ShowOffer"))
            return RunAsyncTask(Async_CollectRewardedTrafficOffer(marker), "Collect Rewarded Traffic Offer");
    return false;
}
