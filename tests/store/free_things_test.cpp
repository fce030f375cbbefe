/*
 * Plays through the ways to get something for a commercial or for nothing: golden cars in the
 * street, the free case, the packs of equipment and the offer wall. Tests press buttons by their
 * path, let the game run and then look at balances, waiting cases and the save. The fixture brings
 * the cars on demand and puts the shared ad settings back afterwards. Several tests go on pressing
 * until a button refuses, or break the commercial or the server on purpose, to show that limits
 * hold and that rewards come exactly once.
 */
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "engine/ui/toggle.h"
#include "game/ads/ad_service.h"
#include "game/ads/commercial_adapter.h"
#include "game/ads/panels/pnl_commercial.h"
#include "game/city/panels/pnl_watch_ad_rewarded_traffic.h"
#include "game/city/roads/traffic_offer.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/helpers/collections.h"
#include "game/server/back_end.h"
#include "game/state/time_service.h"
#include "game/store/free_case.h"
#include "game/store/offerwall_service.h"
#include "tests/store/store_screen_test.h"

// What commercials bring in the street and in the store, by buttons alone.
class FreeThingsTest : public StoreScreenTest
{
protected:
    // Not a plain query: it lets the game run for 1.2 seconds, so timers move on with each call.
    bool CanPress(PanelID panel, const std::string& path)
    {
        // The result isn't used; what counts is whether the button can be pressed after the wait.
        Service::Get<AdService>().IsRewardedVideoReady();
        Run(1.2); // the next one is being loaded
        const SceneObject& button = Part(panel, path);
        return button.IsActiveInTree() && button.Need<Button>().IsInteractable();
    }
    // Needs a commercial that really opens. Where commercials are waived, tests use Press instead.
    void Watch(PanelID panel, const std::string& path)
    {
        Press(panel, path);
        const auto& screen = Panels().GetPanel<PNL_Commercial>();
        EXPECT_TRUE(screen.IsOpen());
        RunUntil([&] { return screen.IsPanelClosed(); });
        // Leaves a few frames for the reward to arrive after the screen has closed.
        Run(0.2);
    }
    // Looks at what was in the case, and whoever is new.
    void CloseCase()
    {
        EXPECT_TRUE(IsOpen(UIPanelIds::ItemOpening) || IsOpen(UIPanelIds::ItemOpening_Equipment));
        // Screens follow one another and their number depends on what was in the case, so this
        // goes on for a fixed 40 * 0.2 = 8 seconds instead of waiting for a particular one.
        for (int i = 0; i < 40; ++i)
        {
            for (PanelID id : {UIPanelIds::ItemOpening, UIPanelIds::ItemOpening_Equipment})
                if (IsOpen(id))
                    Panels().GetPanel(id).GetObject().Need<Button>().Click();
            for (PanelID id :
                 {UIPanelIds::Mansion_NewCapo, UIPanelIds::EquipmentLevelUp, UIPanelIds::EquipmentLevelInfo})
                if (IsOpen(id))
                    Panels().Hide(id);
            Run(0.2);
        }
    }
    static int OpenedFrom(EBriefcaseTypes type) { return UvUtils::GetOrDefault(Save().EquipmentCaseOpenedItems, type); }

    static std::vector<UI_RewardedTrafficCar*> Cars()
    {
        return World::Current().FindObject("Widgets")->FindAll<UI_RewardedTrafficCar>();
    }
    void WaitForCar() // another one
    {
        const size_t before = Cars().size();
        // While no new car is there, each check makes the next one due at once. When it has come,
        // the wait goes on until its bubble shows, since only then can it be tapped.
        RunUntil(
            [&]
            {
                if (Cars().size() > before)
                    return Cars().back()->GetObject().FindChild("Bubble")->IsActive();
                Save().nextRewardedTrafficCarTime = 0;
                return false;
            });
    }
    // Brings exactly this, and is tapped.
    void TapCarWith(const AdServiceSettings::AdRewardSettings& reward)
    {
        // With a single reward in the list the car has no choice. The list stays like this until
        // the destructor restores it.
        SettingsAssets::Get<AdServiceSettings>()->trafficRewards = {reward};
        WaitForCar();
        Cars().back()->UI_ShowOffer();
        Run(0.5);
    }
    ~FreeThingsTest() override { SettingsAssets::Get<AdServiceSettings>()->trafficRewards = rewards; }

    // Copied when the fixture is built, before a test can change the list, so the destructor has
    // the original to put back.
    const std::vector<AdServiceSettings::AdRewardSettings> rewards =
        SettingsAssets::Get<AdServiceSettings>()->trafficRewards;
};

