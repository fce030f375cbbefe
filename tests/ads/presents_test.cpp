// Whoever presses the purple buttons until they say no gets what each of them has promised.
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/ads/btn_watch_ad.h"
#include "game/ads/panels/pnl_commercial.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/hud/panels/pnl_watch_ad_boost.h"
#include "game/mansion/operation_service.h"
#include "game/shootout/panels/pnl_post_combat_results.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"

// A player in the fifth city, with a business and a new mansion.
class PresentsTest : public GameTest
{
protected:
    // Brings the game into the state that the tests of this class start from. The order matters:
    // the city has to be changed before the first building of the current city is looked up,
    // because CurrentCitySettings follows the change.
    PresentsTest()
    {
        RunUntil([&] { return IsInCity(); });
        City().SetCity(4);
        // Right after SetCity he is still in the old city, so a single wait for IsInCity would end
        // at once. The game has to be seen leaving before its arrival counts.
        RunUntil([&] { return !IsInCity(); });
        RunUntil([&] { return IsInCity(); });
        const int business = City().CurrentCitySettings().Buildings.front().Guid;
        // An owned building gives the city an income. Several amounts below are multiples of
        // CurrencyPerMinute, and one test divides by it, so it must not be zero.
        City().cityData().BuildingData[business] = BuildingData(business, 30, BuildingStates::Owned);
        for (MansionRoomType room : {MansionRoomType::Garden, MansionRoomType::Library, MansionRoomType::Armory})
            Save().mansionRooms[room].level = 1;
        while (CapoService::NumHiredCapos() < 4)
            Service::Get<CapoService>().HireCapo(Service::Get<CapoService>().MakeCapo(Rarity::Common));
        Save().SetPopupLastShownTime(ToText(UIPanelIds::Offer_NoAds), Service::Get<TimeService>().TimeUTC());
        Run(2);
    }

    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static double Balance(CurrencyTypes type) { return Service::Get<CurrencyService>().GetCurrency(type); }
    // The panel and the path have to exist, since both results are used without a check. The part
    // itself may be inactive, as "For" and "Claim" are at times in the tests below.
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Panels().GetPanel(panel).GetObject().FindChild(path);
    }

    // False when the button doesn't let him.
    bool Watch(SceneObject& button)
    {
        Run(1.5); // until the next film is there
        // Click goes straight to the button, so whether a finger could get there has to be asked
        // first. A refusal leaves everything as it was, apart from the 1.5 seconds that have
        // passed.
        if (!Finger::CanReach(button))
            return false;
        button.Need<Button>().Click();
        // Long enough for the whole film and what follows it, since the callers compare balances
        // and panels right after this returns.
        Run(9.5);
        return true;
    }
};

// Goes through four gifts and asks for each once more than its daily number, so that the last
// round of each shows the refusal.
TEST_F(PresentsTest, FreeMoneyIsWhatHeWouldEarnInAWhile)
{
    struct Case
    {
        PanelID panel;
        CurrencyTypes money;
        int timesADay;
        double amount;
    };
    const double roses = RewardService::GetShootoutRewards_Roses_DC();
    // The amounts are worked out before any film is watched. Free cash is the income of 60 minutes
    // at the rate of this moment.
    for (const Case& c : {Case{UIPanelIds::WatchAd_FreeCash, CurrencyTypes::Soft, 3, City().CurrencyPerMinute() * 60},
                          {UIPanelIds::FreeRoses, CurrencyTypes::Capo, 2, roses * 20},
                          {UIPanelIds::FreeCoffee, CurrencyTypes::Perk, 2, 3},
                          {UIPanelIds::FreeTools, CurrencyTypes::Weapon, 2, 1}})
    {
        SCOPED_TRACE(ToText(c.panel));
        const double before = Balance(c.money);
        std::string answers;
        for (int times = 0; times <= c.timesADay; ++times)
        {
            // The panel is shown anew in each round because a watched film closes it. The callback
            // keeps a reference to the string, which therefore has to outlive the panel's use of
            // it.
            Panels().Show(c.panel).GetObject().Need<WatchAdPanel>().SetInteractionCallback(
                [&](bool hasWatched) { answers += hasWatched ? "yes " : "no "; });
            EXPECT_EQ(Watch(Part(c.panel, "Window/Content/Watch")), times < c.timesADay);
            // Compared with the balance before the first round, so the gifts add up: with three a
            // day the rounds expect 1, 2, 3 and again 3 times the amount.
            EXPECT_DOUBLE_EQ(Balance(c.money) - before, c.amount * std::min(times + 1, c.timesADay));
            // Only the refused round leaves the panel open.
            EXPECT_EQ(Panels().PanelIsActive(c.panel), times == c.timesADay);
        }
        // Closing the last panel comes before the check of the answers, because the string counts
        // what is said up to then, the closing included.
        Panels().GoBackFromAll();
        Run(1);
        // Each film that was watched gives a "yes" and a "no", and the refused round ends the
        // string with two more "no". Three films make three pairs, two films make two.
        EXPECT_EQ(answers, c.timesADay == 3 ? "yes no yes no yes no no no " : "yes no yes no no no ");
    }
}

