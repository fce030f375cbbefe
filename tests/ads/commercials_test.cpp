/*
 * Plays commercials in the running game through AdService and watches the panel, the gold and the
 * daily counts; the last part drives AdManager alone with a fake service. CommercialAdapter::Fault
 * chooses how a commercial goes wrong and is shared by the whole program, so it has to be put
 * back. The tests move time with Run, and its seconds are tuned to the length of a commercial.
 * City, purchases and counts are written straight into the save data to set up a case.
 */
#include "engine/scene/settings_assets.h"
#include "engine/sound/sound_player.h"
#include "game/ads/ad_service.h"
#include "game/ads/commercial.h"
#include "game/ads/commercial_adapter.h"
#include "game/ads/panels/pnl_commercial.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "tests/program/full_purse.h"
#include "tests/program/game_test.h"

#include <set>

static constexpr PlacementId place = PlacementId::CITY_FREE_CASH;

// Commercials in the running game: each pays five gold.
class CommercialTest : public GameTest
{
protected:
    CommercialTest()
    {
        // The gold is noted only when the city is there and a commercial is ready, as TimesPaid
        // measures from it.
        RunUntil([&] { return IsInCity() && Ads().IsRewardedVideoReady(); });
        gold = CurrencyService::HardCurrency();
    }
    // The fault is static and would otherwise reach the next test, also when an ASSERT ends this
    // one early.
    ~CommercialTest() override { CommercialAdapter::Fault = CommercialFault::None; }

    static AdService& Ads() { return Service::Get<AdService>(); }
    static PNL_Commercial& Screen() { return Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Commercial>(); }
    // A closed panel isn't enough: a leftover wish not to be disturbed or something still open at
    // the Doorman would hold the player up too.
    static bool CanGoOn()
    {
        return Screen().IsPanelClosed() && !DoNotDisturb::IsWished() && !Doorman::IsAnythingOpen();
    }

    void Watch()
    {
        Ads().ShowRewardedVideo(
            "Test", place,
            [] { Service::Get<RewardService>().Pay(RewardBundles::Money(CurrencyTypes::Hard, 5), {.name = "Test"}); });
    }
    // Ten gold more than at the start gives 2. It holds only while nothing else in the test gives
    // or takes gold.
    int TimesPaid() const { return int(CurrencyService::HardCurrency() - gold) / 5; }

    double gold;
};

TEST_F(CommercialTest, WhoHasWatchedIsPaidOnce)
{
    Watch();
    Run(4);
    EXPECT_TRUE(Screen().IsOpen());
    const std::int64_t now = Time::DeviceUtc();
    // The device's clock jumps five minutes without any input, as during a long look at the
    // screen; the player must still count as present. It is set back so that the rest runs on
    // normal time.
    Time::SetDeviceUtc(now + TimeSpan::FromMinutes(5).ticks);
    EXPECT_TRUE(program->IsPlayerThere()) << "he looks on";
    Time::SetDeviceUtc(now);
    Watch(); // a second one takes nothing away from the first
    // At 7.9 seconds nothing is paid yet; at 8.7 the screen is gone and the gold is there.
    Run(3.9);
    EXPECT_EQ(TimesPaid(), 0);
    Run(0.8);
    EXPECT_TRUE(CanGoOn());
    EXPECT_EQ(TimesPaid(), 1);
    EXPECT_EQ(Ads().DailyRewardedVideoWatchCount(place), 1);
    // Leaves time for a second payment, which would come if the second Watch had been queued.
    Run(3);
    EXPECT_EQ(TimesPaid(), 1);
}

TEST_F(CommercialTest, NothingOfTheCityIsHeardThroughTheCurtain)
{
    // Volume is kept by category, so each sound named below stands for its whole category: 0 is
    // silent, 1 is full.
    auto volumeOf = [](const char* item) { return SoundPlayer::Current().hushed[Sound::Find(item)->category].level; };
    Watch();
    Run(2);
    for (const char* item : {"Music_City", "AMB_City_Rain", "Car_Stopping", "CURRENCY_Ready_To_Receive"})
        EXPECT_EQ(volumeOf(item), 0) << item;
    EXPECT_EQ(volumeOf("AD_Stamp"), 1);
    RunUntil([] { return CanGoOn(); });
    Run(2);
    EXPECT_EQ(volumeOf("Car_Stopping"), 1);
}

