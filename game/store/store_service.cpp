/*
 * Brings purchases that the server knows into the save, and shows them to the player. A login or a
 * purchase in progress starts BakeInventoryToSaveData, which sends the save's hashed state and
 * passes the orders in the answer to TakeMissing. That pays for each order whose number the save
 * hasn't noted and gathers the rewards in unseen. ShowAfterBill presents them when the player was
 * waiting for them, and otherwise the Doorman does. Beside this it runs the period of the starter
 * packs and tells others what can be bought.
 */
#include "game/store/store_service.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/server_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/hashed_dict.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/store/store_manager.h"
#include "game/store/store_offers.h"
#include "game/store/store_pages.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(StoreService)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<RewardService, StoreManager>();
}

// That begins now
static std::int64_t EndOfStarterOffer()
{
    float minutes = 0;
    // The longest time counts for all: with packs of 60 and 2880 minutes the offer lasts 2880.
    // Without any limited pack it ends the moment it begins.
    for (const ProductRef& product : SettingsAssets::Get<ProductCatalogue>()->products)
        if (product->rewardBundle.hasLimitedTime)
            minutes = std::max(minutes, product->rewardBundle.limitedTime_Minutes);
    return Service::Get<TimeService>().TimeUTC().ticks + UvUtils::MinutesToTicks(minutes);
}

void StoreService::InitEssentials()
{
    Active = this;
    catalogue = SettingsAssets::Get<ProductCatalogue>();
    auto takeUpOffer = []
    {
        UserCoreData& save = SaveGameService::SaveData();
        // Through this reference the next line changes the save. An end of 0 stays 0, so a login
        // doesn't start an offer.
        std::int64_t& end = save.starterPackOfferEndTime_Ticks;
        end = std::min(end, EndOfStarterOffer());            // the clock may have been ahead when it began
        if (save.starterPackHUDOfferLastShowTime_Ticks == 0) // older games didn't note it
            save.starterPackHUDOfferLastShowTime_Ticks = Service::Get<TimeService>().TimeUTC().ticks;
    };
    EventManager::Listen<UserLoggedInEvent>({this, takeUpOffer});
    auto bringMissing = [this]
    {
        unseen.clear(); // it may be somebody else, or another save
        // Nobody waits for the result here. What a failed call leaves out is asked for again at
        // the next login or purchase.
        BakeInventoryToSaveData().Forget();
    };
    EventManager::Listen<UserLoggedInEvent>({this, bringMissing});
    EventManager::Listen("ShowStarterPack_01", {this, [this] { BeginStarterOffer(); }});
    auto noteSeen = [](const StorePageShownEvent& event)
    {
        if (event.page == StorePages::IAP)
            SaveGameService::SaveData().hasSeenStarterPackContents = true;
    };
    EventManager::Listen<StorePageShownEvent>({this, noteSeen});
}

// Nothing that was paid is reported before the login, and by then it knows where to go.
void StoreService::InitFinal()
{
    // The manager gets the task itself, and its bool says whether the purchase has reached the
    // save.
    Service::Get<StoreManager>().OnPurchaseProcessing([this](const StorePurchaseEventArgs&)
                                                      { return BakeInventoryToSaveData(); });
    auto onStage = [this](const PurchaseStageEvent& event)
    {
        // At any later stage than these two the bill has an outcome: Paid shows the goods, and
        // another stage just lets the counters catch up.
        if (event.isAwaited && event.stage != PurchaseStage::Asking && event.stage != PurchaseStage::Paying)
            Service::Get<DunmarrowUIPanelService>().Run(ShowAfterBill(event.stage == PurchaseStage::Paid));
    };
    EventManager::Listen<PurchaseStageEvent>({this, onStage});
    // ShowArrived empties unseen, so what was already shown after a bill isn't due here a second
    // time.
    Doorman::Expect(Visitor::Delivery, {.isDue = [this] { return !unseen.empty(); },
                                        .show = {this, &StoreService::ShowArrived},
                                        .comesToMansion = true});
}

