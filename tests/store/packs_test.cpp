// Packs and favours, as somebody buys them who has to press a button for everything.
#include "engine/core/content.h"
#include "engine/ui/image.h"
#include "game/family/people/capo_service.h"
#include "game/state/boost_service.h"
#include "game/state/time_service.h"
#include "game/store/store_offers.h"
#include "tests/store/store_screen_test.h"

// These tests press the real buttons of the store, its popups and the sheet with a pack's
// contents, and then open everything that arrives. Packs come one after the other in the large
// place of the page, while favours lie below them and run for a time. Offers end by the clock, so
// time is skipped between the steps. Most tests go to a city first, fill the purse and go back to
// the page before they look at it, as a purchase leaves other panels lying over it.
class PacksTest : public StoreScreenTest
{
protected:
    static constexpr const char* page = "Window/Content/Bundles/Open/";
    static constexpr const char* popup = "Window/Content/Open/";

    static bool IsSeen(PanelID panel, const std::string& path) { return Part(panel, path).IsActiveInTree(); }

    // He pays, and looks at what has come, whoever introduces himself.
    void Pay(PanelID panel, const std::string& path)
    {
        // Emptied before the press, or the wait would end at once with what came from the previous
        // purchase.
        arrived.clear();
        Press(panel, path);
        RunUntil([&] { return !arrived.empty(); });
        Run(2);
        LookAtAll();
    }
    void LookAtAll()
    {
        // Runs through all 900 frames without stopping early, since one reveal can be followed by
        // another. A newcomer lies over the reveal, so he is hidden first, and Claim is pressed
        // only when he is gone and the button can be seen.
        for (int frame = 0; frame < 900; ++frame)
        {
            if (IsOpen(UIPanelIds::Mansion_NewCapo))
                Panels().Hide(UIPanelIds::Mansion_NewCapo);
            for (PanelID reveal : {UIPanelIds::ItemOpening, UIPanelIds::ItemOpening_Equipment})
                if (IsOpen(reveal) && !IsOpen(UIPanelIds::Mansion_NewCapo) && IsSeen(reveal, "Stage/Claim"))
                    Part(reveal, "Stage/Claim").Need<Button>().Click();
            Step();
        }
    }
    void OpenBundles()
    {
        Panels().GoBackFromAll();
        Run(0.5);
        Press(UIPanelIds::HUD, "Navigation/Bundles");
    }
    void FillPurse()
    {
        // Takes the place of the inherited one, which is called by its full name where a test
        // wants another sum. Asking again lets the store learn what he can pay now.
        StoreTest::FillPurse(30);
        AskAgain();
    }
    void PassTime(double hours) { Service::Get<TimeService>().SkipTime(TimeSpan::FromHours(hours), false); }

    // Which pack has the large place
    static std::string LargePlace()
    {
        // The names are joined, so two packs shown at once give a text that equals neither, and
        // the comparison fails. Rest is the part with the favours and doesn't count.
        std::string names;
        for (const Ref<SceneObject>& child : Part(UIPanelIds::Store, "Window/Content/Bundles/Open").Children())
            if (child->name != "Rest" && child->IsActiveInTree())
                names += child->name;
        return names;
    }
    // Looks before it reads, because the brackets alone would add an entry to the save.
    static int Cards(const std::string& capo) { return Save().CapoCards.contains(capo) ? Save().CapoCards[capo] : 0; }
};

