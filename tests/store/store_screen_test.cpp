/*
 * Plays the store's screens through their own buttons while the game runs: a test puts the player
 * in a city, sets his balances, opens panels by path and compares what the labels promise with
 * what the services hold afterwards. Purchases for gold are settled in the store itself, while
 * BundlesTest also answers the platform's bill by hand. Balances, the save, remote values and
 * preferences are shared by game and test, so what a test relies on is set before the press.
 * Panels and flyouts take time, hence the short runs between a press and the look at its result.
 */
#include "tests/store/store_screen_test.h"
#include "engine/device/preferences.h"
#include "engine/scene/templates.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/panels/pnl_capo_details.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/state/flyout_service.h"
#include "game/state/time_service.h"
#include "game/store/store_offers.h"
#include "tests/backend/remote_value.h"

TEST_F(StoreScreenTest, WhereNothingIsSoldNobodyIsAskedWhetherHeWantsMore)
{
    EXPECT_EQ(Plus(), "");
    // The question itself opens the popup when he can't pay. Nothing is sold in this city, so it
    // is the plain Info panel rather than the YesNo that leads to the store.
    EXPECT_FALSE(CurrencyService::CanAfford(CurrencyTypes::Hard, 1e6, true));
    Run(0.5);
    EXPECT_FALSE(IsOpen(UIPanelIds::YesNo));
    EXPECT_EQ(Text(UIPanelIds::Info, "Window/Title/Text"), "Not enough: Gold");
    Press(UIPanelIds::Info, "Window/Content/Buttons/OK");

    // A plus appears only once its currency is sold: in city 4 Perk still has none, so lacking it
    // leads to Info again.
    GoToCity(2);
    EXPECT_EQ(Plus(), "Soft Hard ");
    GoToCity(4);
    EXPECT_EQ(Plus(), "Soft Capo Hard ");
    EXPECT_FALSE(Service::Get<CurrencyService>().Spend(CurrencyTypes::Perk, 1e6, "coffee"));
    Run(0.5);
    EXPECT_TRUE(IsOpen(UIPanelIds::Info)) << "coffee comes with the fifth city";
}