// Wherever the game is killed, he has both the present and today's count, or neither.
TEST_F(CommercialTest, PresentAndCountAreSavedTogether)
{
    // Gives the kills a saved state from before the commercial to fall back to.
    SaveGameService::SaveGame();
    Run(1);
    Watch();
    RunUntil([&] { return !Screen().IsOpen(); });
    Run(0.45);
    // The lambda compares gold and count: 0 with 0 and 1 with 1 pass, while 1 with 0 would mean
    // that just one of them was saved. It returns true once the payment is in the save.
    const int paid = KillAtEachFrame(
        [&]
        {
            EXPECT_EQ(TimesPaid(), Ads().DailyRewardedVideoWatchCount(place));
            return TimesPaid() == 1;
        });
    EXPECT_LT(paid, 8);
}

// Whatever becomes of one, a second later the player goes on, and can watch the next.
TEST_F(CommercialTest, NothingHangs)
{
    struct Case
    {
        const char* what;
        CommercialFault fault;
        double leavesAfter; // 0: he waits
        bool isPaid;
    };
    // Leaving early and a commercial that breaks off pay nothing. One that pays late or doesn't
    // end by itself still pays, as the player has done his part.
    for (const Case& c : std::initializer_list<Case>{{"he leaves at once", CommercialFault::None, 0.05, false},
                                                     {"he leaves", CommercialFault::None, 5, false},
                                                     {"there is none", CommercialFault::Missing, 0, false},
                                                     {"it doesn't begin", CommercialFault::FailsBefore, 0, false},
                                                     {"it stops", CommercialFault::FailsAfter, 0, false},
                                                     {"it pays late", CommercialFault::PaysLate, 0, true},
                                                     {"it doesn't end", CommercialFault::NeverEnds, 0, true}})
    {
        SCOPED_TRACE(c.what);
        // Each case begins with an empty daily count and its own starting gold, so an earlier
        // payment can't be taken for this one's.
        SaveGameService::SaveData().RewardedVideoDailyWatchCounts.clear();
        gold = CurrencyService::HardCurrency();
        CommercialAdapter::Fault = c.fault;
        Watch();
        Run(c.leavesAfter);
        if (c.leavesAfter > 0)
        {
            ASSERT_TRUE(Screen().IsOpen());
            Service::Get<DunmarrowUIPanelService>().GoBackFromAll();
            Run(1);
            EXPECT_TRUE(CanGoOn());
        }
        // A commercial that fails before it begins must let go within a second. The others get
        // 10.5, longer than a whole one, which also shows that nobody who left is paid afterwards.
        Run(c.fault == CommercialFault::FailsBefore ? 1 : 10.5);
        EXPECT_TRUE(CanGoOn());
        // The bool compares as a number: true expects exactly one payment, false none.
        EXPECT_EQ(TimesPaid(), c.isPaid);
        CommercialAdapter::Fault = CommercialFault::None;
        // This first answer doesn't matter; what counts is that one is ready 1.1 seconds later.
        Ads().IsRewardedVideoReady();
        Run(1.1);
        EXPECT_TRUE(Ads().IsRewardedVideoReady());
    }
}

// What one player has watched pays no other.
TEST_F(CommercialTest, TheLoginEndsIt)
{
    // Paying late leaves a gap between the closing of the screen and the payment, so the login can
    // be tried on both sides of the closing.
    CommercialAdapter::Fault = CommercialFault::PaysLate;
    for (const bool isWatched : {false, true})
    {
        SCOPED_TRACE(isWatched);
        RunUntil([] { return Ads().IsRewardedVideoReady(); });
        Watch();
        Run(3);
        ASSERT_TRUE(Screen().IsOpen());
        // In the second round the commercial is over but not yet paid, which the next check
        // confirms.
        if (isWatched)
            RunUntil([] { return Screen().IsPanelClosed(); });
        EXPECT_EQ(TimesPaid(), 0);
        EventManager::Fire(BootBackToLoginEvent{}, std::string("test"));
        Run(1);
        EXPECT_TRUE(Screen().IsPanelClosed());
        RunUntil([&] { return IsInCity(); });
        // Time for a payment left over from before the login to turn up; neither gold nor count
        // may have changed.
        Run(2);
        EXPECT_TRUE(CanGoOn());
        EXPECT_EQ(TimesPaid(), 0);
        EXPECT_EQ(Ads().DailyRewardedVideoWatchCount(place), 0);
    }
}

