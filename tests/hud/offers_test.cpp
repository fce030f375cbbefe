// The bubbles at the edge of the city and the mansion.
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "engine/sound/sound.h"
#include "game/city/city_overview_service.h"
#include "game/framework/events/event_manager.h"
#include "game/hud/offers/hud_notifications.h"
#include "game/hud/pnl_hud.h"
#include "game/state/ad_service_settings.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "game/store/iap_product.h"
#include "tests/program/game_test.h"

// Deals with two kinds of bubbles: those that sell something and stand until it runs, and those
// for an advertisement, most of which come and go. The tests read them as one string of names from
// the scene tree, so their order on the screen is part of the comparison.
class OffersTest : public GameTest
{
protected:
    OffersTest()
    {
        RunUntil([&] { return IsInCity(); });
    }

    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static SceneObject& Column() { return *Panels().GetPanel(UIPanelIds::HUD).GetObject().FindChild("Offers/Column"); }
    // Each name has a space behind it, the last one too, so expected strings must end with one.
    static std::string Bubbles() // from the top
    {
        std::string names;
        for (const Ref<SceneObject>& bubble : Column().Children())
            names += bubble->IsActiveInTree() ? bubble->name + " " : "";
        return names;
    }
    // Cuts from "FreeCash" on: "BuildingIncome FreeCash " becomes "BuildingIncome ". Without that
    // name find gives npos, and the whole list stays.
    static std::string Sold() // without what a commercial brings
    {
        const std::string all = Bubbles();
        return all.substr(0, all.find("FreeCash"));
    }
    // The panel that opens, or what it sells
    std::string Tap(const std::string& bubble)
    {
        Column().FindChild(bubble)->Need<Button>().Click();
        Run(1);
        std::string told;
        for (PanelID ad : {UIPanelIds::WatchAd_FreeCash, UIPanelIds::WatchAd_BoostCityIncome, UIPanelIds::FreeRoses,
                           UIPanelIds::FreeCoffee, UIPanelIds::FreeTools})
            if (Panels().PanelIsActive(ad))
                told += ToText(ad);
        // Both offer panels are searched, open or not; in a closed one nothing is active in the
        // tree, so it adds nothing.
        for (PanelID offer : {UIPanelIds::Offer_StarterPack, UIPanelIds::Offer_MiscPack})
            for (const auto& thing : Panels().GetPanel(offer).GetObject().FindChild("Window/Content/Open")->Children())
                told += thing->IsActiveInTree() ? thing->name + " " : "";
        return told;
    }
    void Close()
    {
        Panels().GoBackFromAll();
        Run(0.5);
    }
    void GoTo(int city)
    {
        Service::Get<CityOverviewService>().SetCity(city);
        // IsInCity alone may still hold for the city he leaves, so the scene and the index in the
        // save are asked as well. The index counts from 0: GoTo(1) leads to the second city.
        RunUntil([&] { return IsInCity() && CitySceneState::SceneActive && Save().CityData.CityIndex == city; });
        Run(3);
        Close(); // an offer may have come by itself
    }
    // In frames that are long enough for minutes
    void Wait(double seconds)
    {
        // Wait(200) takes about 1000 steps.
        for (double passed = 0; passed < seconds; passed += 0.2)
            Step(0.2);
    }
    // How many seconds it takes until these are there
    double WaitFor(const std::string& bubbles)
    {
        const double start = Time::Now();
        // Gives up after 300 seconds, so a bubble that doesn't come fails the test instead of
        // blocking it. The whole list has to match, and the result is exact to one step of 0.2
        // seconds.
        while (Bubbles() != bubbles && Time::Now() < start + 300)
            Step(0.2);
        EXPECT_EQ(Bubbles(), bubbles);
        return Time::Now() - start;
    }
};

