// What the store sells, what of it arrives, and that each thing arrives once.
#include "engine/core/content.h"
#include "game/city/city_overview_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/mansion/mansion_operation.h"
#include "game/missions/mission_tables.h"
#include "game/state/currency_service.h"
#include "game/store/hard_currency_product.h"
#include "game/store/store_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/store/store_test.h"

// These tests buy things for play money and for gold, and check that each order is paid out once
// whatever happens in between. The platform's purse and the orders lie in the test folder beside
// the save, so a test can put back an older save, or a copy of the whole folder, and start the
// program on it. A purchase goes from the store to the back end and then into the save, which
// remembers the orders it has received. The numbers to know are those of pocket_money: it costs 1
// of a purse of 5 and brings 15 gold the first time, bonus included.
class GoodsTest : public StoreTest
{
protected:
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static double Gold() { return CurrencyService::HardCurrency(); }
    static const ProductCatalogue& Catalogue() { return *SettingsAssets::Get<ProductCatalogue>(); }

    // The save of another moment, beside the accounts of today
    void StartWithSave(const std::string& copy)
    {
        // The program has to be gone before its files are exchanged, or it could write its own
        // state over the copy. Only SaveData is replaced: purse and orders stay as they are, so
        // the old save meets purchases it has never heard of.
        program.reset();
        std::filesystem::remove_all(folder + "/SaveData");
        std::filesystem::copy(copy, folder + "/SaveData", std::filesystem::copy_options::recursive);
        Start();
        Enter();
        Run(1);
    }
};

// Writes a bundle as one line of text, so that two bundles from different sources can be compared
// and a failure shows what differs. A boost without a time is left out. A bundle that brings
// nothing gives no text at all, which the test below uses to find products without contents.
static std::string Show(const BundleRevealData& bundle)
{
    std::string text;
    for (const RewardObject& reward : RewardService::Promise(bundle))
        text += Format("{0} {1}, ", reward.CardDetails->IconAddress(), reward.Quantity);
    for (const Boost& boost : {bundle.buildingIncomeMultiplier, bundle.offlineEarningsCapMultiplier})
        if (boost.time)
            text += Format("{0} {1} for {2}, ", boost.type, boost.minAmount, boost.time->duration);
    return text + (bundle.noInterstitials ? "no interstitials" : "") + (bundle.freeRewardedAds ? "free rewards" : "");
}

TEST_F(GoodsTest, EachProductShowsWhatTheBackEndGrantsAndHasAPrice)
{
    const Json outside = Content::ReadJson("outside/catalogue.json");
    for (const ProductRef& product : Catalogue().products)
    {
        const Json& item = outside[product->generalProductId];
        EXPECT_GT(item["VirtualCurrencyPrices"][PlatformStore::currencyCode].AsInt(), 0) << product->generalProductId;
        // The back end's contents go through the same RewardBundles::Make that turns a grant into
        // a bundle, so the comparison is between what the shelf promises and what a grant would
        // become. The reader counts problems instead of stopping at them; without the check for
        // zero a field it couldn't read would only show up as a puzzling difference.
        HashedSaveSync_1_4_0 granted;
        LenientReader reader;
        FromJson(granted, item["Contents"], reader);
        EXPECT_EQ(reader.Problems(), 0);
        const std::string promised = Show(product->rewardBundle.Contents());
        EXPECT_EQ(promised, Show(RewardBundles::Make(granted))) << product->generalProductId;
        EXPECT_NE(promised, "") << product->generalProductId;
        EXPECT_NE(product->rewardBundle.name, "") << product->generalProductId;
    }
}