TEST_F(CommercialTest, AfterTheLoginNobodyGoesOnWhereAnInterstitialWouldHaveLed)
{
    int calls = 0;
    SaveGameService::SaveData().CityData.CityIndex = 2;
    // Interstitials are off in normal play, and without this the callback would come at once.
    Ads().ToggleInterstitialAds();
    IInterstitials::Show(PlacementId::CITY_COMPLETE, [&] { ++calls; });
    // The city matters when the interstitial is asked for; the one just requested still opens.
    SaveGameService::SaveData().CityData.CityIndex = 0;
    Run(3);
    ASSERT_TRUE(Screen().IsOpen());
    EventManager::Fire(BootBackToLoginEvent{}, std::string("test"));
    Run(1);
    RunUntil([&] { return IsInCity(); });
    EXPECT_TRUE(CanGoOn());
    // The callback would continue something from before the login, so it is dropped and not merely
    // delayed.
    EXPECT_EQ(calls, 0);
}

TEST_F(CommercialTest, EachPlaceHasItsOwnDailyLimit)
{
    SaveGameService::SaveData().IAP_FreeRewardedAds = true; // paid at once, within the same limits
    for (int i = 0; i < 5; ++i)
        Watch();
    EXPECT_EQ(TimesPaid(), 3);
    // Nothing was shown, so no time of a last commercial is noted.
    EXPECT_EQ(SaveGameService::SaveData().lastRewardedAdTimeStamp, 0);
    EXPECT_TRUE(Ads().HasRewardedVideoLimitBeenReached(place));
    EXPECT_FALSE(Ads().HasRewardedVideoLimitBeenReached(PlacementId::EQUIPMENT_CASE_GEAR));
    // A place without a limit gives no value, which is different from a limit of 0.
    EXPECT_EQ(Ads().TryGetRewardedVideoLimit(PlacementId::CITY_COMPLETE), std::nullopt);

    // A new day needs no city of its own, and a clock that is set back keeps nobody waiting.
    auto& time = Service::Get<TimeService>();
    // First on to midnight, then three days back. Both times the count is 0 again and one more is
    // paid: 3 + 1 + 1 = 5.
    for (TimeSpan skip : {time.TimeUntilMidnight(), TimeSpan::FromHours(-3 * 24)})
    {
        time.SkipTime(skip, false);
        Run(0.1);
        EXPECT_EQ(Ads().DailyRewardedVideoWatchCount(place), 0);
        Watch();
    }
    EXPECT_EQ(TimesPaid(), 5);
}

TEST_F(CommercialTest, FromTheFourthCityOnHeCanBuyHisWayOutOnceADay)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    const PanelID offer = UIPanelIds::Offer_NoAds;
    // Sets the city just for the request and then puts it back. Indices start at 0, so watch(3)
    // asks from the fourth city.
    auto watch = [&](int city)
    {
        SaveGameService::SaveData().CityData.CityIndex = city;
        Watch();
        SaveGameService::SaveData().CityData.CityIndex = 0;
        Run(0.5);
    };
    watch(3);
    EXPECT_TRUE(Screen().IsOpen() && !panels.PanelIsActive(offer)) << "his purse isn't enough for that";
    Run(10);
    // Lasts to the end of the test, so from here on money is no reason to leave the offer out.
    const FullPurse purse;
    watch(2);
    EXPECT_TRUE(Screen().IsOpen() && !panels.PanelIsActive(offer));
    Run(10);
    // Two are already counted today and two more follow; with a limit of three the last would be
    // refused.
    SaveGameService::SaveData().RewardedVideoDailyWatchCounts.clear();
    watch(3);
    EXPECT_TRUE(!Screen().IsOpen() && panels.PanelIsActive(offer));
    Watch(); // a second fast tap
    // Declining the offer leads on to the commercial that was asked for.
    panels.GoBackFromAll();
    Run(0.8);
    EXPECT_TRUE(Screen().IsOpen() && !panels.PanelIsActive(offer));
    Run(10);
    // Same city and same purse, but the offer has been made today, so the commercial comes
    // straight away.
    watch(3);
    EXPECT_TRUE(Screen().IsOpen());
    Run(10);
    // One with the small purse, one from the third city, one after the declined offer and one
    // after that.
    EXPECT_EQ(TimesPaid(), 4);

    // Forgets that the offer was shown today, so that it can come once more.
    SaveGameService::SaveData().PopupLastShownTimes.clear();
    SaveGameService::SaveData().RewardedVideoDailyWatchCounts.clear();
    watch(3);
    SaveGameService::SaveData().IAP_FreeRewardedAds = true; // he has bought it there, and closes nothing
    Run(0.8);
    // The purchase closes the offer by itself, and the request that was waiting is paid without a
    // commercial: the fifth payment.
    EXPECT_FALSE(Screen().IsOpen() || panels.PanelIsActive(offer));
    EXPECT_EQ(TimesPaid(), 5);
}