TEST_F(PresentsTest, FreeCashTellsHowLongHeWouldNeedForItNow)
{
    const PanelID panel = UIPanelIds::WatchAd_FreeCash;
    const SceneObject& text = Part(panel, "Window/Content/For");
    // Gives the text of the label, or nothing when the label is hidden. It is copied while the
    // panel is still shown, and each call shows the panel again so that the text is worked out
    // anew.
    auto look = [&]
    {
        Run(1.5); // the city counts its income once a second
        Panels().Show(panel);
        const std::string told = text.IsActive() ? text.Need<Label>().Text() : "";
        Panels().Hide(panel);
        return told;
    };
    EXPECT_EQ(look(), "As much as you earn in 1 h");
    // Twice the income earns the same gift in half the time: 60 / 2 = 30 minutes.
    Service::Get<BoostService>().AddBoost(BoostType::IAP_BuildingIncome, 2, 60, BoostService::noLimit);
    EXPECT_EQ(look(), "As much as you earn in 30 min");
    // Without buildings there is no income and so no time that could be told.
    City().cityData().BuildingData.clear();
    EXPECT_EQ(look(), "") << "he earns nothing";
}

TEST_F(PresentsTest, TheIncomeBoostFillsUpWithCommercialsOrGold)
{
    const PanelID panel = UIPanelIds::WatchAd_BoostCityIncome;
    const auto& clock = dynamic_cast<PNL_WatchAd_IncomeBoost&>(Panels().Show(panel));
    // The panel counts in seconds, the checks below in hours.
    const auto hours = [&] { return double(clock.GetWaitSeconds()) / 3600; };
    SceneObject& watch = Part(panel, "Window/Content/Watch");
    SceneObject& fill = Part(panel, "Window/Content/Fill");
    for (int times = 1; times <= 4; ++times)
    {
        EXPECT_TRUE(Watch(watch));
        // Each film adds an hour. The margin of 0.02 hours is 72 seconds, more than the 44 that
        // four calls of Watch take at 11 seconds each.
        EXPECT_NEAR(hours(), times, 0.02);
        // The payout doesn't grow with each film: it is 2 after the first and second, 4 after the
        // third and fourth.
        EXPECT_EQ(City().GetPayoutStacks(), times <= 2 ? 2 : 4);
    }
    EXPECT_FALSE(Watch(watch));

    EXPECT_EQ(Service::Get<BoostService>().GetGoldCostToMaxTimer(AdService::CityIncomeBoostSettings()), 26)
        << "a little more than half of it is missing";
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 30);
    Run(0.1);
    ASSERT_TRUE(Finger::CanReach(fill));
    // Two clicks with no frame between them may cost only one filling: 30 - 26 = 4.
    fill.Need<Button>().Click();
    fill.Need<Button>().Click();
    EXPECT_EQ(Balance(CurrencyTypes::Hard), 4);
    EXPECT_NEAR(hours(), 8, 0.01);
    Run(0.1);
    EXPECT_FALSE(Finger::CanReach(fill));

    // With the day's count gone, only the full clock is left as a reason to refuse the film.
    Save().RewardedVideoDailyWatchCounts.clear();
    Run(0.1);
    EXPECT_TRUE(watch.FindChild("Locked")->IsActive()) << "it says that the clock is full";
    EXPECT_FALSE(Watch(watch));
}