TEST_F(StoreScreenTest, WhoLacksSomethingIsATapAwayFromItAndThenBackWhereHeWas)
{
    GoToCity(4);
    Press(UIPanelIds::HUD, "Navigation/Inventory");
    // The store opens over the inventory, which must stay open beneath it so that closing the
    // store leads back there. Pressing another plus only changes the page and adds nothing to
    // close.
    Press(UIPanelIds::HUD, "Currencies/Hard/Plus");
    EXPECT_EQ(Title(), "Bundles");
    EXPECT_EQ(SelectedTab(), "Bundles");
    EXPECT_TRUE(IsOpen(UIPanelIds::Inventory));
    Press(UIPanelIds::HUD, "Currencies/Capo/Plus");
    EXPECT_EQ(Title(), "Store");
    EXPECT_EQ(SelectedTab(), "Store");
    Press(UIPanelIds::Store, "Window/Close");
    EXPECT_TRUE(IsOpen(UIPanelIds::Inventory));
    EXPECT_EQ(SelectedTab(), "Inventory");
    Press(UIPanelIds::HUD, "Currencies/Hard/Plus");
    Press(UIPanelIds::HUD, "Navigation/Inventory"); // a tab closes other screens
    EXPECT_FALSE(IsOpen(UIPanelIds::Store));
    EXPECT_TRUE(IsOpen(UIPanelIds::Inventory));
    Panels().GoBackFromAll();
    Run(0.5);

    // Whichever call has noticed it
    Press(UIPanelIds::HUD, "Navigation/Store");
    // Five gold is too little for what follows. The same question has to come from two places, the
    // item's details and the tile's own button; No leaves the details open, Yes goes to Bundles.
    Set(CurrencyTypes::Hard, 5);
    Press(UIPanelIds::Store, "Window/Content/Counter/Goods/Row/Gold");
    Press(UIPanelIds::ItemDetails, "Window/Content/Buttons/Buy1");
    Answer("No");
    EXPECT_TRUE(IsOpen(UIPanelIds::ItemDetails));
    Press(UIPanelIds::ItemDetails, "Window/Content/Buttons/Buy1");
    Answer("Yes");
    EXPECT_FALSE(IsOpen(UIPanelIds::ItemDetails)) << "what lay over the store";
    EXPECT_EQ(Title(), "Bundles");
    Press(UIPanelIds::HUD, "Navigation/Store");
    Press(UIPanelIds::Store, "Window/Content/Counter/Goods/Always/Cash4/Open/Buy");
    Answer("Yes");
    EXPECT_EQ(Title(), "Bundles");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(StoreScreenTest, PricesFollowHisBalance)
{
    GoToCity(2);
    Press(UIPanelIds::HUD, "Navigation/Store");
    // The reference is held while the balance changes, so the row has to recolour this label and
    // not build a new one.
    const Label& price =
        Part(UIPanelIds::Store, "Window/Content/Counter/Goods/Row/Gold/Buy/Row/Price/Amount").Need<Label>();
    Set(CurrencyTypes::Hard, 5);
    const glm::vec4 tooDear = price.color;
    Set(CurrencyTypes::Hard, 500);
    EXPECT_NE(price.color, tooDear);
    Set(CurrencyTypes::Hard, 5);
    EXPECT_EQ(price.color, tooDear);
}

// Six tiles, and all that they promise.
TEST_F(StoreScreenTest, WhatIsShownForGoldIsWhatArrives)
{
    GoToCity(5);
    Press(UIPanelIds::HUD, "Navigation/Store");
    using enum CurrencyTypes;
    for (const auto& [tile, currency] : std::vector<std::pair<std::string, CurrencyTypes>>{{"Cash4", Soft},
                                                                                           {"Cash24", Soft},
                                                                                           {"Silver", Mansion},
                                                                                           {"Roses", Capo},
                                                                                           {"Components", Weapon},
                                                                                           {"Coffee", Perk}})
    {
        // With 100 gold and nothing of the currency, the balance afterwards is exactly the amount
        // delivered, and the price is 100 less what is left.
        Set(Hard, 100);
        Set(currency, 0);
        const std::string path = "Window/Content/Counter/Goods/Always/" + tile;
        // Promise and price are kept as text, because that is what the player reads; the balance
        // is brought into the same abbreviated form before it is compared.
        const std::string promised = Text(UIPanelIds::Store, path + "/Open/Amount/Text");
        const std::string price = Text(UIPanelIds::Store, path + "/Open/Buy/Row/Price/Amount");
        Press(UIPanelIds::Store, path + "/Open/Buy");
        EXPECT_EQ(Balance(Hard), 100) << "he is asked once";
        EXPECT_NE(Text(UIPanelIds::Purchase, "Window/Content/Note"), "") << "and told something";
        EXPECT_EQ(Text(UIPanelIds::Purchase, "Window/Content/Goods/Amount"), promised) << "and how much it is";
        EXPECT_EQ(Part(UIPanelIds::Purchase, "Window/Content/Goods/Icon").Need<Image>().PictureName(),
                  Part(UIPanelIds::Store, path + "/Thing").Need<Image>().PictureName());
        Press(UIPanelIds::Purchase, "Window/Content/Buttons/Accept");
        EXPECT_EQ("+" + UvUtils::AbbreviatedString(Balance(currency)), promised) << tile;
        EXPECT_EQ(ToText(100 - Balance(Hard)), price) << tile;
        // Without this, a tile that promises nothing and delivers nothing would pass.
        EXPECT_GT(Balance(currency), 0) << tile;
    }
    EXPECT_EQ(log.Errors(), "");
}

// The tile stays, and sells something else.
TEST_F(StoreScreenTest, ATileSellsItsOtherProductWhereTheTeamWantsIt)
{
    GoToCity(3);
    const std::string tile = "Window/Content/Counter/Goods/Always/Cash4/Open/Buy/Row/Price/Amount",
                      heap = "Window/Content/Bundles/Open/Rest/Gold/Row/Heap5/Buy/Row/Price/Amount";
    // Both pages are opened afresh for each reading, so that the tiles can take up remote values
    // changed in between.
    auto prices = [&]
    {
        std::string texts;
        for (const auto& [tab, path] : {std::pair("Store", tile), std::pair("Bundles", heap)})
        {
            Press(UIPanelIds::HUD, Format("Navigation/{0}", tab));
            texts += Text(UIPanelIds::Store, path) + " ";
            Panels().GoBackFromAll();
            Run(0.5);
        }
        return texts;
    };
    EXPECT_EQ(prices(), "12 ¤20.00 ");
    const RemoteValue cash("hc_price_instant_cash_12hour", "1"), gold("iap_price_gold_ultra", "1");
    EXPECT_EQ(prices(), "24 ¤16.00 ");

    EventManager::Fire("ShowStarterPack_01");
    Run(0.1);
    auto isOnOffer = [](const char* id) { return StoreOffers::IsOnOffer(*Product(id)); };
    // One of the two baskets is on offer at a time; the remote value decides which.
    EXPECT_TRUE(isOnOffer("starter_basket") && !isOnOffer("starter_basket_diamond"));
    const RemoteValue basket("content_change_starter_pack_high", "1");
    EXPECT_TRUE(!isOnOffer("starter_basket") && isOnOffer("starter_basket_diamond"));
    StoreOffers::NoteBought(*Product("starter_basket_diamond"));
    EXPECT_FALSE(isOnOffer("starter_basket_diamond"));
    // This would bring the plain basket back on offer, but buying either one counts for both.
    RemoteConfigService::ForgetConfigValues();
    EXPECT_FALSE(isOnOffer("starter_basket")) << "he has had his basket";
}

TEST_F(StoreScreenTest, PagesEndWhereTheyShould)
{
    GoToCity(2);
    Press(UIPanelIds::HUD, "Navigation/Store");
    auto& view = Part(UIPanelIds::Store, "Window/Content/Counter").Need<ScrollView>();
    view.GetRect().SetAnchors({0, 0.5f}, {1, 1}); // so that there is something to scroll
    Run(0.1);
    // No time passes between these lines: after the call with 1.5 the view hasn't moved from 1
    // yet, while the event takes it to the other end, 0, at once.
    Store().NavigateToPage(StorePages::Gold, 1.5f);
    EXPECT_EQ(view.NormalizedPosition().y, 1);
    EventManager::Fire("Store_SelectPage_Gold");
    EXPECT_NEAR(view.NormalizedPosition().y, 0, 1e-3);

    auto& tab = Part(UIPanelIds::Store, "Window/Content/Tabs/Equipment").Need<Toggle>();
    SceneObject& cases = Part(UIPanelIds::Store, "Window/Content/Equipment");
    for (bool isOpen : {true, false})
    {
        TapControl(Part(UIPanelIds::Store, isOpen ? "Window/Content/Tabs/Equipment" : "Window/Content/Tabs/Counter"));
        EXPECT_EQ(tab.IsOn(), isOpen);
        EXPECT_EQ(cases.IsActiveInTree(), isOpen);
    }
    GoToCity(3);
    Store().NavigateToBriefcase(EBriefcaseTypes::Weapon);
    EXPECT_TRUE(tab.IsOn());
    EXPECT_TRUE(cases.IsActiveInTree());
    // Put at the far end first, since a view already at 1 would hide a missing scroll.
    view.SetNormalizedPosition({0, 0});
    Store().NavigateToBriefcase(EBriefcaseTypes::Gold);
    EXPECT_FALSE(cases.IsActiveInTree());
    EXPECT_EQ(view.NormalizedPosition().y, 1) << "it is scrolled to";
}

// The store lies open below, on whatever page.
TEST_F(StoreScreenTest, AnEmptyPlaceBringsItsCasesForward)
{
    GoToCity(6);
    Press(UIPanelIds::HUD, "Navigation/Store");
    TapControl(Part(UIPanelIds::Store, "Window/Content/Tabs/Equipment"));
    auto openDossier = [&]
    {
        PNL_CapoDetails::Show(UIPanelIds::Mansion_CapoDetails, Save().hiredCapos.front());
        Run(2);
    };
    openDossier();
    EXPECT_TRUE(BriefcaseService::IsUnlocked(EBriefcaseTypes::Gear));
    EXPECT_TRUE(IsOpen(UIPanelIds::Mansion_CapoDetails)) << "a padlock that springs open takes nothing from him";
    Panels().Hide(UIPanelIds::Mansion_CapoDetails);
    Run(0.5);

    for (const char* tab : {"Store", "Bundles"})
    {
        Press(UIPanelIds::HUD, Format("Navigation/{0}", tab));
        openDossier();
        // The press has to close the dossier, turn Bundles back into Store if need be, and open
        // the cases, with the same counters on top either way.
        Press(UIPanelIds::Mansion_CapoDetails, "Window/Content/Carries/Gear");
        EXPECT_FALSE(IsOpen(UIPanelIds::Mansion_CapoDetails)) << tab;
        EXPECT_EQ(Title(), "Store");
        EXPECT_TRUE(Part(UIPanelIds::Store, "Window/Content/Equipment").IsActiveInTree()) << tab;
        EXPECT_EQ(Counters(), "Mansion Capo Hard ") << "silver, as they cost, after " << tab;
    }
}

// Somebody new who was in it has an empty place, and that leads to the store.
TEST_F(StoreScreenTest, WhoeverLeavesAnOpenCaseHasEmptiedIt)
{
    GoToCity(6);
    Service::Get<InventoryService>().AddBriefcase(
        {RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Diamond)});
    Press(UIPanelIds::HUD, "Navigation/Store");
    const std::string open = "Window/Content/Counter/Goods/Row/Diamond/Open";
    Press(UIPanelIds::Store, open);
    EXPECT_TRUE(IsOpen(UIPanelIds::ItemOpening));
    Run(1);
    Save().CapoRevealQueue.clear(); // whoever is new has introduced himself
    // Jumping elsewhere closes the opening panel at once, with no run between. The case counts as
    // used up: its button goes, and what was in it flies to him shortly after.
    Store().NavigateToBriefcase(EBriefcaseTypes::Gear);
    EXPECT_FALSE(IsOpen(UIPanelIds::ItemOpening));
    EXPECT_FALSE(Part(UIPanelIds::Store, open).IsActive());
    Run(0.2);
    EXPECT_TRUE(FlyoutService::FlyoutsActive()) << "it is his";
}