TEST_F(OffersTest, WhatIsSoldStandsThereUntilItRuns)
{
    Run(5);
    EXPECT_EQ(Sold(), "");
    GoTo(1);
    EXPECT_EQ(Sold(), "OfflineEarnings BuildingIncome ");
    EXPECT_EQ(Tap("OfflineEarnings"), "Nights ");
    Close();
    EXPECT_EQ(Tap("BuildingIncome"), "Income ");
    EXPECT_EQ(Sold(), "");
    Close();
    EXPECT_EQ(Sold(), "OfflineEarnings BuildingIncome ");
    Panels().Show(UIPanelIds::MissionInfo); // the rest of the HUD stays as it is
    Run(0.1);
    EXPECT_EQ(Sold(), "");
    Panels().Hide(UIPanelIds::MissionInfo);

    Service::Get<BoostService>().AddBoost(BoostType::IAP_OfflineEarningsCap, 2, 60, 60);
    Run(1);
    EXPECT_EQ(Sold(), "BuildingIncome ");
    // One minute more than the boost lasts, so its bubble has to come back.
    Service::Get<TimeService>().SkipTime(TimeSpan::FromMinutes(61), false);
    Run(3);
    Close();
    EXPECT_EQ(Sold(), "OfflineEarnings BuildingIncome ");
}

// The lesson of the third city speaks only once, whatever has happened before.
TEST_F(OffersTest, StarterPacksAreOnOfferForAWeekFromTheEventOn)
{
    GoTo(2);
    GoTo(1);
    EXPECT_EQ(Sold(), "OfflineEarnings BuildingIncome ");
    EventManager::Fire("ShowStarterPack_01", &Panels());
    const TimeSpan left{Save().starterPackOfferEndTime_Ticks - Service::Get<TimeService>().TimeUTC().ticks};
    EXPECT_NEAR(left.TotalMinutes(), 7 * 24 * 60, 0.1);
    Run(2);
    EXPECT_EQ(Sold(), "StarterPack OfflineEarnings BuildingIncome ");
    EXPECT_EQ(Tap("StarterPack"), "Basket Road Suitcase ");
    Close();
    EXPECT_EQ(Sold(), "StarterPack OfflineEarnings BuildingIncome ");

    // The time of the bubble follows the settings even after the event: with 0.01 minutes, or 0.6
    // seconds, it is already over, and with the usual value the bubble returns. The asset is
    // shared, so the value has to be put back.
    float& minutes = SettingsAssets::Get<AdServiceSettings>()->starterPack.Duration;
    const float usual = std::exchange(minutes, 0.01f);
    Run(1);
    EXPECT_EQ(Sold(), "OfflineEarnings BuildingIncome ") << "the bubble goes, the store still has them";
    EXPECT_TRUE(IStarterPacks::Active->StarterPackAvailable());
    minutes = usual;
    Run(1);
    EXPECT_EQ(Sold(), "StarterPack OfflineEarnings BuildingIncome ");
    Save().purchasedStarterPacks = {"starter_basket", "starter_road", "starter_suitcase"};
    Run(1);
    EXPECT_EQ(Sold(), "OfflineEarnings BuildingIncome ");

    // One pack gets 60 minutes and the others 30, and the offer has to last the full 60. It also
    // begins again although all packs were bought before.
    for (const ProductRef& product : SettingsAssets::Get<ProductCatalogue>()->products)
        product->rewardBundle.limitedTime_Minutes = product->generalProductId == "starter_road" ? 60 : 30;
    EventManager::Fire("ShowStarterPack_01", &Panels());
    const TimeSpan newTime{Save().starterPackOfferEndTime_Ticks - Service::Get<TimeService>().TimeUTC().ticks};
    EXPECT_NEAR(newTime.TotalMinutes(), 60, 0.1) << "the packs say for how long";
}

TEST_F(OffersTest, WhatAnAdvertisementBringsComesAndGoesByItselfAndOnlySoOftenADay)
{
    const std::string sold = "OfflineEarnings BuildingIncome ";
    Sound::Capture sounds;
    GoTo(1);
    WaitFor(sold + "FreeCash ");
    for (int round = 0; round < 3; ++round)
    {
        // The bubble may stand for 56 to 94 seconds and stay away for 89 to 151. Other waits build
        // on these limits: the 88 and the 200 below, and the 151 in the mansion. Change them
        // together.
        EXPECT_NEAR(WaitFor(sold), 75, 19); // the first one may have come on his way
        EXPECT_NEAR(WaitFor(sold + "FreeCash "), 120, 31);
    }
    EXPECT_EQ(sounds.Played().back(), "BUILDING_City_FreeCash_Show");
    // Four looks are more than the three videos that use up a day below, so opening the panel
    // without watching can't be what is counted.
    for (int looks = 1; looks <= 4; ++looks) // which use nothing up
    {
        EXPECT_EQ(Tap("FreeCash"), "Notifications/WatchAd_FreeCash");
        Close();
        EXPECT_EQ(Bubbles(), sold);
        EXPECT_GT(WaitFor(sold + "FreeCash "), 88);
    }
    Save().RewardedVideoDailyWatchCounts[PlacementId::CITY_FREE_CASH] = 3;
    // Longer than the longest pause of 151 seconds, so it is the count that keeps the bubble away,
    // not chance.
    Wait(200);
    EXPECT_EQ(Bubbles(), sold);
    auto& time = Service::Get<TimeService>(); // in the second city, too
    // Midnight clears the count, and the bubble is back within a second.
    time.SkipTime(time.TimeUntilMidnight(), false);
    Run(1);
    EXPECT_EQ(Bubbles(), sold + "FreeCash ");
}