// His counters have waited for the end of the bill, also those of what came by itself meanwhile.
Task<> StoreService::ShowAfterBill(bool isPaid)
{
    std::function<bool()> isGone = [] { return !DoNotDisturb::IsWished(); };
    co_await WaitUntil(isGone);
    if (isPaid)
        ShowArrived();
    else
        Service::Get<CurrencyService>().ShowUnseenGains();
}

void StoreService::ShowArrived()
{
    Service::Get<CurrencyService>().ShowUnseenGains();
    // The list is emptied as it is handed over, so a reward is shown once, and whatever arrives
    // later starts a new list.
    CaseReveal::ShowBought(std::exchange(unseen, {}));
}

// What was bought

static std::string AccountId()
{
    // The empty text makes a logout during a request count as a change of account too.
    return ServerService::UserLoggedIn() ? ServerService::User().UserData.UserMasterId : "";
}

Task<bool> StoreService::BakeInventoryToSaveData()
{
    if (BalanceBot::RefusesPresents())
        co_return false;
    Log::Info("Updating save data...");
    // Kept for comparison after the wait, during which somebody else may log in.
    const std::string account = AccountId();
    // This refers into the save and is used just before the wait, since the save may be another
    // one afterwards.
    std::string& state = SaveGameService::SaveData().SaveSyncHashedState;
    if (state.empty())
        state = HashedDict::EmptyState(); // the same one is sent at every login
    // Saved ahead of the request, so that a state made just now is kept even if no answer comes.
    SaveGameService::SaveGame(SaveType::Local, false);
    Ref<ServerScriptAdapter> scripts = ServerService::Server().ServerScript;
    std::string answer = co_await scripts->ExecuteFunctionAsync("BakeInventoryToSaveData_1_4_0", Json(state));

    const HashedDict::Decoded decoded = HashedDict::Decode(answer, LoadResult::Modified | LoadResult::Error);
    if (decoded.result != LoadResult::Loaded)
        Log::Warning(Format("Local data load resulted in [{0}] state!", decoded.result));
    // An answer for one account must not be paid out to another. In both cases no order is noted,
    // so the same ones are still missing at the next call.
    if (decoded.result != LoadResult::Loaded || AccountId() != account)
        co_return false;
    TakeMissing(Json::Parse(decoded.values["SaveSync"].AsText()));
    co_return true;
}

// Others may have asked at the same time, so all of this happens in one moment, and in one save.
void StoreService::TakeMissing(const Json& orders)
{
    std::vector<std::string>& received = SaveGameService::SaveData().ReceivedOrders;
    // A snapshot from before the loop, for a quick search and for the comparison of sizes at the
    // end.
    const std::set<std::string> known(received.begin(), received.end());
    const bool isAwaited = Service::Get<StoreManager>().IsProcessingAction();
    for (const Json& order : orders.Elements())
    {
        const std::string &number = order["Order"].AsText(), &item = order["Item"].AsText();
        if (known.contains(number))
            continue;
        // The number is noted for every new order, even one that the bot skips or whose item the
        // catalogue lacks, so it isn't looked at again.
        received.push_back(number);
        if (BalanceBot::IsBalanceBotRunning && !isAwaited)
            continue; // he bought it in an earlier game
        HashedSaveSync_1_4_0 purchase;
        LenientReader reader;
        FromJson(purchase, order, reader);
        // The contents come from the order and not from the catalogue. An item that the catalogue
        // no longer has is therefore still paid, though without a first-time bonus.
        BundleRevealData contents = RewardBundles::Make(purchase);
        if (const ProductRef product = catalogue->Find(item))
        {
            // The bonus is added before it is noted as given; the other way round, this very
            // purchase could miss it.
            product->rewardBundle.AddFirstTimeBonus(contents);
            product->rewardBundle.NoteFirstTimeBonus();
            StoreOffers::NoteBought(*product);
        }
        // It has to happen before the payment changes what he owns. While something still waits to
        // be shown, the earlier note stands and covers the whole batch.
        if (unseen.empty())
            CaseReveal::NoteBelongings();
        // For a purchase that he waits for, the counters stand still until ShowUnseenGains is
        // called after the bill.
        std::ranges::move(Service::Get<RewardService>().Pay(
                              contents, {.name = "Store", .item = item, .countersWait = isAwaited, .kind = "IAP"}),
                          std::back_inserter(unseen));
    }
    // Each order taken makes received longer: 5 known numbers and 2 new orders give 7 against 5.
    // If the sizes are equal, there is nothing to save or to announce.
    if (received.size() == known.size())
        return;
    SaveGameService::SaveGame(SaveType::Local);
    // The writing ends before listeners hear of the change, and before BakeInventoryToSaveData
    // reports true.
    SaveGameService::FinishWriting();
    EventManager::FireGuarded(StoreChangedEvent{}, this);
}