// Starts each test in city 2 with the store open on Bundles, so that Order can press a heap
// straight away.
class BundlesTest : public StoreScreenTest
{
protected:
    BundlesTest()
    {
        PlatformBill::Buyer = nullptr; // he sees the bill
        GoToCity(2);
        Press(UIPanelIds::HUD, "Navigation/Bundles");
    }
    static SceneObject* Bill()
    {
        auto* bill = World::Current().Find<PlatformBill>();
        return bill ? &bill->GetObject() : nullptr;
    }
    // Returns right after the click, with the purchase still under way, so callers wait for its
    // outcome themselves. The store has to be open on Bundles, as the press goes through that
    // page.
    void Order(const std::string& heap, const char* button)
    {
        Press(UIPanelIds::Store, page + "/Open/Rest/Gold/Row/" + heap + "/Buy");
        RunUntil([] { return Bill() != nullptr; });
        Bill()->FindChild(std::string("Paper/Buttons/") + button)->Need<Button>().Click();
    }
    static std::string Note() // above everything
    {
        const auto* note = World::Current().Find<PurchaseNote>();
        return note ? note->GetObject().FindChild("Slide/Text")->Need<Label>().Text() : "";
    }

    const std::string page = "Window/Content/Bundles";
};

TEST_F(BundlesTest, EachHeapOfGoldIsBoughtByItsButtons)
{
    // Has to last for ten purchases, each heap twice. The question after it lets the manager learn
    // of the new purse.
    FillPurse(90);
    AskAgain();
    for (const std::string heap : {"Heap1", "Heap2", "Heap3", "Heap4", "Heap5"})
    {
        const std::string tile = page + "/Open/Rest/Gold/Row/" + heap;
        // The bonus goes with the first purchase of a heap only: Heap1 gives 10 and 5 more, then
        // 10.
        for (bool isFirst : {true, false})
        {
            const std::string gold = Text(UIPanelIds::Store, tile + "/Amount");
            const std::string price = Text(UIPanelIds::Store, tile + "/Buy/Row/Price/Amount");
            EXPECT_EQ(Part(UIPanelIds::Store, tile + "/Bonus").IsActive(), isFirst) << heap;
            const std::string bonus = isFirst ? Text(UIPanelIds::Store, tile + "/Bonus/Text") : "";
            // Cuts the text at its plus, which stoi reads as a sign, so "+5" becomes 5; a bonus
            // without a plus makes substr throw.
            const int extra = isFirst ? std::stoi(bonus.substr(bonus.find('+'))) : 0;
            const int purse = Service::Get<StoreManager>().Purse();
            const double before = Balance(CurrencyTypes::Hard);
            Order(heap, "Pay");
            bool flies = false;
            // Flying may begin while the bill still lies there, so having seen it once is
            // remembered; the wait ends when that has happened and the bill is gone.
            RunUntil([&] { return (flies |= FlyoutService::FlyoutsActive()) && !Bill(); });
            Run(2);
            EXPECT_EQ(Balance(CurrencyTypes::Hard) - before, std::stoi(gold) + extra) << heap;
            const int left = Service::Get<StoreManager>().Purse();
            EXPECT_EQ(PlatformStore::PriceText(purse - left), price) << heap;
            EXPECT_EQ(Text(UIPanelIds::Store, page + "/Purse/Amount"), PlatformStore::PriceText(left));
        }
    }
    EXPECT_EQ(log.Errors(), "");
}