TEST_F(FreeThingsTest, FourGoldenCarsADayBringWhatTheyPromise)
{
    using enum AdRewardType;
    const PanelID panel = UIPanelIds::WatchAd_RewardedTraffic;
    const std::string watch = "Window/Content/Buttons/Watch", twice = "Window/Content/Buttons/Twice";
    // The income per minute is read once, up front, as the measure for the cash reward below.
    const double income = Service::Get<CityOverviewService>().CurrencyPerMinute_NonZero();
    GoToCity(2);
    Set(CurrencyTypes::Hard, 50);

    // Minutes are always of cash.
    TapCarWith({.RewardType = Currency,
                .CurrencyType = CurrencyTypes::Capo,
                .PayoutType = CashPayoutType::MinutesOfIncome,
                .MinutesOfIncome = 120,
                .DoubleCost = 8});
    // Cash earned while waiting for the car would blur the result, so it is cleared just before
    // the reward is taken.
    Set(CurrencyTypes::Soft, 0);
    EXPECT_EQ(Text(panel, twice + "/Row/Price/Amount"), "8");
    Press(panel, twice);
    EXPECT_EQ(Balance(CurrencyTypes::Hard), 42);
    // The offer names another currency but pays cash: 120 minutes, doubled for 8 gold, make 240
    // minutes of income. The tolerance leaves room for what comes in meanwhile.
    EXPECT_NEAR(Balance(CurrencyTypes::Soft), 240 * income, 1);

    TapCarWith({.RewardType = Currency, .CurrencyType = CurrencyTypes::Hard, .CurrencyAmount = 10});
    EXPECT_FALSE(CanPress(panel, twice)) << "gold for gold";
    EXPECT_EQ(Text(panel, "Window/Content/Amount"), "+10");
    Watch(panel, watch);
    // 42 gold were left after the first car, and the commercial adds the plain 10.
    EXPECT_EQ(Balance(CurrencyTypes::Hard), 52);

    TapCarWith({.BriefcaseType = EBriefcaseType::Silver});
    Press(panel, twice);
    // No price was set for this offer, so the default of 30 applies: 52 - 30 = 22, for two cases
    // instead of one.
    EXPECT_EQ(Balance(CurrencyTypes::Hard), 22);
    EXPECT_EQ(CaseReveal::Waiting(EBriefcaseType::Silver).size(), 2u);

    TapCarWith({.BriefcaseType = EBriefcaseType::Gold});
    EXPECT_TRUE(CanPress(panel, watch));
    Watch(panel, watch);
    EXPECT_EQ(CaseReveal::Waiting(EBriefcaseType::Gold).size(), 1u);

    EXPECT_FALSE(IsOpen(panel));
    // Makes the next car due at once, so only the daily limit can keep it away. Two offers were
    // paid for and two were watched, and both kinds count towards the four.
    Save().nextRewardedTrafficCarTime = 0;
    Run(5);
    EXPECT_TRUE(Cars().empty()) << "he has had all of today";
    EXPECT_EQ(log.Errors(), "");
}

// Another car that comes changes nothing, nor does one that has gone.
TEST_F(FreeThingsTest, EachGoldenCarKeepsItsOffer)
{
    const PanelID panel = UIPanelIds::WatchAd_RewardedTraffic;
    GoToCity(2);
    TapCarWith({.RewardType = AdRewardType::Currency, .CurrencyType = CurrencyTypes::Hard, .CurrencyAmount = 10});
    // Changes the settings while the first offer is open, so the second car brings a case. Had the
    // panel read the settings or the newest car again, it would no longer show the gold.
    SettingsAssets::Get<AdServiceSettings>()->trafficRewards = {{.BriefcaseType = EBriefcaseType::Gold}};
    WaitForCar();
    RunUntil([] { return Cars().size() == 1; });
    EXPECT_EQ(Text(panel, "Window/Content/Amount"), "+10");
    const double gold = Balance(CurrencyTypes::Hard);
    Watch(panel, "Window/Content/Buttons/Watch");
    EXPECT_EQ(Balance(CurrencyTypes::Hard), gold + 10);
    EXPECT_TRUE(CaseReveal::Waiting().empty());
}

// He has watched, and pays gold while he waits for it.
TEST_F(FreeThingsTest, WhoeverTakesAGoldenCarsOfferInBothWaysGetsBoth)
{
    const PanelID panel = UIPanelIds::WatchAd_RewardedTraffic;
    GoToCity(2);
    Set(CurrencyTypes::Hard, 50);
    TapCarWith({.BriefcaseType = EBriefcaseType::Gold});
    // The commercial ends, but its reward is held back, which leaves the offer open for the second
    // button.
    CommercialAdapter::Fault = CommercialFault::PaysLate;
    Press(panel, "Window/Content/Buttons/Watch");
    RunUntil([] { return Panels().GetPanel<PNL_Commercial>().IsPanelClosed(); });
    Press(panel, "Window/Content/Buttons/Twice");
    Run(1);
    // The fault is static and has to be cleared for the tests that follow.
    CommercialAdapter::Fault = CommercialFault::None;
    // Two cases for the gold and one for the commercial that paid late. Both ways count as
    // watched, so two of the day's offers are used up.
    EXPECT_EQ(CaseReveal::Waiting().size(), 3u);
    EXPECT_EQ(AdService::DailyRewardedVideoWatchCount(PlacementId::CITY_REWARDED_TRAFFIC), 2);
}