// Offers

// From now on, and with all packs.
void StoreService::BeginStarterOffer()
{
    UserCoreData& save = SaveGameService::SaveData();
    // Becomes true again when he opens the IAP page.
    save.hasSeenStarterPackContents = false;
    save.purchasedStarterPacks.clear();
    save.starterPackOfferEndTime_Ticks = EndOfStarterOffer();
    save.starterPackHUDOfferLastShowTime_Ticks = Service::Get<TimeService>().TimeUTC().ticks;
    SaveGameService::SaveGame();
}

bool StoreService::IsOpen() const
{
    return Service::Get<StoreManager>().IsStoreReady();
}

bool StoreService::StarterPackAvailable() const
{
    return !StoreOffers::StarterPacks().empty();
}

// The text is the beginning of an id, so "starter_" asks for any starter pack. One product that is
// on offer and can be paid for is enough.
bool StoreService::CanPayFor(std::string_view products) const
{
    auto canBeHad = [&](const ProductRef& product)
    {
        return product->generalProductId.starts_with(products) && StoreOffers::IsOnOffer(*product) &&
               Service::Get<StoreManager>().CanPay(*product);
    };
    return UvUtils::Exists(catalogue->products, canBeHad);
}

Task<std::vector<ProductRef>> StoreService::FetchProductsFromCatalogue()
{
    Ref<InventoryAdapter> inventory = ServerService::Server().Inventory;
    const std::vector<CatalogItem> items = co_await inventory->GetCatalogueAsync();
    std::vector<ProductRef> products;
    for (const CatalogItem& item : items)
        if (!item.PlatformProductId.empty())
        {
            // The reference holds until the next emplace_back. Just the id and the type are filled
            // in; the rest of the product keeps its defaults.
            const ProductRef& product = products.emplace_back(std::make_shared<IAPProduct>());
            product->generalProductId = item.PlatformProductId;
            product->productType = item.IsConsumable ? ProductType::Consumable : ProductType::NonConsumable;
            Service::Get<StoreManager>().Offer(product);
        }
    co_return products;
}

std::string StoreService::GetPreviousPriceString(const std::string& priceString, double discount)
{
    constexpr std::string_view digits = "0123456789";
    // The number reaches from the first digit to the last, with the separators between them, and
    // whatever stands around it is kept. In "4.50 €" it is "4.50".
    const size_t first = std::min(priceString.find_first_of(digits), priceString.size());
    const size_t end = priceString.find_last_of(digits) + 1;
    const float price = ParseInvariantCulture::Float(std::string_view(priceString).substr(first, end - first));
    // "4.50 €" at a discount of 0.25 becomes 4.5 / 0.75, so "6.00 €". The discount is a share and
    // has to be less than 1, or the division has no sensible result.
    return priceString.substr(0, first) + ToText(price / (1 - discount), "N2") + priceString.substr(end);
}