// Whatever becomes of a purchase, he reads it, or has nothing to read.
TEST_F(BundlesTest, WhoeverWaitsForAPurchaseIsTold)
{
    const std::string jammed = "The press is jammed. If you have paid, it will arrive by itself.";
    struct
    {
        BackEnd::Fault fault;
        const char* button;
        std::string note, popup;
        int gold; // in the end
    } purchases[] = {
        {{}, "NotToday", "", "", 0},
        {{}, "Pay", "", "", 15},
        {{.seconds = 3}, "Pay", "On its way. It will arrive by itself.", "", 25},
        {{.code = "TitleDisabled"}, "Pay", "", jammed, 25},
    };
    for (const auto& [fault, button, note, popup, gold] : purchases)
    {
        BackEnd::Break("BuyItem", fault);
        Order("Heap1", button);
        // Longer than the manager waits, but shorter than the 3 seconds of the late answer, so its
        // note is still up. A refusal opens a popup instead, and a purchase that he declined or
        // got at once says nothing.
        Run(2.6);
        EXPECT_EQ(Note(), note);
        EXPECT_EQ(IsOpen(UIPanelIds::Info) ? Text(UIPanelIds::Info, "Window/Content/Text") : "", popup);
        EXPECT_TRUE(IsOpen(UIPanelIds::Store));
        Panels().Hide(UIPanelIds::Info);
        BackEnd::Mend();
        // The balance runs on through the rows: 0, then 15 with the first bonus, then 10 more that
        // come late, then still 25, since the refused order brings nothing.
        RunUntil([&] { return Balance(CurrencyTypes::Hard) == gold; });
        Run(0.1);
        EXPECT_EQ(Note(), "") << "it goes with what was on its way";
    }
}