TEST_F(FreeThingsTest, WhatIsMissingToAHundredGoesToTheMostProbable)
{
    // The probabilities add up to 60. The first reward reaches up to 20, the second to 50 and the
    // third to 60, each bound included; the 40 that are missing go to the second, the most
    // probable, so 61 and 100 give it again.
    std::vector<TrafficOffer::Reward> few{{.CurrencyAmount = 1, .Probability = 20},
                                          {.CurrencyAmount = 2, .Probability = 30},
                                          {.CurrencyAmount = 3, .Probability = 10}};
    std::string picked;
    for (float percent : {0.f, 20.f, 21.f, 50.f, 60.f, 61.f, 100.f})
        picked += ToText(TrafficOffer::Pick(few, percent).CurrencyAmount);
    EXPECT_EQ(picked, "1122322");
}

TEST_F(FreeThingsTest, AFreeCaseIsDueEveryEightHoursAndThreeMoreCostACommercial)
{
    const std::string tile = "Window/Content/Counter/Goods/Row/Silver", badge = "Navigation/Store/Badge/Mark";
    // Taken while the store is still closed and looked at throughout, so it shows whether the mark
    // changes in place.
    const SceneObject& mark = Part(UIPanelIds::Store, tile + "/Badge");
    GoToCity(2);
    EXPECT_TRUE(Part(UIPanelIds::HUD, badge).IsActive());
    Press(UIPanelIds::HUD, "Navigation/Store");
    EXPECT_TRUE(mark.IsActive());
    EXPECT_EQ(Text(UIPanelIds::Store, tile + "/Badge/Text"), "1");
    Press(UIPanelIds::Store, tile + "/Free/Free");
    CloseCase();
    EXPECT_EQ(OpenedFrom(EBriefcaseTypes::Leather), 1);
    EXPECT_FALSE(Part(UIPanelIds::HUD, badge).IsActive());
    EXPECT_FALSE(mark.IsActive());
    EXPECT_NEAR(FreeCase::TimeLeft().TotalMinutes(), 480, 1);

    Press(UIPanelIds::Store, tile); // its page has the same button
    const std::string watch = "Window/Content/Way/Watch";
    // Starts at 1 for the free case opened above. The bound of 10 is there so that a missing limit
    // fails the test instead of keeping it going for ever.
    int opened = 1;
    for (; opened < 10 && CanPress(UIPanelIds::TimedAdProduct, watch); ++opened)
    {
        Watch(UIPanelIds::TimedAdProduct, watch);
        CloseCase();
    }
    EXPECT_EQ(opened, 4);
    // Cases got this way are opened on the spot, so all four are counted and none is left waiting.
    EXPECT_EQ(OpenedFrom(EBriefcaseTypes::Leather), 4);
    EXPECT_TRUE(CaseReveal::Waiting().empty());
    // The commercials neither shorten the eight hours nor start them again; the wider tolerance
    // covers the time spent watching.
    EXPECT_NEAR(FreeCase::TimeLeft().TotalMinutes(), 480, 3);

    // The clock was a year ahead when the last one was opened.
    Save().timedAdProducts.front().time += 365 * TimeSpan::ticksPerDay;
    // The stored time lies a year in the future, yet the wait is eight hours and not a year. It
    // must also run down from there: if it were merely capped at 480 minutes, the case wouldn't be
    // due after the next skip.
    Service::Get<TimeService>().SkipTime(TimeSpan::FromHours(1), false);
    EXPECT_NEAR(FreeCase::TimeLeft().TotalMinutes(), 480, 1);
    Service::Get<TimeService>().SkipTime(TimeSpan::FromHours(8), false);
    EXPECT_TRUE(FreeCase::IsDue());

    // He has been looking all the time.
    Run(0.1);
    EXPECT_TRUE(mark.IsActive());
    // The badge adds what is free now to what already waits, so one of each makes 2.
    Service::Get<InventoryService>().AddBriefcase({RewardService::GetShootoutReward_BriefCase(EBriefcaseType::Silver)});
    Run(0.1);
    EXPECT_EQ(Text(UIPanelIds::Store, tile + "/Badge/Text"), "2") << "beside one that waits";

    Press(UIPanelIds::TimedAdProduct, "Window/Content/Way/Free"); // its page has stayed after the commercials
    EXPECT_FALSE(IsOpen(UIPanelIds::TimedAdProduct));
    CloseCase();
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(FreeThingsTest, EachCaseOfEquipmentGivesThreeThingsADayForCommercials)
{
    GoToCity(8);
    // With this, pressing the button gives the reward without a commercial, so there is no screen
    // to wait for and Press is used in place of Watch.
    Save().IAP_FreeRewardedAds = true;
    Press(UIPanelIds::HUD, "Navigation/Store");
    Part(UIPanelIds::Store, "Window/Content/Tabs/Equipment").Need<Toggle>().OnClick({});
    Run(2);
    for (EBriefcaseTypes type : BriefcaseService::EquipmentCases)
    {
        // Names the kind of case in every failure below, since the same checks run for each of
        // them.
        SCOPED_TRACE(ToText(type));
        const std::string tile = Format("Window/Content/Equipment/Row/{0}/Open/", type);
        EXPECT_EQ(Text(UIPanelIds::Store, tile + "Watch/Free/Text"), "1 free");
        EXPECT_FALSE(CanPress(UIPanelIds::Store, tile + "Watch")) << "the first pack is free";
        Press(UIPanelIds::Store, tile + "Large");
        CloseCase();
        // Read after the large pack, so that the comparison at the end covers just the three that
        // were watched for and shows that they cost no coins.
        const double coins = Balance(CurrencyTypes::Mansion);
        int watched = 0;
        for (; watched < 10 && CanPress(UIPanelIds::Store, tile + "Watch"); ++watched)
        {
            Press(UIPanelIds::Store, tile + "Watch");
            CloseCase();
        }
        EXPECT_EQ(watched, 3);
        // Ten things from the large pack and one for each of the three commercials.
        EXPECT_EQ(OpenedFrom(type), 10 + 3);
        EXPECT_EQ(Balance(CurrencyTypes::Mansion), coins);
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(FreeThingsTest, GoldOfTheOfferWallWaitsInTheSaveUntilHeTakesIt)
{
    auto overrides = SettingsAssets::Get<AdsOverrides>();
    const std::string wall = "Window/Content/Counter/Goods/OfferWall";
    GoToCity(2);
    Press(UIPanelIds::HUD, "Navigation/Store");
    EXPECT_FALSE(Part(UIPanelIds::Store, wall).IsActive()) << "nobody sees it";
    Press(UIPanelIds::Store, "Window/Close");

    // These settings are shared with other tests, so the wall is switched off again at the end.
    overrides->SetAdEnabledState(AdType::Offerwall, true);
    Press(UIPanelIds::HUD, "Navigation/Store");
    const double gold = Balance(CurrencyTypes::Hard);
    EXPECT_TRUE(CanPress(UIPanelIds::Store, wall + "/Watch"));
    Watch(UIPanelIds::Store, wall + "/Watch");
    Run(0.5);
    // The five coins are written to the save first, and the balance stays as it was until the
    // player claims them. The queue is emptied in the same step.
    EXPECT_EQ(Save().Offerwall_Rewards_Queue, 5);
    EXPECT_EQ(Balance(CurrencyTypes::Hard), gold);
    EXPECT_TRUE(IsOpen(UIPanelIds::ClaimReward));
    GoPastGreeting();
    Run(0.5);
    EXPECT_EQ(Save().Offerwall_Rewards_Queue, 0);
    EXPECT_EQ(Balance(CurrencyTypes::Hard), gold + 5);

    Service::Get<OfferwallService>().RequestRewards(); // what he has had, he has had
    Run(0.5);
    EXPECT_EQ(Save().Offerwall_Rewards_Queue, 0);

    // Whether the wall doesn't hear of the next one, or isn't heard, it is asked again when he comes back.
    for (const BackEnd::Fault& fault :
         {BackEnd::Fault{.code = "ServiceUnavailable"}, BackEnd::Fault{.losesAnswer = true}})
    {
        const double before = Balance(CurrencyTypes::Hard);
        EXPECT_TRUE(CanPress(UIPanelIds::Store, wall + "/Watch"));
        BackEnd::Break("CountCoins", fault);
        Watch(UIPanelIds::Store, wall + "/Watch");
        // Time enough for an attempt to fail. The queue is still empty, so the coins can't have
        // come before the store is opened again.
        Run(6);
        EXPECT_EQ(Save().Offerwall_Rewards_Queue, 0);
        Press(UIPanelIds::Store, "Window/Close");
        Run(0.5);
        Press(UIPanelIds::HUD, "Navigation/Store");
        Run(0.5);
        EXPECT_TRUE(IsOpen(UIPanelIds::ClaimReward));
        GoPastGreeting();
        Run(0.5);
        // Exactly five more: the repeated request neither loses the coins nor pays them twice.
        EXPECT_EQ(Balance(CurrencyTypes::Hard), before + 5);
    }
    overrides->SetAdEnabledState(AdType::Offerwall, false);
}