// Whoever asks for an interstitial waits for it: he is called back once, whatever happens.
TEST_F(CommercialTest, InterstitialsAlwaysCallBackOnce)
{
    int calls = 0;
    auto show = [&] { IInterstitials::Show(PlacementId::CITY_COMPLETE, [&] { ++calls; }); };
    SaveGameService::SaveData().CityData.CityIndex = 2;
    show();
    EXPECT_EQ(calls, 1); // in normal play nobody sees any
    Ads().ToggleInterstitialAds();
    for (CommercialFault fault : {CommercialFault::None, CommercialFault::FailsBefore, CommercialFault::FailsAfter,
                                  CommercialFault::NeverEnds, CommercialFault::Missing})
    {
        SCOPED_TRACE(ToText(fault));
        // Takes away the pause between two interstitials, which would otherwise refuse the next
        // round.
        SettingsAssets::Get<AdsOverrides>()->SetAdBufferPeriod(AdType::Interstitial, 0);
        Ads().IsRewardedVideoReady();
        Run(1.1);
        CommercialAdapter::Fault = fault;
        calls = 0;
        show();
        // With nothing to show the callback comes at once, so 1 is expected; in the other cases
        // the commercial is still running, so 0.
        EXPECT_EQ(calls, fault == CommercialFault::Missing);
        show(); // beside the first one
        // Longer than a whole commercial. Two requests were made, so two calls are right, even
        // when the first one fails or doesn't end.
        Run(10.5);
        EXPECT_EQ(calls, 2);
        EXPECT_TRUE(CanGoOn());
        CommercialAdapter::Fault = CommercialFault::None;
    }
    // Without a pause in the way, the immediate callback below comes from the purchase.
    SettingsAssets::Get<AdsOverrides>()->SetAdBufferPeriod(AdType::Interstitial, 0);
    SaveGameService::SaveData().IAP_NoInterstitials = true;
    calls = 0;
    show();
    EXPECT_EQ(calls, 1) << "he has paid for seeing none";
    EXPECT_TRUE(Screen().IsPanelClosed());
    SaveGameService::SaveData().CityData.CityIndex = 0;
}

TEST_F(CommercialTest, NoneComesAgainBeforeAllOthers)
{
    std::vector<std::string> shown;
    for (int i = 0; i < 24; ++i)
    {
        shown.push_back(Programme::Next().picture);
        // The window holds the last eight pictures or, early on, as many as there are: three at i
        // = 2, eight from i = 7. A set as large as the window means that none repeats.
        const auto round = std::span(shown).last(std::min(shown.size(), size_t(8)));
        EXPECT_EQ(std::set(round.begin(), round.end()).size(), round.size()) << i;
        if (i == 11)
        {
            SaveGameService::SaveGame();
            Run(0.5);
            // Starts the game again from its save after twelve pictures. At i = 14 the window
            // covers 7 to 14 and so reaches across the restart: the order has to be saved too.
            StartFrom(KeepSave());
        }
    }
}

// The manager alone

class TestAds final : public IAdService
{
public:
    std::string Name() const override { return "TestAds"; }
    bool Initialise() override { return starts; }
    void Shutdown() override { ++shutdowns; }
    bool IsAdSupported(AdType type) const override { return type != AdType::Offerwall; }
    bool IsAdAvailable(AdType, const std::string&) const override { return isLoaded; }
    // Counts the request and succeeds, as the raised number isn't zero.
    bool LoadAd(AdType, const std::string&) override { return ++loads; }
    // Accepts the show but reports nothing; the tests send the events themselves through
    // OnAdEvent.
    bool ShowAd(AdType, const std::string&) override { return true; }
    void HideBanner() override {}
    AsyncResult<AdReward> GetAdRewardAsync(AdType) override { return {}; }

    bool starts = true;
    bool isLoaded = true;
    int loads = 0;
    int shutdowns = 0;
};

class AdManagerTest : public testing::Test
{
protected:
    AdManagerTest() { manager.SetupAdServices({ads}); }
    // The settings are cached for the whole program, so switches set in one test would still hold
    // in the next.
    ~AdManagerTest() override { SettingsAssets::ClearCache(); }

    // Plays a whole show in the order opened, closed, ended. Without these events the manager
    // would take it as still running and refuse the next one.
    bool ShowInterstitial()
    {
        if (!manager.ShowAd(AdType::Interstitial))
            return false;
        for (AdEventType event : {AdEventType::AdOpened, AdEventType::AdClosed, AdEventType::AdEnded})
            ads->OnAdEvent(event, AdType::Interstitial, "");
        return true;
    }

