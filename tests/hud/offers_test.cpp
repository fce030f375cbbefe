// The bubbles at the edge of the city and the mansion.
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/sound/sound.h"
#include "game/city/city_overview_service.h"
#include "game/framework/events/event_manager.h"
#include "game/hud/offers/hud_notifications.h"
#include "game/hud/pnl_hud.h"
#include "game/records/game_events.h"
#include "game/state/boost_service.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"

// Advertisements for everything, from the second city on
struct TestAds : IAdOffers
{
    TestAds() { Active = this; }
    std::optional<AdOfferTerms> TermsOf(OfferType offer) const override
    {
        return AdOfferTerms{.levelToStartShowing = offer == OfferType::City_IncomeBoost ? 4 : 2, .dailyLimit = 2};
    }
};

// Beside a panel it hears which advertisement the bubbles want.
class TestOfferPanel : public Component, public IWatchAdPanel
{
public:
    static void Describe(Class<TestOfferPanel>& c);
    void ShowOffer(OfferType offer, Callback<void(bool)> whenAnswered) override
    {
        told = ToText(offer);
        answer = std::move(whenAnswered);
    }

    static inline std::string told;
    static inline Callback<void(bool)> answer;
};
DESCRIBE(TestOfferPanel)
{
    c.Extends<Component>();
}

class OffersTest : public GameTest
{
protected:
    OffersTest()
    {
        RunUntil([&] { return IsInCity(); });
        for (PanelID id : {UIPanelIds::WatchAd_FreeCash, UIPanelIds::WatchAd_BoostCityIncome, UIPanelIds::FreeRoses,
                           UIPanelIds::FreeCoffee, UIPanelIds::FreeTools})
            Panels().GetPanel(id).GetObject().Add<TestOfferPanel>();
    }

    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static SceneObject& Column() { return *Panels().GetPanel(UIPanelIds::HUD).GetObject().FindChild("Offers/Column"); }
    static std::string Bubbles() // from the top
    {
        std::string names;
        for (const Ref<SceneObject>& bubble : Column().Children())
            names += bubble->IsActiveInTree() ? bubble->name + " " : "";
        return names;
    }
    // What the panel hears that opens, or sells
    std::string Tap(const std::string& bubble)
    {
        TestOfferPanel::told.clear();
        Column().FindChild(bubble)->Need<Button>().Click();
        Run(1);
        std::string told = TestOfferPanel::told;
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
        RunUntil([&] { return IsInCity() && CitySceneState::SceneActive && Save().CityData.CityIndex == city; });
        Run(3);
        Close(); // an offer may have come by itself
    }
    // In frames that are long enough for minutes
    void Wait(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += 0.2)
            Step(0.2);
    }
    // How many seconds it takes until these are there
    double WaitFor(const std::string& bubbles)
    {
        const double start = Time::Now();
        while (Bubbles() != bubbles && Time::Now() < start + 300)
            Step(0.2);
        EXPECT_EQ(Bubbles(), bubbles);
        return Time::Now() - start;
    }
};

TEST_F(OffersTest, WhatIsSoldStandsThereUntilItRuns)
{
    Run(5);
    EXPECT_EQ(Bubbles(), "");
    GoTo(1);
    EXPECT_EQ(Bubbles(), "OfflineEarnings BuildingIncome ");
    EXPECT_EQ(Tap("OfflineEarnings"), "Nights ");
    Close();
    EXPECT_EQ(Tap("BuildingIncome"), "Income ");
    EXPECT_EQ(Bubbles(), "");
    Close();
    EXPECT_EQ(Bubbles(), "OfflineEarnings BuildingIncome ");
    Panels().Show(UIPanelIds::MissionInfo); // the rest of the HUD stays as it is
    Run(0.1);
    EXPECT_EQ(Bubbles(), "");
    Panels().Hide(UIPanelIds::MissionInfo);

    Service::Get<BoostService>().AddBoost(BoostType::IAP_OfflineEarningsCap, 2, 60, 60);
    Run(1);
    EXPECT_EQ(Bubbles(), "BuildingIncome ");
    Service::Get<TimeService>().SkipTime(TimeSpan::FromMinutes(61), false);
    Run(3);
    Close();
    EXPECT_EQ(Bubbles(), "OfflineEarnings BuildingIncome ");
}