TEST_F(BundlesTest, AtMidnightHisPurseIsFilledWhereverHeIs)
{
    auto passMidnight = [&]
    {
        const TimeSpan untilMidnight = Service::Get<TimeService>().TimeUntilMidnight();
        // Sets the clock one second before midnight and lets three pass, so that the day turns
        // while the game is running.
        Time::SetDeviceUtc(Time::DeviceUtc() + untilMidnight.ticks - TimeSpan::ticksPerSecond);
        Run(3);
    };
    const std::string purse = page + "/Purse/Amount";
    EXPECT_EQ(Text(UIPanelIds::Store, purse), "¤5.00");
    passMidnight();
    EXPECT_EQ(Text(UIPanelIds::Store, purse), "¤6.00");

    // With the store closed, no open page of it can be what notices the new day. The purse goes
    // from 2 to 3 all the same.
    Panels().GoBackFromAll();
    Run(0.5);
    FillPurse(2); // a favour costs three
    AskAgain();
    EXPECT_FALSE(IStarterPacks::Active->CanPayFor("double_income"));
    passMidnight();
    EXPECT_TRUE(IStarterPacks::Active->CanPayFor("double_income")) << "so its offer comes";
}

TEST_F(BundlesTest, WhatArrivesWhileHeReadsAnotherBillIsCountedWhenThatIsGone)
{
    BackEnd::Break("BuyItem", {.seconds = 3});
    Order("Heap1", "Pay");
    Run(2.5);
    // Pressed directly, since Order would answer the bill at once, and here it has to lie open
    // while the first gold arrives.
    Press(UIPanelIds::Store, page + "/Open/Rest/Gold/Row/Heap2/Buy");
    RunUntil([] { return Bill() && Balance(CurrencyTypes::Hard) == 15; });
    EXPECT_EQ(CurrencyService::GetSeenCurrency(CurrencyTypes::Hard), 0);
    Bill()->FindChild("Paper/Buttons/NotToday")->Need<Button>().Click();
    Run(0.5);
    EXPECT_EQ(CurrencyService::GetSeenCurrency(CurrencyTypes::Hard), 15);
}