TEST_F(GoodsTest, NobodyIsSoldWhoComesForNothing)
{
    BundleRevealData free; // all that cities, their missions and errands bring
    const auto& cities = Service::Get<CityOverviewService>().AllCitySettings();
    for (int city = 0; city < int(cities.size()); ++city)
    {
        RewardBundles::Merge(free, cities[size_t(city)].Reward);
        for (const MissionRef& mission : MissionTables::Read(city, cities[size_t(city)]).missions)
            RewardBundles::Merge(free, mission->Reward.Reward());
    }
    for (const MansionOperation& operation : SettingsAssets::Get<MansionOperationSettings>()->mansionOperations)
        for (const MansionOperationQuest& errand : operation.MainQuestData)
            std::ranges::copy(errand.QuestReward.capoCards, std::back_inserter(free.capoCards));
    // Guards the test against itself: if the collecting above found nothing, every check below
    // would pass. The three stand for the three sources, which are cities, missions and errands.
    for (const char* capo : {"CapoData_031", "CapoData_026", "CapoData_011"}) // one of each
        ASSERT_TRUE(RewardBundles::HasCardsOf(free, capo));

    for (const ProductRef& product : Catalogue().products)
    {
        // A product that replaces another is looked up under the name of the one it replaces, any
        // other under its own. If the shelf answers with a different product, this one isn't on
        // sale now and may contain what it likes.
        const std::string& replaced = product->replaces.product;
        if (Catalogue().FindOnShelf(replaced.empty() ? product->generalProductId : replaced) != product)
            continue;
        for (const CapoCardReward& cards : product->rewardBundle.CapoCards)
            EXPECT_FALSE(RewardBundles::HasCardsOf(free, cards.capoId)) << product->generalProductId;
    }
}