// The lesson of the third city speaks only once, whatever has happened before.
TEST_F(OffersTest, StarterPacksAreOnOfferForAWeekFromTheEventOn)
{
    GoTo(2);
    GoTo(1);
    EXPECT_EQ(Bubbles(), "OfflineEarnings BuildingIncome ");
    EventManager::Fire("ShowStarterPack_01", &Panels());
    const TimeSpan left{Save().starterPackOfferEndTime_Ticks - Service::Get<TimeService>().TimeUTC().ticks};
    EXPECT_NEAR(left.TotalMinutes(), 7 * 24 * 60, 0.1);
    Run(2);
    EXPECT_EQ(Bubbles(), "StarterPack OfflineEarnings BuildingIncome ");
    EXPECT_EQ(Tap("StarterPack"), "Basket Road Suitcase ");
    Close();
    EXPECT_EQ(Bubbles(), "StarterPack OfflineEarnings BuildingIncome ");
    Save().purchasedStarterPacks = {"starter_basket", "starter_road", "starter_suitcase"};
    Run(1);
    EXPECT_EQ(Bubbles(), "OfflineEarnings BuildingIncome ");
}

TEST_F(OffersTest, WithoutAdvertisementsNobodyOffersAny)
{
    GoTo(4);
    for (int minute = 0; minute < 10; ++minute)
    {
        Wait(60);
        EXPECT_EQ(Bubbles(), "OfflineEarnings BuildingIncome ");
    }
}

TEST_F(OffersTest, WhatAnAdvertisementBringsComesAndGoesByItselfAndOnlySoOftenADay)
{
    const std::string sold = "OfflineEarnings BuildingIncome ";
    TestAds ads;
    Sound::Capture sounds;
    GoTo(1);
    WaitFor(sold + "FreeCash ");
    for (int round = 0; round < 3; ++round)
    {
        EXPECT_NEAR(WaitFor(sold), 75, 19); // the first one may have come on his way
        EXPECT_NEAR(WaitFor(sold + "FreeCash "), 120, 31);
    }
    EXPECT_EQ(sounds.Played().back(), "BUILDING_City_FreeCash_Show");
    for (int taps = 1; taps <= 2; ++taps)
    {
        EXPECT_EQ(Tap("FreeCash"), "City_FreeCash");
        EXPECT_EQ(Save().HUDOffersSeenToday_FreeCash, taps);
        TestOfferPanel::answer(false);
        TestOfferPanel::answer(false); // panels say so twice
        Close();
        EXPECT_EQ(Bubbles(), sold);
        if (taps == 1)
            EXPECT_GT(WaitFor(sold + "FreeCash "), 88);
    }
    Wait(200);
    EXPECT_EQ(Bubbles(), sold);
    auto& time = Service::Get<TimeService>(); // in the second city, too
    time.SkipTime(time.TimeUntilMidnight(), false);
    Run(1);
    EXPECT_EQ(Bubbles(), sold + "FreeCash ");
}

TEST_F(OffersTest, MoreIncomeStaysUntilTheDaysLimitAndWhileItRuns)
{
    TestAds ads;
    GoTo(3);
    Wait(10);
    for (int taps = 1; taps <= 2; ++taps)
    {
        EXPECT_NE(Bubbles().find("IncomeBoost"), std::string::npos);
        EXPECT_EQ(Tap("IncomeBoost"), "City_IncomeBoost");
        EXPECT_EQ(Save().HUDOffersSeenToday_IncomeBoost, taps);
        Close();
    }
    EXPECT_EQ(Bubbles().find("IncomeBoost"), std::string::npos);
    Service::Get<BoostService>().AddBoost(BoostType::CityIncome, 2, 60, 60);
    Run(2);
    EXPECT_NE(Bubbles().find("IncomeBoost"), std::string::npos);
}

TEST_F(OffersTest, InTheMansionThePresentsOfItsRoomsTakeTurns)
{
    const std::string sold = "OfflineEarnings BuildingIncome ";
    TestAds ads;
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
        const std::string bubble = Bubbles().substr(sold.size());
        offers += Tap(bubble.substr(0, bubble.size() - 1)) + " ";
        TestOfferPanel::answer(true);
        Close();
        EXPECT_EQ(Bubbles(), sold);
        Wait(151);
    }
    for (const char* offer : {"Mansion_FreeRoses ", "Mansion_FreeCoffee ", "Mansion_FreeComponents "})
        EXPECT_NE(offers.find(offer), std::string::npos) << offers;

    Panels().GetPanel<PNL_HUD>().NavigationHud().UI_NavigateToCity();
    RunUntil([] { return CitySceneState::SceneActive; });
    EXPECT_EQ(Bubbles(), sold) << "they stay at home";
}