TEST_F(OffersTest, MoreIncomeStaysWhateverHeHasWatched)
{
    GoTo(3);
    Wait(10);
    // Five looks are one more than the count of four set below; neither may take this bubble away.
    for (int looks = 1; looks <= 5; ++looks)
    {
        EXPECT_NE(Bubbles().find("IncomeBoost"), std::string::npos);
        EXPECT_EQ(Tap("IncomeBoost"), "Notifications/WatchAd_BoostCityIncome");
        Close();
    }
    while (Bubbles().find("FreeCash") == std::string::npos)
        Step(0.2);
    Tap("IncomeBoost");
    Close();
    EXPECT_NE(Bubbles().find("FreeCash"), std::string::npos) << "it has its own time";
    Save().RewardedVideoDailyWatchCounts[PlacementId::CITY_INCOME_BOOST] = 4;
    Run(2);
    ASSERT_NE(Bubbles().find("IncomeBoost"), std::string::npos);
    Tap("IncomeBoost");
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 1000);
    Run(0.5); // no double click
    Panels()
        .GetPanel(UIPanelIds::WatchAd_BoostCityIncome)
        .GetObject()
        .FindChild("Window/Content/Fill")
        ->Need<Button>()
        .Click();
    EXPECT_TRUE(Service::Get<BoostService>().IsBoostActive(BoostType::CityIncome)) << "gold buys it, too";
}

TEST_F(OffersTest, InTheMansionThePresentsOfItsRoomsTakeTurns)
{
    const std::string sold = "OfflineEarnings BuildingIncome ";
    GoTo(4);
    Save().hudEnabled = true;
    Panels().GetPanel<PNL_HUD>().NavigationHud().UI_NavigateToMansion();
    RunUntil([] { return MansionSceneState::SceneActive; });
    Run(3);
    EXPECT_EQ(Bubbles(), sold) << "he has no rooms yet";
    Save().mansionRooms[MansionRoomType::Armory].level = 1;
    Run(1);
    EXPECT_EQ(Bubbles(), sold + "FreeComponents ");
    for (MansionRoomType room : {MansionRoomType::Garden, MansionRoomType::Library})
        Save().mansionRooms[room].level = 1;
    std::string offers;
    for (int turn = 0; turn < 3; ++turn)
    {
        // What follows the two sold bubbles is the present, for example "FreeComponents "; the
        // last character is dropped because Tap wants the bare name. There is one at each turn:
        // the first was checked above, and ASSERT_NE ends the test if no other follows.
        const std::string bubble = Bubbles().substr(sold.size());
        offers += Tap(bubble.substr(0, bubble.size() - 1)) + " ";
        Close();
        EXPECT_EQ(Bubbles(), sold);
        const double closed = Time::Now();
        while (Bubbles() == sold && Time::Now() < closed + 151)
            Step(0.2);
        ASSERT_NE(Bubbles(), sold);
    }
    // Three turns for three rooms: each offer has to turn up, in whatever order.
    for (const char* offer : {"Popups/FreeRoses ", "Popups/FreeCoffee ", "Popups/FreeTools "})
        EXPECT_NE(offers.find(offer), std::string::npos) << offers;

    Panels().GetPanel<PNL_HUD>().NavigationHud().UI_NavigateToCity();
    RunUntil([] { return CitySceneState::SceneActive; });
    EXPECT_EQ(Bubbles(), sold) << "they stay at home";
}