// The first round watches the film before collecting, the second is refused it and collects the
// plain sum.
TEST_F(PresentsTest, TheLedgerPaysThreeTimesOnceADay)
{
    Run(1);
    for (int factor : {3, 1})
    {
        const double before = Balance(CurrencyTypes::Soft);
        // The clock is moved while the game is out of focus, so that coming back finds 30 minutes
        // gone and opens the ledger.
        AppFocus::Set(false);
        Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::FromMinutes(30).ticks);
        AppFocus::Set(true);
        Run(1);
        ASSERT_TRUE(Panels().PanelIsActive(UIPanelIds::OfflineEarnings));
        EXPECT_EQ(Watch(Part(UIPanelIds::OfflineEarnings, "Window/More/Ad")), factor == 3);
        // The film alone pays nothing. The money comes with "Collect", whether or not the film was
        // watched.
        EXPECT_EQ(Balance(CurrencyTypes::Soft), before);
        Part(UIPanelIds::OfflineEarnings, "Window/Collect").Need<Button>().Click();
        Run(1);
        // Divided by the income per minute, the gain reads as minutes: 30 * 3 = 90 with the film,
        // 30 without.
        EXPECT_NEAR((Balance(CurrencyTypes::Soft) - before) / City().CurrencyPerMinute(), 30 * factor, 0.2);
    }
}

// It goes on where it was, and the ledger waits for its end.
TEST_F(PresentsTest, WhoeverLooksElsewhereMissesNothing)
{
    // The same wait as in Watch, which can't be used here because it would run to the end of the
    // film.
    Run(1.5);
    Panels().Show(UIPanelIds::WatchAd_FreeCash);
    Part(UIPanelIds::WatchAd_FreeCash, "Window/Content/Watch").Need<Button>().Click();
    Run(3);
    AppFocus::Set(false);
    // Longer than the film, so it would be over by now if it went on without him.
    Run(20);
    Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::FromMinutes(30).ticks);
    AppFocus::Set(true);
    Run(3);
    // He has seen 3 + 3 = 6 seconds, and the film is still open. The six seconds after these
    // checks make 12, which is past its end.
    EXPECT_TRUE(Panels().GetPanel<PNL_Commercial>().IsOpen());
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::OfflineEarnings));
    // The film counts only when it has ended, not when it starts.
    EXPECT_EQ(AdService::DailyRewardedVideoWatchCount(PlacementId::CITY_FREE_CASH), 0);
    Run(6);
    EXPECT_FALSE(Panels().GetPanel<PNL_Commercial>().IsOpen());
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::OfflineEarnings));
    EXPECT_EQ(AdService::DailyRewardedVideoWatchCount(PlacementId::CITY_FREE_CASH), 1);
}

// Money and cases, after a block and after a debt
TEST_F(PresentsTest, AWonFightPaysTwiceOnceADay)
{
    const auto& blocks = City().CurrentCitySettings().Buildings;
    // The city needs a block with a shootout, since what is found is used without a check.
    const int block = std::ranges::find_if(blocks, &BuildingMetadata::HasShootout)->Guid;
    for (int debt : {0, 1})
    {
        SCOPED_TRACE(debt);
        // Gives both kinds of fight a film of their own. Otherwise the fight for a debt could be
        // refused because of the one for a block.
        Save().RewardedVideoDailyWatchCounts.clear();
        const PanelID panel = debt ? UIPanelIds::Shootout_PostCombatResults_DC : UIPanelIds::Shootout_PostCombatResults;
        for (int factor : {2, 1})
        {
            ShootoutInfo fight = debt ? ShootoutInfo::ForDebt(IDebtLadder::Active->GetShootout(0))
                                      : ShootoutInfo::ForBlock(City().CurrentCitySettings(), 4, block);
            // The fight's own reward is replaced by a known one, 10 roses and a gold case, so that
            // the sums below don't depend on the tables.
            fight.Reward = RewardBundles::Money(CurrencyTypes::Capo, 10);
            RewardBundles::Merge(fight.Reward, RewardBundles::Cases(EBriefcaseType::Gold));
            const double roses = Balance(CurrencyTypes::Capo);
            const size_t cases = Save().briefcases.size();
            Panels().GetPanel<PNL_PostCombatResults>(panel).ApplyShootoutResults(SettledFight::Settle(fight, true),
                                                                                 Save().hiredCapos);
            Panels().Show(panel);
            // The results appear step by step, and the button for the film has to be there before
            // Watch looks for it.
            Run(5);
            EXPECT_EQ(Watch(Part(panel, "Window/Winnings/Double")), factor == 2);
            // The roses are read before the fight is settled, so this holds the reward and its
            // repetition: 10 * 2 = 20 with the film, 10 without.
            EXPECT_EQ(Balance(CurrencyTypes::Capo) - roses, 10 * factor);
            EXPECT_EQ(Save().briefcases.size() - cases, size_t(factor));
            EXPECT_EQ(Part(panel, "Window/Winnings/Rewards").Children().size(), 2u) << "with higher numbers";
            Panels().Hide(panel);
            Run(1);
        }
    }
}