TEST_F(PacksTest, EachPackIsShownFirstThenPaidAndThenHis)
{
    GoToCity(3);
    OpenBundles();
    EXPECT_EQ(LargePlace(), "") << "closed up";
    EventManager::Fire("ShowStarterPack_01");

    // Each row has the pack, the one that moves up after it, and its gold. The gold is compared
    // with the balance just before, so what the earlier packs brought doesn't matter.
    for (const auto& [name, next, gold] :
         {std::tuple("Basket", "Road", 50), std::tuple("Road", "Suitcase", 20), std::tuple("Suitcase", "", 100)})
    {
        FillPurse();
        OpenBundles();
        EXPECT_EQ(LargePlace(), name);
        const double before = Balance(CurrencyTypes::Hard);
        Press(UIPanelIds::Store, page + std::string(name) + "/Buy");
        // Buy on the page only opens the sheet with the contents. The purse is still full here,
        // and the money goes with the second button.
        EXPECT_EQ(Manager().Purse(), 30) << "he only looks";
        Pay(UIPanelIds::PackContents, "Window/Content/Buy");
        EXPECT_EQ(Balance(CurrencyTypes::Hard) - before, gold) << name;
        OpenBundles();
        EXPECT_EQ(LargePlace(), next);
    }
    // Cards can already have been used to bring him into the family, and then they are no longer
    // counted. Having him is therefore worth 20, so 0 cards with him and 20 cards without him both
    // pass.
    EXPECT_GE(Cards("CapoData_019") + 20 * !!Service::Get<CapoService>().GetCapoOfCharacter("CapoData_019"), 20);
    EXPECT_TRUE(Save().briefcases.empty()) << "those of the packs have been opened";
    EXPECT_EQ(Save().starterPackOfferEndTime_Ticks, 0) << "the third one ends the offer";

    GoToCity(6);
    FillPurse();
    OpenBundles();
    EXPECT_EQ(LargePlace(), "City1");
    // This time the tile itself is pressed and not its Buy button; it leads to the same sheet.
    Press(UIPanelIds::Store, page + std::string("City1"));
    Pay(UIPanelIds::PackContents, "Window/Content/Buy");
    OpenBundles();
    EXPECT_EQ(LargePlace(), "");
    EXPECT_EQ(Save().IAP_PurchasedCityPacks, std::vector<std::string>{"city_pack_01"});
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(PacksTest, TheirPopupShowsAllThatAreLeftUntilTheirWeekIsOver)
{
    GoToCity(3);
    FillPurse();
    EventManager::Fire("ShowStarterPack_01");
    OpenBundles();
    Press(UIPanelIds::Store, page + std::string("Basket"));
    for (const char* pack : {"Basket", "Road", "Suitcase"})
        EXPECT_TRUE(IsSeen(UIPanelIds::Offer_StarterPack, popup + std::string(pack))) << pack;
    // The platform now refuses the payment. The popup must stay open, with the packs still there
    // for the purchases that follow.
    pays = false;
    Press(UIPanelIds::Offer_StarterPack, popup + std::string("Road/Buy"));
    Press(UIPanelIds::PackContents, "Window/Content/Buy");
    Run(1);
    EXPECT_TRUE(IsOpen(UIPanelIds::Offer_StarterPack)) << "whoever doesn't pay is where he was";
    pays = true;
    auto bubble = [] { return Part(UIPanelIds::HUD, "Offers/Column/StarterPack/Thing").Need<Image>().PictureName(); };
    // The picture is that of the pack that comes next, seen on the bubble in the city after the
    // purchase. The last row has none: nothing is left, so the loop ends before it looks for a
    // bubble or a tile.
    for (const auto& [pack, nextPicture] :
         {std::pair("Basket", "S_Icn_Briefcase_03"), {"Road", "S_Icn_Briefcase_04"}, {"Suitcase", ""}})
    {
        Press(UIPanelIds::Offer_StarterPack, popup + std::string(pack) + "/Buy");
        Press(UIPanelIds::PackContents, "Window/Content/Buy");
        // Which of the two reveals opens depends on what lies in the pack, so either will do. By
        // then the popup has to be gone.
        RunUntil([] { return IsOpen(UIPanelIds::ItemOpening) || IsOpen(UIPanelIds::ItemOpening_Equipment); });
        EXPECT_FALSE(IsOpen(UIPanelIds::Offer_StarterPack)) << "it would lie over the case";
        LookAtAll();
        FillPurse();
        Panels().GoBackFromAll();
        Run(2);
        if (!*nextPicture)
            break;
        EXPECT_EQ(bubble(), nextPicture);
        OpenBundles();
        Press(UIPanelIds::Store, Format("{0}{1}", page, LargePlace()));
    }
    EXPECT_TRUE(StoreOffers::StarterPacks().empty());

    EventManager::Fire("ShowStarterPack_01");
    // One hour before the week is over the offer still stands. The 1.1 hours below bring it to
    // 168.1 of 168, and both open panels have to close by themselves.
    PassTime(7 * 24 - 1);
    OpenBundles();
    EXPECT_EQ(LargePlace(), "Basket");
    Press(UIPanelIds::Store, page + std::string("Basket"));
    Press(UIPanelIds::Offer_StarterPack, popup + std::string("Basket"));
    EXPECT_TRUE(IsOpen(UIPanelIds::PackContents));
    PassTime(1.1);
    Run(1);
    EXPECT_FALSE(IsOpen(UIPanelIds::PackContents) || IsOpen(UIPanelIds::Offer_StarterPack));
    EXPECT_EQ(LargePlace(), "") << "before his eyes";
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(PacksTest, APackThatHeCanPaySinceMidnightIsNoLongerGrey)
{
    GoToCity(3);
    // The inherited purse with 4, not the 30 of this class, since that would pay for the pack and
    // nothing would be grey.
    StoreTest::FillPurse(4);
    AskAgain();
    EventManager::Fire("ShowStarterPack_01");
    Panels().Show(UIPanelIds::Offer_StarterPack);
    Run(0.5);
    Press(UIPanelIds::Offer_StarterPack, popup + std::string("Basket"));
    // Both buttons are fetched once and asked again after midnight, while their panels stay open.
    // So it is the same buttons that have to change, without anybody opening the panels anew.
    const Control& onTile = Part(UIPanelIds::Offer_StarterPack, popup + std::string("Basket/Buy")).Need<Control>();
    const Control& onSheet = Part(UIPanelIds::PackContents, "Window/Content/Buy").Need<Control>();
    EXPECT_TRUE(onTile.IsGrey() && onSheet.IsGrey());
    Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::ticksPerDay);
    Run(1);
    EXPECT_FALSE(onTile.IsGrey() || onSheet.IsGrey());
}

TEST_F(PacksTest, AFavourRunsForItsTimeAndIsThenOnSaleAgain)
{
    GoToCity(3);
    struct
    {
        const char* name;
        BoostType boost;
        double amount, hours;
    } favours[] = {{"Income", BoostType::IAP_BuildingIncome, 2, 24},
                   {"Nights", BoostType::IAP_OfflineEarningsCap, 4, 7 * 24}};
    // The amount is the factor of the boost, 2 for income and 4 for the cap on offline earnings,
    // and the hours are how long it runs.
    for (const auto& [name, boost, amount, hours] : favours)
    {
        const std::string tile = Format("{0}Rest/Favours/{1}", page, name);
        auto& boosts = Service::Get<BoostService>();
        FillPurse();
        OpenBundles();
        Press(UIPanelIds::Store, tile + "/Buy");
        Pay(UIPanelIds::Offer_MiscPack, Format("{0}{1}/Favour/Buy", popup, name));
        EXPECT_FALSE(IsOpen(UIPanelIds::Offer_MiscPack));
        BoostService::BoostRef running;
        EXPECT_TRUE(boosts.IsBoostActive(boost, running));
        EXPECT_EQ(running->Amount(Service::Get<TimeService>().TimeUTC()), amount);
        OpenBundles();
        // While the favour runs, a clock stands where the button was, so it can't be bought a
        // second time on top.
        EXPECT_TRUE(IsSeen(UIPanelIds::Store, tile + "/Clock") && !IsSeen(UIPanelIds::Store, tile + "/Buy")) << name;
        // Just before and just after the end: for the income that is 23.9 hours and then 24.1. The
        // boost must still run at the first, and the button must be back at the second.
        PassTime(hours - 0.1);
        EXPECT_TRUE(boosts.IsBoostActive(boost)) << name;
        PassTime(0.2);
        Run(0.1);
        EXPECT_TRUE(IsSeen(UIPanelIds::Store, tile + "/Buy") && !IsSeen(UIPanelIds::Store, tile + "/Clock")) << name;
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(PacksTest, RewardsWithoutCommercialsAreSoldOnce)
{
    const std::string tile = page + std::string("Rest/Favours/Commercials");
    GoToCity(3);
    FillPurse();
    OpenBundles();
    Press(UIPanelIds::Store, tile + "/Buy");
    EXPECT_TRUE(IsOpen(UIPanelIds::Offer_NoAds));
    // Leaves without buying. The purchase then goes through the popup opened directly, so both
    // ways to it are walked.
    Panels().GoBackFromAll();
    Run(0.5);

    Panels().Show(UIPanelIds::Offer_NoAds);
    Run(0.5);
    Pay(UIPanelIds::Offer_NoAds, popup + std::string("Favour/Buy"));
    EXPECT_TRUE(Save().IAP_FreeRewardedAds);
    EXPECT_FALSE(IsOpen(UIPanelIds::Offer_NoAds)) << "it closes by itself";
    OpenBundles();
    EXPECT_FALSE(IsSeen(UIPanelIds::Store, tile));
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(PacksTest, AnOfferThatOpensByItselfIsGoneWithItsCrossAndTheNextOneWaits)
{
    // Lets some minutes pass, clears the screen and reports a change of city, which is the moment
    // when an offer may open by itself. Gives back which one did.
    auto come = [&](double minutesLater)
    {
        PassTime(minutesLater / 60);
        Panels().GoBackFromAll();
        EventManager::Fire("OnCityChanged");
        Run(2);
        return IsOpen(UIPanelIds::Offer_StarterPack) ? "packs" : IsOpen(UIPanelIds::Offer_MiscPack) ? "favour" : "";
    };
    GoToCity(3);
    // All days of both calendars count as taken, so that no present opens in the place of an
    // offer. Done before Start, which brings the game up again with presents switched on.
    Save().loginRewards_FirstWeekClaimed.resize(7);
    Save().loginRewards_Claimed.resize(28);
    getsPresents = true;
    Start();
    Enter();
    EventManager::Fire("ShowStarterPack_01");
    EXPECT_STREQ(come(30), "packs");
    Press(UIPanelIds::Offer_StarterPack, "Window/Close");
    Run(2);
    EXPECT_FALSE(IsOpen(UIPanelIds::Offer_StarterPack) || IsOpen(UIPanelIds::Offer_MiscPack));
    // Ten minutes after the first offer is too early for another. With 11 more it is 21, and then
    // the favour comes and not the packs again.
    EXPECT_STREQ(come(10), "");
    EXPECT_STREQ(come(11), "favour");
    // The platform's store now fails to open for as long as the test lasts. Thirty minutes would
    // be long enough for an offer, so only the closed store can keep it away.
    BackEnd::Break("OpenStore", {.times = 100, .code = "TitleDisabled"});
    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_STREQ(come(30), "") << "nobody could buy it";
}

TEST_F(PacksTest, ALessonOfTheThirdCityBeginsTheirWeekOnce)
{
    GoToCity(3);
    // Marks every lesson as finished except the one that begins the offer, so that it is the only
    // one left to run. A lesson can be finished under either of two ids, and both are entered.
    for (const auto& file : std::filesystem::directory_iterator("content/tutorials"))
        if (const std::string name = file.path().filename(); name != "3_02_offer.json")
            for (const char* guid : {"guid", "again"})
                Save().CompletedFtueGuids.push_back(Content::ReadJson("tutorials/" + name)[guid].AsText());
    EXPECT_FALSE(IStarterPacks::Active->StarterPackAvailable());
    // Saved before the restart, so that the new program finds the lessons finished. The bypass is
    // lifted only now, as lessons wouldn't run with it.
    SaveGameService::SaveGame();
    Run(0.5);
    TutorialState::BypassFTUE = false;
    Start();
    Enter();
    RunUntil([] { return IStarterPacks::Active->StarterPackAvailable(); });
    const ProductRef basket = Product("starter_basket");
    EXPECT_NEAR(StoreOffers::SecondsLeft(*basket), 7 * 86400, 60);

    Run(1);
    // Skipped time isn't kept over a restart, so the week is still nearly whole. That the end
    // hasn't moved also shows that the lesson didn't begin the week again.
    PassTime(24);
    Start();
    Enter();
    Run(5);
    EXPECT_NEAR(StoreOffers::SecondsLeft(*basket), 7 * 86400, 60) << "the skip has ended with the program";
    // An end a year too late, as a clock that was wrong would leave it. After the restart no more
    // than a week, 604800 seconds, may be left.
    Save().starterPackOfferEndTime_Ticks += TimeSpan::FromHours(24 * 365).ticks;
    Start();
    Enter();
    EXPECT_LE(StoreOffers::SecondsLeft(*basket), 7 * 86400) << "the clock was ahead";
}