    // The order of the members counts: the manager is made in the world, so loop and world come
    // first.
    FrameLoop loop;
    World world;
    Log::Capture log;
    AdManager& manager = world.NewObject("Ads").Add<AdManager>();
    Ref<TestAds> ads = New<TestAds>();
};

TEST_F(AdManagerTest, KindsPauseAndCanBeSwitchedOff)
{
    EXPECT_TRUE(ShowInterstitial());
    // The pause lies between 89 and 91 seconds: refused after the first, allowed after two more.
    loop.Run(89);
    EXPECT_FALSE(ShowInterstitial());
    loop.Run(2);
    EXPECT_TRUE(ShowInterstitial());

    manager.SetBufferPeriod(AdType::Interstitial, 300, false);
    manager.SetBufferPeriod(AdType::Interstitial, 10, true); // a shorter wait replaces no longer one
    // The 300 seconds have outlasted the 10: still refused after 299, allowed after 301.
    loop.Run(299);
    EXPECT_FALSE(ShowInterstitial());
    loop.Run(2);
    EXPECT_TRUE(ShowInterstitial());

    const auto overrides = SettingsAssets::Get<AdsOverrides>();
    EXPECT_TRUE(manager.IsAdAvailable(AdType::RewardedVideo));
    // Switches both kinds off through one mask; the next line brings back the interstitial alone.
    overrides->SetAdEnabledState(AdType::RewardedVideo | AdType::Interstitial, false);
    overrides->SetAdEnabledState(AdType::Interstitial, true);
    EXPECT_FALSE(manager.IsAdAvailable(AdType::RewardedVideo));
    EXPECT_TRUE(manager.IsAdAvailable(AdType::Interstitial));

    // Availability is asked for one kind at a time; a mask of two gets false and an error in the
    // log.
    EXPECT_FALSE(manager.IsAdAvailable(AdType::RewardedVideo | AdType::Interstitial));
    EXPECT_EQ(log.Count(Severity::Error), 3); // two refused shows, and the mask
}

TEST_F(AdManagerTest, AServiceThatFailsClosesAll)
{
    // Services can't be set up over running ones: that throws, and CloseAdServices has to come
    // first.
    EXPECT_THROW(manager.SetupAdServices({New<TestAds>()}), InvalidOperationError);
    manager.CloseAdServices();
    EXPECT_EQ(ads->shutdowns, 1);
    Ref<TestAds> broken = New<TestAds>();
    broken->starts = false;
    // The first service starts and the second one refuses, so the first is shut down again: its
    // second shutdown after the one above. Nothing stays half set up, and a later attempt may
    // succeed.
    EXPECT_FALSE(manager.SetupAdServices({ads, broken}));
    EXPECT_EQ(ads->shutdowns, 2);
    EXPECT_FALSE(manager.IsSetup() || manager.AreAdsReady() || manager.IsAdAvailable(AdType::Banner));
    EXPECT_TRUE(manager.SetupAdServices({ads}));
}

TEST_F(AdManagerTest, ARefusalLeavesTheRunningOneAlone)
{
    int rewards = 0;
    const AdEventDel pay = [&](AdType, const std::string&) { ++rewards; };
    // The handler belongs to this show. Both refused requests below come without one and must not
    // replace it, or the reward would be lost.
    EXPECT_TRUE(manager.ShowAd(AdType::RewardedVideo, {{AdEventType::AdReward, pay}}));
    EXPECT_FALSE(manager.ShowAd(AdType::RewardedVideo));
    EXPECT_FALSE(manager.ShowAd(AdType::Interstitial));
    ads->OnAdEvent(AdEventType::AdReward, AdType::RewardedVideo, "");
    EXPECT_EQ(rewards, 1);
    EXPECT_TRUE(manager.SetBannerState(true)); // a banner is no show
    // Asking for the state that already holds is refused.
    EXPECT_FALSE(manager.SetBannerState(true));
    EXPECT_TRUE(manager.SetBannerState(false));
}

TEST_F(AdManagerTest, WhoSaysNoKeepsItAway)
{
    const AdManager::TestAdUsabilityFunc no = [](AdType, const std::string& placement) { return placement != "Bath"; };
    // One test that returns false is enough to keep a placement from playing. Removal takes the
    // same function, which is why it is kept in a variable.
    manager.AddUsabilityTest(no);
    EXPECT_FALSE(manager.CanPlayAd(AdType::RewardedVideo, "Bath"));
    EXPECT_TRUE(manager.CanPlayAd(AdType::RewardedVideo, "Hall"));
    manager.RemoveUsabilityTest(no);
    EXPECT_TRUE(manager.CanPlayAd(AdType::RewardedVideo, "Bath"));
}
