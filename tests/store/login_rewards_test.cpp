// A present a day, once.
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "game/store/panels/pnl_login_rewards_first_week.h"
#include "tests/program/game_test.h"

// These tests live through many mornings by moving the device's clock, and take the day's reward
// from two calendars, that of the first week and that of the month. What has been taken is read
// from two lists in the save, whose lengths say which day comes next. Some mornings begin with a
// kill and a restart from the files of that moment, to show that a day is neither lost nor paid
// twice. The week's envelope is taken before the month's page, as that is the order in which they
// come up.
class LoginRewardsTest : public GameTest
{
protected:
    static constexpr PanelID month = UIPanelIds::LoginRewards, week = UIPanelIds::LoginRewardsFirstWeek;

    LoginRewardsTest()
    {
        // Set before the wait, so that the calendars are switched on by the time he stands in the
        // city.
        getsPresents = true;
        RunUntil([&] { return IsInCity(); });
        Save().CityData.CityIndex = 2;
    }

    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    // The month's list starts again after 28 entries, so this gives 0 and not 28 once a month is
    // complete. The week's list stays at 7.
    static int TakenOf(PanelID id)
    {
        return int((id == month ? Save().loginRewards_Claimed : Save().loginRewards_FirstWeekClaimed).size());
    }
    static UIPanel& Panel(PanelID id) { return Service::Get<DunmarrowUIPanelService>().GetPanel(id); }
    static const Component& Badge()
    {
        return *Panel(UIPanelIds::HUD).GetObject().FindAll<UI_Notification_FirstWeekLoginRewards>().front();
    }
    static bool IsDue(PanelID id)
    {
        return (id == month ? LoginCalendar::Month() : LoginCalendar::FirstWeek()).IsRewardNowClaimable();
    }
    static void GiveInFirstWeek(const char* rewards)
    {
        SettingsAssets::Get<StaticLoginRewardsSettings>()->ConstructDataFromJSON(rewards);
    }

    void PassDays(double days) { Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::FromHours(days * 24).ticks); }
    // The game is killed at this moment, and started again so many days later.
    void KillAndStart(double days)
    {
        // The clock is noted and set again, so that a restart doesn't depend on the time the new
        // program begins with. The save is copied while the program still runs; whatever it writes
        // on its way out is thrown away with the folder, as in a real kill.
        const std::int64_t now = Time::DeviceUtc();
        const std::string killed = KeepSave();
        program.reset();
        std::filesystem::remove_all(folder + "/SaveData");
        std::filesystem::rename(killed, folder + "/SaveData");
        Start();
        Time::SetDeviceUtc(now);
        PassDays(days);
        RunUntil([&] { return IsInCity(); });
    }

    // It comes by itself, once he has met whoever was in the last envelope.
    void Take(PanelID id)
    {
        // Asked at each frame, and it does more than ask: it hides the panels of newcomers, which
        // would otherwise keep the calendar waiting and the loop running.
        auto isOn = [&]
        {
            for (PanelID newcomer : {UIPanelIds::Mansion_NewCapo, UIPanelIds::Mansion_Dossier})
                if (Panel(newcomer).CurrentState() == PanelState::On)
                    Service::Get<DunmarrowUIPanelService>().Hide(newcomer);
            return Panel(id).CurrentState() == PanelState::On;
        };
        RunUntil(isOn);
        // Envelopes are numbered from 1, so with two taken the due one is Envelope3. The path is
        // made before the taps, as the count changes with them.
        const std::string envelope = Format("Window/Envelope{0}/Due/Paper", TakenOf(id) + 1);
        Button& button = Panel(id).GetObject().FindChild(id == month ? "Window/Page/Take" : envelope)->Need<Button>();
        // All three taps fall within one frame. The callers then check that the count has gone up
        // by one.
        for (int tap = 0; tap < 3; ++tap) // with nervous fingers
            button.Click();
        Run(0.1);
    }
    void CloseWeek()
    {
        Run(0.5);
        // The panel may have closed by itself in the half second, so the button is pressed only if
        // there is still something to close.
        if (Panel(week).IsOpen())
            Panel(week).GetObject().FindChild("Footer/Close")->Need<Button>().Click();
    }
};