// He taps ten times a second, where "Claim" will be.
TEST_F(PresentsTest, WhoHurriesTheResultsIsStillOfferedTheSameOnceMore)
{
    const PanelID panel = UIPanelIds::Shootout_PostCombatResults;
    const SceneObject& claim = Part(panel, "Window/Buttons/Claim");
    const SceneObject& rewards = Part(panel, "Window/Winnings/Rewards");
    const int block = City().CurrentCitySettings().Buildings.front().Guid;
    ShootoutInfo fight = ShootoutInfo::ForBlock(City().CurrentCitySettings(), 4, block);
    fight.Reward = RewardBundles::Money(CurrencyTypes::Capo, 10);
    auto show = [&]
    {
        // Settles the fight anew for each showing, so that the second one starts from its first
        // step like the first.
        Panels().GetPanel<PNL_PostCombatResults>(panel).ApplyShootoutResults(SettledFight::Settle(fight, true),
                                                                             Save().hiredCapos);
        Panels().Show(panel);
        Run(0.1);
    };
    show();
    RunUntil([&] { return claim.IsActive(); });
    Run(0.1);
    // "Claim" is active only at the end of the steps, so a first showing is waited out just to
    // learn where it will be.
    const glm::vec2 place = Rect::Of(claim)->ScreenArea().Middle();
    Panels().Hide(panel);
    Run(1);
    show();
    auto tap = [&]
    {
        Pointer::Tap(place);
        Run(0.1);
    };
    int taps = 0;
    // The limit of 30 taps, three seconds, ends the loop even if the rewards never come. The check
    // after it then fails.
    for (; taps < 30 && rewards.Children().empty(); ++taps)
        tap();
    EXPECT_LT(taps, 12) << "each skips a step";
    // Ten more taps land where "Claim" is or will be. They mustn't claim, or the offer to double
    // would be gone before he has seen it.
    for (int more = 0; more < 10; ++more)
        tap();
    EXPECT_TRUE(Part(panel, "Window/Winnings/Double").IsActive());
    // After half a second without taps, a single one is enough to claim.
    Run(0.5);
    tap();
    EXPECT_FALSE(claim.IsActive()) << "he has claimed it";
}

TEST_F(PresentsTest, PeopleComeHomeAnHourSoonerThreeTimesADay)
{
    auto& operations = Service::Get<OperationService>();
    operations.Launch(0, operations.FindStaff(0));
    ASSERT_EQ(operations.GetState(0), OperationState::InProgress);
    // Three films take three hours off, so the operation needs more than that left, or it would
    // end during the test.
    Save().mansionOperationProgress[0].mainQuests->front().questEndTime_Ticks += TimeSpan::FromHours(9).ticks;
    const double minutes = operations.GetMinutesLeft(0);
    Panels().Show(UIPanelIds::Mansion_OperationsList);
    const auto rows = Panels().GetPanel(UIPanelIds::Mansion_OperationsList).GetObject().FindAll<BTN_WatchAd>(false);
    for (int times = 1; times <= 4; ++times)
    {
        EXPECT_EQ(Watch(rows.front()->GetObject()), times <= 3);
        // The film that is refused takes nothing off: 60, 120, 180 and again 180 minutes. The
        // margin of a minute covers the time that the test itself runs.
        EXPECT_NEAR(minutes - operations.GetMinutesLeft(0), std::min(times, 3) * 60, 1);
    }
}

TEST_F(PresentsTest, ThreeDebtsAreSettledAtOnceOnceADay)
{
    const PanelID panel = UIPanelIds::Mansion_DebtCollectors_InstantFight;
    for (bool isFirst : {true, false})
    {
        Panels().Show(panel);
        // Read again in each round, so that what the first one paid doesn't pass for a gain in the
        // second.
        const double roses = Balance(CurrencyTypes::Capo);
        EXPECT_EQ(Watch(Part(panel, "Window/Content/Ad/Watch")), isFirst);
        EXPECT_EQ(Balance(CurrencyTypes::Capo) > roses, isFirst);
        EXPECT_EQ(Panels().PanelIsActive(UIPanelIds::Mansion_DebtCollectors_InstantFightRewards), isFirst);
        // The rewards of the first round have to be gone, because the second checks that they
        // don't open.
        Panels().HideAllExcept({UIPanelIds::HUD});
        Run(1);
    }
}