TEST_F(BundlesTest, AsLongAsThePlatformsStoreIsSilentThePressIsJammed)
{
    // Shows the panel anew for each look, as opening it is what asks the store again.
    auto isJammed = [&](PanelID panel, const std::string& front)
    {
        Panels().Show(panel);
        Run(0.5);
        const bool isShown = Part(panel, front + "/Jammed").IsActiveInTree();
        Panels().Hide(panel);
        Run(0.5);
        return isShown;
    };
    for (const auto& [panel, front] :
         {std::pair(UIPanelIds::Store, page), std::pair(UIPanelIds::MiniStore, std::string("Window/Content"))})
    {
        BackEnd::Break("OpenStore", {.times = 100, .code = "TitleDisabled"});
        // The fixture's game has already opened the store, so a new one is started with OpenStore
        // failing.
        Start();
        RunUntil([&] { return IsInCity(); });
        Run(1);
        Store().NavigateToPage(StorePages::IAP);
        EXPECT_TRUE(isJammed(panel, front));
        BackEnd::Mend();
        EXPECT_FALSE(isJammed(panel, front)) << "it is asked again";
    }
}

// Switches that content may set up for what has been bought for good. One product is, one isn't, one is sold nowhere.
TEST_F(StoreScreenTest, ASwitchShowsThingsByWhatWasBought)
{
    Preferences::SetInt("store_manager_sock", 1);
    // By default every listed product has to be bought; with Or one is enough. A purchaseState of
    // false asks that they aren't bought, so the sock spoils the fourth row. An empty list
    // therefore passes by default, where nothing contradicts it, and fails with Or, where nothing
    // fulfils it.
    struct
    {
        const char* settings;
        bool isShown;
    } switches[] = {
        {R"("products": ["sock"])", true},
        {R"("products": ["sock", "piano"])", false},
        {R"("products": ["sock", "piano"], "processingOperator": "Or")", true},
        {R"("products": ["sock", "piano"], "purchaseState": false)", false},
        {R"("products": ["piano"], "purchaseState": false)", true},
        {R"("products": ["moon"])", true},
        {R"("products": ["moon"], "unavailableProductFlag": false)", false},
        {R"("products": [])", true},
        {R"("products": [], "processingOperator": "Or")", false},
    };
    for (const auto& [settings, isShown] : switches)
    {
        const std::string json =
            Format(R"({"ToggleForProductPurchase": {"targets": ["Thing"], {0}}, "children": {"Thing": {}}})", settings);
        const Ref<SceneObject> source =
            Templates::Build(Json::Parse(json, "switch.json", JsonStyle::Content), "Switch");
        SceneObject& made = Instantiate(*source);
        EXPECT_EQ(made.FindChild("Thing")->IsActive(), isShown) << settings;
        made.Destroy();
        source->DestroyNow();
    }
    // Taken back, so that the sock doesn't count as bought for whoever reads the preferences next.
    Preferences::SetInt("store_manager_sock", 0);
}