TEST_F(LoginRewardsTest, EachRewardIsKnownAndHasATile)
{
    // Each reward must promise just one thing and have an icon and an amount, since it has one
    // tile to be shown on. An empty pool would leave a day with nothing to take.
    auto check = [&](const LoginRewardsSettings& settings, int days)
    {
        for (int day = 0; day < days; ++day)
        {
            EXPECT_FALSE(settings.GetRewardPoolAtDayIndex(day).empty()) << day;
            for (const LoginReward& reward : settings.GetRewardPoolAtDayIndex(day))
            {
                EXPECT_EQ(RewardService::Promise(reward.Contents()).size(), 1u) << day;
                EXPECT_NE(reward.IconAddress(), "") << day;
                EXPECT_NE(reward.AmountText(), "") << day;
            }
        }
    };
    const auto ofMonth = SettingsAssets::Get<MonthlyLoginRewardsSettings>();
    check(*ofMonth, 28);
    for (int day = 0; day < 28; ++day)
        for (const LoginReward& reward : ofMonth->GetRewardPoolAtDayIndex(day))
            EXPECT_TRUE(reward.rewardType == RewardType::Currency || reward.rewardType == RewardType::Briefcase);
    const auto ofWeek = SettingsAssets::Get<StaticLoginRewardsSettings>();
    check(*ofWeek, 7);
    EXPECT_EQ(ofWeek->DayCount(), 7);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(LoginRewardsTest, FortyMorningsBringOneOfEachCalendar)
{
    for (int day = 1; day <= 40; ++day)
    {
        // Days 1, 6, 11 and so on begin with a kill. Every tenth day comes after three days and
        // not one; the counts below go on by one all the same, so days he misses don't cost him a
        // reward.
        const bool isKilled = day % 5 == 1;
        const double away = day % 10 == 0 ? 3 : 1; // he misses some
        if (isKilled)
            KillAndStart(away);
        else
            PassDays(away);
        if (day <= 7)
        {
            Take(week);
            // An assertion, because the path to the next envelope is made from this count, and a
            // wrong one would only lead to confusing failures later.
            ASSERT_EQ(TakenOf(week), day);
            // Killed again right after taking, with no time passed: the envelope must still be
            // taken after the restart, and the month's page must still come.
            if (isKilled)
                KillAndStart(0);
            CloseWeek();
        }
        const double gold = CurrencyService::HardCurrency();
        Take(month);
        // On day 28 the list is full and starts again at 0; day 29 gives 1, and day 40 gives 12.
        ASSERT_EQ(TakenOf(month), day % 28);
        // The list holds which reward of the pool he got, and 0 is gold. The day has to be asked
        // first, since on day 28 the list is empty and has no last entry.
        if (day % 28 != 0 && Save().loginRewards_Claimed.back() == 0) // gold comes first in each pool
        {
            EXPECT_GT(CurrencyService::HardCurrency(), gold) << day;
        }
        Run(1.5);
        EXPECT_FALSE(Panel(month).IsOpen() || Panel(week).IsOpen()) << day;
        EXPECT_EQ(Badge().GetObject().IsActive(), day < 7) << day;
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(LoginRewardsTest, ADayIsTakenAndPaidOrNeither)
{
    RunUntil([&] { return Panel(week).CurrentState() == PanelState::On; });
    // The state before the tap has to be on the disk completely, so that the earliest kill finds a
    // save in which the day is not yet taken.
    SaveGameService::SaveGame(SaveType::Local);
    SaveGameService::FinishWriting();
    const double gold = CurrencyService::HardCurrency();
    Panel(week).GetObject().FindChild("Window/Envelope1/Due/Paper")->Need<Button>().Click();
    std::string seen;
    KillAtEachFrame(
        [&]
        {
            // The first envelope holds 40 gold. Gold and the taken day must come from the same
            // save: either both are there or neither is.
            EXPECT_EQ(CurrencyService::HardCurrency(), gold + 40 * TakenOf(week));
            seen += ToText(TakenOf(week));
            return TakenOf(week) == 1;
        });
    // One digit was added for each restart. A 0 in front and a 1 at the end show that the kills
    // began before the day was saved and went on until after it.
    EXPECT_EQ(seen.front(), '0');
    EXPECT_EQ(seen.back(), '1');
}

TEST_F(LoginRewardsTest, WhatNobodyKnowsStopsNobody)
{
    // Three envelopes that can't be paid properly: a person who doesn't exist, an entry without a
    // type, and a weapon without a name. Each still counts as taken, so the calendar comes to its
    // end; the trouble goes into the log.
    GiveInFirstWeek(R"({ "loginRewards": [
        { "rewardType": "Capo", "specificCapoCharacterId": "Nobody" }, {}, { "rewardType": "Weapon" }] })");
    for (int day = 1; day <= 3; ++day)
    {
        PassDays(1);
        Take(week);
        EXPECT_EQ(TakenOf(week), day);
        CloseWeek();
        Take(month);
    }
    EXPECT_FALSE(LoginCalendar::FirstWeek().HasRewardsLeftToAttain());
    EXPECT_GT(log.Errors(), "");

    PassDays(1);
    Take(month);
    Service::Get<DunmarrowUIPanelService>().Show(week); // there is nothing left in it
    CloseWeek();
    EXPECT_FALSE(Panel(week).IsOpen());
}

TEST_F(LoginRewardsTest, WhatIsListedBehindTheLastEnvelopeIsForNobody)
{
    const std::string coin = R"({ "rewardType": "Currency" })";
    GiveInFirstWeek(Format(R"({ "loginRewards": [{0},{0},{0},{0},{0},{0},{0},{0}] })", coin).c_str());
    // Eight are listed, but the week has seven envelopes, and all seven are taken here. The eighth
    // must neither open the panel nor light the badge.
    Save().loginRewards_FirstWeekClaimed = {0, 1, 2, 3, 4, 5, 6};
    PassDays(1);
    Take(month);
    Run(3);
    EXPECT_FALSE(Panel(week).IsOpen());
    EXPECT_FALSE(Badge().GetObject().IsActive());
}

TEST_F(LoginRewardsTest, AClockThatWasAheadKeepsNobodyWaiting)
{
    // A last claim that lies 40 days ahead would block the month for 40 days if it were simply
    // compared with now. It counts as due. A claim made just now, in contrast, makes him wait.
    Save().loginRewards_LastTimeClaimed = Time::DeviceUtc() + 40 * TimeSpan::ticksPerDay;
    EXPECT_TRUE(IsDue(month));
    Save().loginRewards_LastTimeClaimed = Service::Get<TimeService>().TimeUTC().ticks;
    EXPECT_FALSE(IsDue(month));
}

TEST_F(LoginRewardsTest, SomebodyNewIsNobodyWhomHeHas)
{
    auto& cast = Service::Get<CharacterDataService>();
    auto& capos = Service::Get<CapoService>();
    // Looks among the hired and the unhired together, so somebody who is in the family twice is
    // found wherever he stands.
    auto count = [](const std::string& id)
    {
        auto isHim = [&](const auto& capo) { return capo->characterDataId == id; };
        return std::ranges::count_if(CapoService::HiredCapos(), isHim) +
               std::ranges::count_if(CapoService::UnhiredCapos(), isHim);
    };
    const LoginReward newcomer{.rewardType = RewardType::Capo, .random = {{}, Rarity::Epic}};
    // Bounded by the number of characters there are, so that the loop ends even if the reward went
    // on naming people. It normally stops earlier, when the cards are marked as random because
    // nobody new is left.
    for (size_t left = cast.GetAllCharactersOfType(CharacterType::Player).size(); left > 0; --left)
    {
        const CapoCardReward cards = newcomer.Contents().capoCards.front();
        if (cards.isRandom)
            break; // all are in the family
        ASSERT_EQ(count(cards.capoId), 0);
        Service::Get<RewardService>().Pay(newcomer.Contents(), {.name = "Test"});
    }
    const std::string first = CapoService::HiredCapos().front()->characterDataId;
    for (const auto& capo : CapoService::HiredCapos())
        ASSERT_EQ(count(capo->characterDataId), 1);
    const size_t family = CapoService::HiredCapos().size();
    // Once with nobody named and once with somebody he already has. Both give ten cards and no new
    // member, so the family keeps its size.
    for (const std::string& id : {std::string(), first})
    {
        const LoginReward again{
            .rewardType = RewardType::Capo, .specificCapoCharacterId = id, .random = {{}, Rarity::Epic}};
        EXPECT_EQ(again.Contents().capoCards.front().quantity, 10);
        Service::Get<RewardService>().Pay(again.Contents(), {.name = "Test"});
    }
    EXPECT_EQ(CapoService::HiredCapos().size(), family);
    EXPECT_EQ(capos.UnhiredCapos().size(), 0u);
    EXPECT_EQ(InventoryService::GetCardCount<CharacterData>(first) % 10, 0);
}