TEST_F(GoodsTest, WhatIsBoughtForPlayMoneyArrivesWithItsBonusTheFirstTime)
{
    const Json outside = Content::ReadJson("outside/catalogue.json");
    FillPurse(100);
    // Kept by hand beside the real purse, and lowered by the back end's price at each purchase, so
    // a wrong charge shows at the product where it happens. Ten purchases have to fit into the
    // 100.
    int purse = 100;
    for (const char* id : {"pocket_money", "sock", "flowerpot", "violin_case", "piano"})
    {
        const RewardBundle& promised = Catalogue().Find(id)->rewardBundle;
        EXPECT_GT(promised.FirstTimeBonusGold, 0) << id;
        // Two rounds for each product: the first expects the bonus on top of the gold, the second
        // the gold alone. The difference is taken from the balance just before, as the gold of
        // earlier products is still there.
        for (double extra : {promised.FirstTimeBonusGold, 0.0})
        {
            const double before = Gold();
            EXPECT_TRUE(Buy(id));
            EXPECT_EQ(Gold() - before, promised.goldToAward + extra) << id;
            purse -= outside[id]["VirtualCurrencyPrices"][PlatformStore::currencyCode].AsInt();
            EXPECT_EQ(Manager().Purse(), purse) << id;
            // The seen amount is what the screen shows, and it may lag behind the balance. A tenth
            // of a second is enough for it to catch up when nothing holds it back.
            Run(0.1);
            EXPECT_EQ(CurrencyService::GetSeenCurrency(CurrencyTypes::Hard), Gold()) << id;
        }
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(GoodsTest, TheBackEndsCatalogueMakesProductsThatCanBeBought)
{
    // Three entries for three cases. The sack has Uses and becomes a consumable; the hat has none
    // and becomes a non-consumable, with an id the platform's store lacks; the egg has no id for
    // the platform and makes no product, so two are left of three.
    BackEnd::Break("Catalogue", {.text = R"({"sack": {"Uses": 1, "CustomData": {"android_iap_id": "pocket_money"}},
                                             "hat": {"CustomData": {"android_iap_id": "no such thing"}}, "egg": {}})"});
    Task<std::vector<ProductRef>> fetched = Service::Get<StoreService>().FetchProductsFromCatalogue();
    RunUntil([&] { return fetched.IsDone(); });
    const std::vector<ProductRef> products = fetched.Result();
    // An assertion and not an expectation, because the lines below index into the list.
    ASSERT_EQ(products.size(), 2u);
    EXPECT_EQ(products[0]->productType, ProductType::Consumable);
    EXPECT_EQ(products[1]->productType, ProductType::NonConsumable);
    EXPECT_EQ(products[0]->GetOverridableMetaData().priceString, "¤1.00");
    EXPECT_FALSE(Manager().Products().HasProduct(*products[1])) << "the platform's store doesn't know it";
    Task<bool> purchase = Manager().BuyProductAsync(products[0]);
    RunUntil([&] { return purchase.IsDone(); });
    // The sack is sold under the platform's id of pocket_money, and so brings its 15 gold.
    EXPECT_EQ(Gold(), 15);
}

TEST_F(GoodsTest, EverySaveGetsEachThingOnce)
{
    // Saved before the purchase, so that yesterday's copy knows nothing of the order, while
    // today's has it among the received ones.
    SaveGameService::SaveGame();
    Run(1);
    const std::string yesterday = KeepSave();
    EXPECT_TRUE(Buy("pocket_money"));
    const std::string today = KeepSave();
    auto& store = Service::Get<StoreService>();
    // None of the three calls is waited for, so they overlap. If each paid what it found
    // outstanding, the gold would be 45 and not 15.
    for (int i = 0; i < 3; ++i)
        store.BakeInventoryToSaveData().Forget(); // several ask at one moment
    Run(1);
    EXPECT_EQ(Gold(), 15);

    // Yesterday's save lacks the order and has to get it; today's has it and must not get it
    // again. Yesterday's comes a second time to show that a delivery to one save doesn't use the
    // order up for another. Each time there is one order, one bonus and 15 gold.
    for (const std::string& copy : {yesterday, today, yesterday})
    {
        StartWithSave(copy);
        EXPECT_EQ(Gold(), 15);
        EXPECT_EQ(Save().ReceivedOrders.size(), 1u);
        EXPECT_EQ(Save().FirstPurchaseGoldBonus.size(), 1u);
    }
    std::filesystem::remove_all(yesterday);
    std::filesystem::remove_all(today);
}

TEST_F(GoodsTest, WhatWasPaidBeforeAKillComesByItselfAndAsksTheDoorman)
{
    // The money is taken under a known order id, but the game is not told, as if it had been
    // killed in between. The id is then looked for in the save.
    BuyUnheard("pocket_money", "an order");
    BackEnd::Break("RunFunction", {.code = "ServiceUnavailable"});
    Start();
    Enter();
    Run(0.5);
    EXPECT_EQ(Gold(), 15) << "the first question failed; the open purchase asked again";
    EXPECT_EQ(Save().ReceivedOrders, std::vector<std::string>{"an order"});
    int deliveries = 0;
    // Counts the visits with a delivery. The first is waited for, and five more seconds give a
    // second one time to turn up, which would mean that the same order was announced twice.
    EventManager::Listen<VisitorEvent>([&](const VisitorEvent& event)
                                       { deliveries += event.who == Visitor::Delivery; });
    RunUntil([&] { return deliveries > 0; });
    Run(5);
    EXPECT_EQ(deliveries, 1);
}

TEST_F(GoodsTest, AfterALoginNobodyShowsWhatCameBefore)
{
    int deliveries = 0;
    EventManager::Listen<VisitorEvent>([&](const VisitorEvent& event)
                                       { deliveries += event.who == Visitor::Delivery; });
    // In an optional so that it can be let go in the middle of the test. As long as it is held the
    // delivery isn't shown, so it is still waiting when the login comes.
    std::optional<DoNotDisturb> busy(std::in_place);
    BuyUnheard("pocket_money", "an order");
    AskAgain();
    Service::Get<CurrencyService>().AddCurrencyUnseen(CurrencyTypes::Hard, 5);
    EventManager::Fire(BootBackToLoginEvent{}, "test");
    // The old city has to be left first, or the test could go on in it without having passed the
    // login at all.
    RunUntil([&] { return !IsInCity(); });
    Enter();
    busy.reset();
    Run(5);
    EXPECT_EQ(deliveries, 0);
    EXPECT_EQ(Gold(), 20);
    // 15 from the order and 5 added unseen make 20, and the screen's amount has to agree. Nothing
    // is left over to be shown later as news.
    EXPECT_EQ(CurrencyService::GetSeenCurrency(CurrencyTypes::Hard), 20);
}

TEST_F(GoodsTest, WheneverTheGameIsKilledHeHasTheGoldOrHisMoney)
{
    Task<bool> purchase = Manager().BuyProductAsync(Catalogue().Find("pocket_money"));
    std::vector<std::string> moments;
    // The step runs after the copy, so the first copy is from before any frame has passed. The
    // whole folder is copied, as save and purse must come from the same moment.
    for (int frame = 0; frame < 14; ++frame, Run(0.01))
    {
        moments.push_back(folder + "-killed" + std::to_string(frame));
        std::filesystem::copy(folder, moments.back(), std::filesystem::copy_options::recursive);
    }
    // Shows that the 14 frames reach past the end of the purchase. Otherwise the last moments
    // would be missing from the copies.
    EXPECT_TRUE(purchase.IsDone());
    int bought = 0;
    for (const std::string& moment : moments)
    {
        program.reset();
        std::filesystem::remove_all(folder);
        // Renamed and not copied, so each moment is used up by its own turn and nothing has to be
        // cleared away afterwards.
        std::filesystem::rename(moment, folder);
        Start();
        Enter();
        Run(1);
        // With 4 left in the purse he has paid and must have 15 gold; otherwise he must have 5 and
        // no gold. A purchase cut off halfway may end on either side, but not between them.
        const bool isPaid = Manager().Purse() == 4;
        EXPECT_EQ(Gold(), isPaid ? 15 : 0) << moment;
        EXPECT_EQ(Manager().Purse(), isPaid ? 4 : 5) << moment;
        bought += isPaid;
    }
    // Both outcomes have to occur. If all the copies lay before the payment, or all after it, the
    // loop would have proved nothing about the moments around it.
    EXPECT_GT(bought, 0);
    EXPECT_LT(bought, int(moments.size()));
}

// For gold

class GoldProductsTest : public GoodsTest
{
protected:
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static void TapAccept()
    {
        const SceneObject& panel = Panels().GetPanel(UIPanelIds::Purchase).GetObject();
        panel.FindChild("Window/Content/Buttons/Accept")->Need<Button>().Click();
    }
    // No frame runs between the two taps, so the panel has had no chance to close before the
    // second. The tests that follow expect a single payment all the same.
    void Accept()
    {
        TapAccept();
        TapAccept(); // a fast double one
        Run(0.1);
    }
};

TEST_F(GoldProductsTest, WhatIsSoldForGoldIsWorthHoursOfHisOwnCityAndRooms)
{
    // With 100 a minute the cash can be worked out by hand: 4 hours are 4 * 60 * 100 = 24000, and
    // 12 hours are 72000.
    CityIncome::CurrencyPerMinute_NonZero = 100;
    struct
    {
        const char* id;
        int city;
        const char* title;
        CurrencyTypes currency;
        double atFirst, later;
    } products[] = {
        {"CashFor4Hours", 2, "4 hours of cash", CurrencyTypes::Soft, 24000, 24000},
        {"CashFor24Hours", 2, "24 hours of cash", CurrencyTypes::Soft, 144000, 144000},
        {"SilverCoins", 3, "80 silver coins", CurrencyTypes::Mansion, 80, 80},
        {"Roses", 4, "3 hours of roses", CurrencyTypes::Capo, 180, 1980},
        {"Components", 4, "8 hours of components", CurrencyTypes::Weapon, 3, 7},
        {"Coffee", 5, "8 hours of coffee", CurrencyTypes::Perk, 6, 20},
        {"CashFor12Hours", 3, "12 hours of cash", CurrencyTypes::Soft, 72000, 72000},
        {"SomeSilverCoins", 3, "40 silver coins", CurrencyTypes::Mansion, 40, 40},
        {"SomeRoses", 4, "An hour of roses", CurrencyTypes::Capo, 60, 660},
    };
    for (const auto& expected : products)
    {
        const HardCurrencyProduct& product = *HardCurrencyProduct::Find(expected.id);
        const LocStruct title = product.Title();
        EXPECT_EQ(AppendSubstringToString(LocManager::GetTextViaLocHashID(title.locId), title.locSubstrings),
                  expected.title);
        // CityIndex counts from 0 and the table from 1. A product of city 2 is locked at index 0
        // and unlocked at index 1.
        for (int city : {expected.city - 2, expected.city - 1})
        {
            Save().CityData.CityIndex = city;
            EXPECT_EQ(product.IsUnlocked(), city == expected.city - 1) << expected.id;
        }
        // The rooms of the previous row are removed, so that atFirst is measured without any. The
        // collector's index isn't set back: from the second row on it is 10 here too, and the
        // roses still come to 60 an hour until there is a Garden.
        Save().mansionRooms.clear();
        EXPECT_EQ(product.rewardBundle.Payout(expected.currency), expected.atFirst) << expected.id;
        Save().DebtCollectorIndex = 10;
        Save().mansionRooms[MansionRoomType::Garden] = {};
        for (MansionRoomType room :
             {MansionRoomType::Armory, MansionRoomType::Garage, MansionRoomType::Library, MansionRoomType::DiningRoom})
            Save().mansionRooms[room].level = 3;
        // Now the rooms count. The roses rise from 60 to 660 an hour, so three hours give 1980;
        // cash and silver don't depend on rooms and stay as they were.
        EXPECT_EQ(product.rewardBundle.Payout(expected.currency), expected.later) << expected.id;
    }
}

TEST_F(GoldProductsTest, GoldIsTakenAndTheThingGivenInOneSave)
{
    // A known balance is put on the disk first. The kills at the end of the test start from saves,
    // not from what is in memory.
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 100);
    SaveGameService::SaveGame();
    Run(1);
    int changes = 0;
    EventManager::Listen<StoreChangedEvent>([&] { ++changes; });
    std::vector<std::string> reports;
    auto note = [&](const auto& event)
    { reports.push_back(event.SoftCurrencySourceType + " " + event.SoftCurrencySourceSpecific); };
    EventManager::Listen<SoftCurrencyEvent>(note);
    HardCurrencyProduct::Find("SilverCoins")->Purchase();
    EXPECT_EQ(Gold(), 100) << "he is asked first";
    Accept();
    EXPECT_EQ(Gold(), 60);
    EXPECT_EQ(CurrencyService::MansionCurrency(), 80);
    // One change and one report, though Accept tapped twice. The silver costs 40, so a second
    // payment would have left 20 gold and not 60.
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(reports, std::vector<std::string>{"IAP SilverCoins"});

    // A price given with the call takes the place of the product's own: 60 - 37.9 = 22.1. The next
    // purchase is at the full 40 again, which 22.1 can't pay, so neither gold nor silver moves.
    HardCurrencyProduct::Find("SilverCoins")->Purchase({.cost = 37.9});
    Accept();
    EXPECT_DOUBLE_EQ(Gold(), 22.1);
    HardCurrencyProduct::Find("SilverCoins")->Purchase();
    Accept();
    EXPECT_DOUBLE_EQ(Gold(), 22.1) << "he can't pay";
    EXPECT_EQ(CurrencyService::MansionCurrency(), 160);

    HardCurrencyProduct::Find("SilverCoins")->Purchase({.cost = 10});
    // A single tap with no frame after it, unlike Accept, so that the first kill comes as early as
    // possible. Paying 10 leaves 12.1, hence the border at 20: below it the silver must be 240,
    // above it still 160.
    TapAccept();
    KillAtEachFrame(
        [&]
        {
            const bool hasPaid = Gold() < 20;
            EXPECT_EQ(CurrencyService::MansionCurrency(), hasPaid ? 240 : 160);
            return hasPaid;
        });
}

TEST_F(GoldProductsTest, ABundleGivesItsBonusesOnceAndTellsItsAmount)
{
    RewardBundle bundle{
        .name = "Trial", .goldToAward = 20, .FirstTimeBonusGold = 5, .silverToAward = 40, .FirstTimeBonusSilver = 8};
    EXPECT_TRUE(bundle.HasFirstTimeBonus());
    // Each round starts with 10 gold and pays all of it, so the balance afterwards is just what
    // the bundle gave: 20 + 5 gold and 40 + 8 silver at first, 20 and 40 the second time.
    for (auto [gold, silver] : {std::pair(25, 48), {20, 40}})
    {
        Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 10);
        Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Mansion, 0);
        HardCurrencyProduct::Find("SilverCoins")->Purchase({.cost = 10, .bundle = bundle});
        Accept();
        EXPECT_EQ(Gold(), gold);
        EXPECT_EQ(CurrencyService::MansionCurrency(), silver);
    }
    EXPECT_EQ(bundle.Quantity(), 20);
    // Cards go before gold when the amount is told: 5 + 2 = 7, although the 20 gold are still in
    // the bundle.
    bundle.WeaponCards = {WeaponCardReward{{{5}}, "dooropener"}, WeaponCardReward{{{2}}, "Castanets"}};
    EXPECT_EQ(bundle.Quantity(), 7);
    EXPECT_FALSE((RewardBundle{.FirstTimeBonusGold = 5}.HasFirstTimeBonus())) << "it has no gold";
}

TEST(PriceTest, ThePriceBeforeADiscountReadsLikeThePrice)
{
    struct
    {
        const char* price;
        // The share taken off, from 0 to below 1. The old price is the price divided by what
        // remains: 5.00 / (1 - 0.5) = 10.00. Currency sign and grouping stay where they were, and
        // a text without a number throws.
        double discount;
        const char* before;
    } cases[] = {{"¤5.00", 0.5, "¤10.00"},
                 {"$4.99", 0, "$4.99"},
                 {"1,250.00 kr", 0.5, "2,500.00 kr"},
                 {"4,99 €", 0, "499.00 €"}};
    for (const auto& [price, discount, before] : cases)
        EXPECT_EQ(StoreService::GetPreviousPriceString(price, discount), before);
    EXPECT_ANY_THROW(StoreService::GetPreviousPriceString("free", 0.5));
}
