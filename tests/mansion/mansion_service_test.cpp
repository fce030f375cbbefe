/*
 * Checks how the mansion's rooms fill, pay, open and improve, from the clock of a single room up
 * to the service that keeps them all. The first and the last test work on plain values; those
 * between them start a whole game through the fixture, write balances and records straight into
 * the save, call the service and read back balances, records and reported events. Time passes in
 * two ways: a test sets lastClaimTicks back, or it moves the clock with Wait. What a room offers
 * before its first collection is a fixed sum, so its rate can be measured only after that.
 */
#include "game/mansion/mansion_service.h"

#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/game_exception.h"
#include "game/mansion/room_clock.h"
#include "game/records/audio_cues.h"
#include "game/records/game_events.h"
#include "game/state/csv_loader.h"
#include "game/state/flyout_service.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/hud.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/mansion/mansion_test.h"

using enum MansionRoomType;

// What happens to a room, minute by minute of a clock that can jump.
struct RoomStep
{
    enum What
    {
        Passes, // so many minutes; below 0 the clock is set back
        Collect,
        Work, // that takes so long
        EndWork
    } what;
    // Read only for Passes and Work; the other two kinds act at the current instant.
    double minutes = 0;
};

// Each case starts with an uncollected room of level 1, plays its steps in order and is judged
// only by what the two readers say at the end.
TEST(RoomClockTest, WhatWaitsInARoomIsNeitherLostNorPaidTwice)
{
    using enum RoomStep::What;
    // Minutes in which somebody works don't count. "It grows on after the work": 30 wait, the work
    // takes 60 of the next 70, so 30 + 10 = 40 and no work is left. "Work that was paid off": the
    // 20 minutes until EndWork are lost, so 30 + 5 = 35. In the last case nothing was ever
    // collected, and so nothing waits.
    const struct
    {
        const char* name;
        std::vector<RoomStep> steps;
        double waiting; // minutes' worth
        double work;    // left
    } cases[] = {
        {"it grows", {{Collect}, {Passes, 30}}, 30, 0},
        {"collected twice", {{Collect}, {Passes, 30}, {Collect}, {Collect}}, 0, 0},
        {"it waits while somebody works", {{Collect}, {Passes, 30}, {Work, 60}, {Passes, 40}}, 30, 20},
        {"it can be collected once meanwhile",
         {{Collect}, {Passes, 30}, {Work, 60}, {Passes, 10}, {Collect}, {Passes, 10}},
         0,
         40},
        {"it grows on after the work", {{Collect}, {Passes, 30}, {Work, 60}, {Passes, 70}}, 40, 0},
        {"also once somebody has seen the end", {{Collect}, {Passes, 30}, {Work, 60}, {Passes, 70}, {EndWork}}, 40, 0},
        {"work that was paid off", {{Collect}, {Passes, 30}, {Work, 60}, {Passes, 20}, {EndWork}, {Passes, 5}}, 35, 0},
        {"collected, then paid off",
         {{Collect}, {Passes, 30}, {Work, 60}, {Collect}, {Passes, 20}, {EndWork}, {Passes, 5}},
         5,
         0},
        {"the clock was ahead", {{Passes, 1000}, {Collect}, {Passes, -1000}, {Passes, 10}}, 10, 0},
        {"the clock was ahead when the work began",
         {{Collect}, {Passes, 30}, {Work, 60}, {Passes, -500}, {Passes, 20}},
         30,
         40},
        {"a new room is worked in", {{Work, 60}, {Passes, 20}, {EndWork}}, 0, 0},
    };
    for (const auto& [name, steps, waiting, work] : cases)
    {
        MansionRoomData room{.level = 1};
        DateTime now = DateTime::From(2026, 1, 1);
        // Lives outside the loop over the steps because Mend needs the full length of the work
        // after each later step too; it is 0 until work has begun.
        double fullWork = 0;
        for (const RoomStep& step : steps)
        {
            // Only Passes moves the clock, so steps that follow each other without it happen at
            // the same instant, as two fast taps do.
            if (step.what == Passes)
                now = now + TimeSpan::FromMinutes(step.minutes);
            else if (step.what == Collect)
                RoomClock::SetMinutesSinceClaim(room, now, 0);
            else if (step.what == Work)
                RoomClock::StartWork(room, now, fullWork = step.minutes);
            else
                RoomClock::EndWork(room, now);
            // Nothing else touches the room after the clock is set back. With 60 minutes of work
            // and a clock that falls by 500, 560 would be left, and 540 after 20 more; the
            // expected 40 needs the work to be cut back to its full 60 in between.
            RoomClock::Mend(room, now, fullWork); // as in every frame
        }
        EXPECT_NEAR(RoomClock::MinutesSinceClaim(room, now), waiting, 0.001) << name;
        EXPECT_NEAR(RoomClock::WorkMinutesLeft(room, now), work, 0.001) << name;
    }
}

class MansionServiceTest : public MansionTest
{
};

// The game has logged in once already when the test begins. The event is fired again over a save
// in which one room is missing and another one has been collected from.
TEST_F(MansionServiceTest, WhoeverLogsInHasTheRoomsOfTheStartWithoutASound)
{
    EXPECT_EQ(Save().mansionRooms.size(), 8u);
    // Any value but -1 will do here: -1 is what a room holds until its first collection.
    Record(Office).lastClaimTicks = Now().ticks;
    Save().mansionRooms.erase(Gym);
    int cues = 0;
    // Listening starts after the fixture's own start, so only the login fired below can be
    // counted.
    EventManager::Listen<Au_MansionRoomUnlock>([&] { ++cues; });
    EventManager::Listen<Au_UpgradeRoom>([&] { ++cues; });
    EventManager::Fire(UserLoggedInEvent{}, &Mansion());
    EXPECT_EQ(Record(Gym).level, 1);
    EXPECT_NE(Record(Office).lastClaimTicks, -1) << "what he had stays as it was";
    EXPECT_EQ(cues, 0);
}

// Looks at two sets of settings: the shipped ones for the city levels, and the opened ones of the
// fixture for the taps.
TEST_F(MansionServiceTest, EachRoomOpensInItsCityByATapThatCountsOnce)
{
    // Drops the settings that the fixture has edited, so that the next Get reads the shipped ones.
    // Room() below still finds the opened garage, which is why this player can unlock it while the
    // shipped armory is locked for him.
    SettingsAssets::ClearCache();
    const auto shipped = SettingsAssets::Get<MansionSettings>();
    // City level to the names of its rooms, each followed by a comma, in the order of the
    // settings.
    std::map<int, std::string> opens;
    for (const MansionRoomSettings& room : shipped->roomSettings)
        opens[room.cityLevelRequired] += room.name + ",";
    EXPECT_EQ(opens[4], "Garden,Armory,War Room,");
    // Joined on purpose over three levels: this holds the order of the five rooms, but not at
    // which of the levels 5 to 7 each one opens.
    EXPECT_EQ(opens[5] + opens[6] + opens[7], "Library,Garage,Gym,Art Room,Dining Room,");
    EXPECT_EQ(Mansion().GetRoomUnlockedState(*shipped->FindRoom(Armory)), MansionRoomState::Locked);

    // Both listeners write into one list, so the comparison below also proves that the message
    // comes before the event, and that the second tap adds neither.
    std::vector<std::string> reports;
    EventManager::Listen<MansionEvent>([&](const MansionEvent& event)
                                       { reports.push_back(event.mansionEventType + event.mansionEventTypeValue); });
    EventManager::Listen<TextNotificationData>([&](const TextNotificationData& message)
                                               { reports.push_back(LocManager::GetTextViaLocHashID(message.locId)); });
    EXPECT_EQ(Mansion().GetRoomUnlockedState(Room(Garage)), MansionRoomState::Unlockable);
    EXPECT_EQ(Mansion().GetArtStateIndex(Room(Garage)), 0);
    const size_t cars = Save().collectedCars.size();
    for (int tap = 0; tap < 2; ++tap)
        Mansion().UnlockRoom(Room(Garage));
    EXPECT_EQ(Record(Garage).level, 1);
    EXPECT_EQ(Save().collectedCars.size(), cars + 1);
    EXPECT_EQ(reports, (std::vector<std::string>{"There is a car in the garage. Send it to one of your businesses.",
                                                 "RenovateRoomGarage"}));
    // No upgrade was started. The car belongs to the opening of the garage and not to finished
    // work, so the number of cars must stay.
    Mansion().CompleteUpgrade(Room(Garage));
    EXPECT_EQ(Save().collectedCars.size(), cars + 1);
}

// Takes each room through its first collection, a short wait and a wait that is far too long, and
// compares the balance with what the events reported.
TEST_F(MansionServiceTest, ARoomMakesItsCurrencyUntilItIsFull)
{
    HireCapos(4);
    Save().DebtCollectorIndex = 2;
    const double roses = Service::Get<RewardService>().GetShootoutRewards_Roses_DC();
    // The columns give the time until a room is full: the office 120 / 10 = 12 hours, the garden 4
    // minutes, the others 2 hours.
    const struct
    {
        MansionRoomType room;
        double first; // at the first tap
        double anHour;
        double full;
    } cases[] = {{Office, 100, 10, 120},   {Garden, 100, roses * 60, roses * 4},
                 {Armory, 10, 0.3, 0.6},   {Garage, 10, 0.3, 0.6},
                 {Library, 20, 0.75, 1.5}, {DiningRoom, 20, 0.75, 1.5}};
    double reported = 0;
    EventManager::Listen<SoftCurrencyEvent>([&](const SoftCurrencyEvent& event)
                                            { reported += event.SoftCurrencyAmount; });
    for (const auto& [type, first, anHour, full] : cases)
    {
        const MansionRoomSettings& room = Room(type);
        const CurrencyTypes currency = room.currencyType;
        // The balance and the sum of the reports start again from 0 together; what an earlier room
        // paid would otherwise spoil the comparison at the end of the pass.
        Give(currency, reported = 0);
        Mansion().UnlockRoom(room);
        EXPECT_TRUE(Mansion().IsRoomAwaitingFirstCollection(type));
        // Before the first collection a room counts as full, though no time has been measured for
        // it.
        EXPECT_EQ(Mansion().GetRoomCurrencyNormalisedProgress(room), 1);
        // The second tap finds an empty room, so the balance must be the first sum and not twice
        // that.
        for (int tap = 0; tap < 2; ++tap)
            Mansion().CollectRoomCurrency(room);
        EXPECT_NEAR(Balance(currency), first, 0.01) << room.name;

        // Two minutes are a thirtieth of an hour: 10 / 30 = 0.33 in the office. The tolerance is
        // 3.6 seconds' worth, for the time that the test itself takes. Even the garden, full after
        // 4 minutes, is below its limit here.
        Record(type).lastClaimTicks = (Now() - TimeSpan::FromMinutes(2)).ticks;
        EXPECT_NEAR(Mansion().GetRoomCurrentCurrency(room), anHour / 30, anHour / 1000) << room.name;
        // Two days are longer than the slowest room needs, so the limit decides and not the rate.
        Record(type).lastClaimTicks = Now().ticks - 2 * TimeSpan::ticksPerDay;
        EXPECT_EQ(Mansion().GetRoomCurrencyNormalisedProgress(room), 1);
        Mansion().CollectRoomCurrency(room);
        EXPECT_NEAR(Balance(currency), first + full, 0.01) << room.name;
        EXPECT_EQ(reported, Balance(currency)) << room.name;
    }
    EXPECT_EQ(log.Errors(), "");
}

// Buys furniture until the service names no price or refuses. The length of looks fixes the number
// of upgrades at nine, from level 1 to level 10, so a loop that ended early for want of silver
// would fail there.
TEST_F(MansionServiceTest, FurnitureCostsAndTakesMoreWithEachLevel)
{
    HireCapos(20);
    const MansionRoomSettings& armory = Room(Armory);
    Mansion().UnlockRoom(armory);
    Mansion().CollectRoomCurrency(armory);
    Give(CurrencyTypes::Mansion, 10'000);
    Give(CurrencyTypes::Hard, 1000);
    std::vector<double> prices;
    std::vector<int> looks, minutes;
    while (Mansion().GetUpgradeCost(armory) > 0 && Record(Armory).level < 20)
    {
        // Both are read before the start, because the start takes the silver that is compared
        // below.
        const double silver = Balance(CurrencyTypes::Mansion), told = Mansion().GetUpgradeCost(armory);
        const bool began = Mansion().StartUpgrade(armory);
        // Asked also when the first call was refused, since a second one must not succeed then
        // either.
        EXPECT_FALSE(Mansion().StartUpgrade(armory)) << "the second tap of two";
        if (!began)
            break;
        EXPECT_NEAR(silver - Balance(CurrencyTypes::Mansion), told, 1e-6);
        prices.push_back(told);
        // Read while the work goes on, so the look belongs to the old level: levels 1 to 3 show 1,
        // levels 4 to 7 show 2, levels 8 and 9 show 3.
        looks.push_back(Mansion().GetArtStateIndex(armory));
        minutes.push_back(int(std::round(Mansion().GetUpgradeMinutesLeft(armory))));
        const int level = Record(Armory).level;
        const double gold = Balance(CurrencyTypes::Hard);
        EXPECT_TRUE(Mansion().SkipUpgrade(armory));
        EXPECT_FALSE(Mansion().SkipUpgrade(armory));
        // Five gold for each level that the room had, for example 15 at level 3. The refused
        // second skip lies in between, so it must have cost nothing.
        EXPECT_EQ(gold - Balance(CurrencyTypes::Hard), 5 * level);
        EXPECT_EQ(Record(Armory).level, level + 1);
    }
    EXPECT_GT(prices.size(), 4u);
    // With less_equal as the order, two equal neighbours count as unsorted, so this demands a
    // strict rise.
    EXPECT_TRUE(std::ranges::is_sorted(prices, std::less_equal())) << "each costs more than the last";
    EXPECT_TRUE(std::ranges::is_sorted(minutes, std::less_equal())) << "and takes longer";
    EXPECT_EQ(looks, (std::vector<int>{1, 1, 1, 2, 2, 2, 2, 3, 3}));
    EXPECT_NEAR(Mansion().GetCurrencyPerMinuteForRoom(armory) * 60, 2, 0.001);
    EXPECT_EQ(log.Errors(), "");
}

// The rate changes at the end of the work, but what waited was made at the old one. Here 0.75 an
// hour over 4 hours gives 3, and level 2 makes 1 an hour.
TEST_F(MansionServiceTest, WhatWaitsInARoomStaysWhenItGetsFaster)
{
    HireCapos(20);
    const MansionRoomSettings& library = Room(Library);
    Mansion().UnlockRoom(library);
    Mansion().CollectRoomCurrency(library);
    Wait(240);
    EXPECT_NEAR(Mansion().GetRoomCurrentCurrency(library), 3, 0.01);
    Give(CurrencyTypes::Mansion, 50);
    ASSERT_TRUE(Mansion().StartUpgrade(library));
    EXPECT_FALSE(Mansion().SkipUpgrade(library)) << "without gold";
    Wait(30);
    EXPECT_NEAR(Mansion().GetRoomCurrentCurrency(library), 3, 0.01);
    Wait(90); // 60 of them after the work
    EXPECT_EQ(Record(Library).level, 1) << "as long as nobody is in the house";
    // This call raises the level, an hour after the work was over. That hour already counts at the
    // new rate: 3 + 1 = 4. If only the rate changed, the 240 minutes from before and the 60 after
    // would show 5.
    Mansion().UpdateScene();
    EXPECT_EQ(Record(Library).level, 2);
    EXPECT_NEAR(Mansion().GetRoomCurrentCurrency(library), 4, 0.01) << "as if he had stayed";
    Wait(60);
    EXPECT_NEAR(Mansion().GetRoomCurrentCurrency(library), 5, 0.01);
}

// Money and what it buys have to reach the save together.
TEST_F(MansionServiceTest, WheneverTheGameIsKilledWhatWasPaidForIsThere)
{
    Mansion().UnlockRoom(Room(Armory));
    Give(CurrencyTypes::Mansion, 60);
    Give(CurrencyTypes::Hard, 10);
    SaveGameService::SaveGame();
    Run(1);
    // Each case goes on from the one before. Silver goes from 60 to 160 by the office's first 100,
    // then to 110 by the furniture; the skip ends that same upgrade for 5 of the 10 gold.
    const struct
    {
        std::function<void()> act;
        std::function<double()> left;   // money, or what waits
        std::function<bool()> happened; // what he got for it
        double before, after;
    } cases[] = {
        {[] { Mansion().CollectRoomCurrency(Room(Office)); }, [] { return Balance(CurrencyTypes::Mansion); },
         [] { return Record(Office).lastClaimTicks != -1; }, 60, 160},
        {[] { Mansion().StartUpgrade(Room(Armory)); }, [] { return Balance(CurrencyTypes::Mansion); },
         [] { return Record(Armory).IsUpgrading(); }, 160, 110},
        {[] { Mansion().SkipUpgrade(Room(Armory)); }, [] { return Balance(CurrencyTypes::Hard); },
         [] { return Record(Armory).level == 2; }, 10, 5},
    };
    for (const auto& [act, left, happened, before, after] : cases)
    {
        act();
        KillAtEachFrame(
            [&]
            {
                // Only two states are allowed: nothing has happened and the money is as before, or
                // all of it has. Money gone without the goods, or goods without the payment,
                // fails.
                EXPECT_EQ(left(), happened() ? after : before);
                return happened();
            });
    }
}

// Four kinds of listeners throw, yet the money, the record and the result of each call must come
// out as if nobody had listened.
TEST_F(MansionServiceTest, AnErrorOfSomebodyWhoHearsOfItChangesNothing)
{
    auto fail = [] { throw Error("he dropped his cup"); };
    EventManager::Listen<FlyoutService::FlyoutEvent_RequestPlay>(fail);
    EventManager::Listen<HardCurrencyEvent>(fail);
    EventManager::Listen<Au_UpgradeRoom>(fail);
    EventManager::Listen<MansionEvent>(fail);
    Give(CurrencyTypes::Mansion, 0);
    Mansion().CollectRoomCurrency(Room(Office));
    // Would pay again if the error had kept the first collection from being recorded.
    Mansion().CollectRoomCurrency(Room(Office));
    EXPECT_NEAR(Balance(CurrencyTypes::Mansion), 100, 0.01);
    Mansion().UnlockRoom(Room(Armory));
    Give(CurrencyTypes::Hard, 5);
    // Paid from the office's 100; the 5 gold above are exactly one skip at level 1.
    EXPECT_TRUE(Mansion().StartUpgrade(Room(Armory)));
    EXPECT_TRUE(Mansion().SkipUpgrade(Room(Armory)));
    EXPECT_EQ(Record(Armory).level, 2);
}

TEST_F(MansionServiceTest, WithoutTheTableOfSilverCoinsTheOtherRoomsWorkOn)
{
    // One column is absent and the limit is no number, which makes the two different errors
    // expected below.
    CSVLoader::AssignRemoteCSVs("Currency_Data",
                                "Currency_Data,,\ntext,number,number\nid,silvercoin_limit,other\nA,x,1\n");
    Ref<MansionSettings> settings = SettingsAssets::Get<MansionSettings>();
    settings->LoadCurrencySettingsFromCsv();
    CSVLoader::ResetLoadedCSVs();
    EXPECT_TRUE(log.Has(Severity::Error, "Missing value for silvercoin_dailygen in Currency_Data"));
    EXPECT_TRUE(log.Has(Severity::Error, "Invalid value for silvercoin_limit in Currency_Data"));
    // An office that nobody has collected from would otherwise offer 100 and count as full. The
    // progress must be a plain 0 as well: 0 divided by 0 is not a number and compares equal to
    // nothing.
    EXPECT_EQ(Mansion().GetRoomCurrentCurrency(Room(Office)), 0);
    EXPECT_EQ(Mansion().GetRoomCurrencyNormalisedProgress(Room(Office)), 0);
    Mansion().UnlockRoom(Room(Armory));
    EXPECT_EQ(Mansion().GetRoomCurrentCurrency(Room(Armory)), 10);
}

// A skip costs five gold a level: 15 at level 3, and 20 at level 4 once the free one is used up.
TEST_F(MansionServiceTest, TheArmorysFirstSkipIsFreeUntilItIsTaken)
{
    Mansion().UnlockRoom(Room(Armory));
    Record(Armory).level = 3; // he has waited for the first pieces
    EXPECT_EQ(Mansion().GetUpgradeSkipCost(Room(Armory)), 15);
    // The fixture has marked the free skip as taken; empty flags make it due again.
    Save().ftueFlags = {};
    EXPECT_EQ(Mansion().GetUpgradeSkipCost(Room(Armory)), 0);
    BalanceBot::IsBalanceBotRunning = true;
    EXPECT_EQ(Mansion().GetUpgradeSkipCost(Room(Armory)), 15) << "the automated player";
    // The flag is static and would outlast this test.
    BalanceBot::IsBalanceBotRunning = false;
    Give(CurrencyTypes::Mansion, 10'000);
    Give(CurrencyTypes::Hard, 0);
    // The work has to begin before it can be skipped, and && keeps that order. With no gold at
    // all, only a free skip can succeed.
    EXPECT_TRUE(Mansion().StartUpgrade(Room(Armory)) && Mansion().SkipUpgrade(Room(Armory)));
    EXPECT_EQ(Mansion().GetUpgradeSkipCost(Room(Armory)), 20);
}

TEST_F(MansionServiceTest, ExperienceMakesLevelsWhoseRewardsComeInTheirOrder)
{
    // Whole numbers are levels, fractions the way to the next one. Exactly 10 points are still 0;
    // more than that is needed. The steps widen: from 20 to 25 points is half a level, from 40 to
    // 50 as well.
    const std::pair<double, float> expected[] = {{-5, 0},   {10, 0},    {10.5, 1.05f}, {15, 1.5f}, {20, 2},
                                                 {25, 2.5}, {40, 3.5f}, {50, 4},       {80, 5}};
    for (const auto& [xp, progress] : expected)
        EXPECT_FLOAT_EQ(Mansion().GetLevelProgressFromXp(xp), progress) << xp;
    Mansion().AwardXp(10);
    EXPECT_FALSE(Mansion().IsRewardReadyForClaim());
    Mansion().AwardXp(1);
    EXPECT_TRUE(Mansion().IsRewardReadyForClaim());
    // The reward of level 0 is still open, so a later one may not be taken.
    EXPECT_THROW(Mansion().LevelRewardClaimed(1), GameException);
    Mansion().LevelRewardClaimed(0);
    EXPECT_TRUE(Mansion().IsLevelRewardClaimed(0));
    EXPECT_FALSE(Mansion().IsRewardReadyForClaim());
}

// No room of ours has such a list.
TEST(CurrencyGenerationTest, RatesFollowAListOrAFormula)
{
    CurrencyGenerationSettingsManualProgression list;
    // Pairs of a level and the rate from that level on. Level 2 has no entry and keeps the rate of
    // level 1; its next rate is 2, from level 3. Past the last entry, the last one stands for the
    // next too.
    list.manualPayoutValues = {{1, 1}, {3, 2}, {6, 4}};
    const struct
    {
        int level;
        double rate, next;
        int from;
    } cases[] = {{0, 0, 1, 1}, {1, 1, 2, 3}, {2, 1, 2, 3}, {3, 2, 4, 6}, {9, 4, 4, 6}};
    for (const auto& [level, rate, next, from] : cases)
    {
        const MansionRoomData room{.level = level};
        EXPECT_EQ(list.GetCurrencyPerMinuteForRoom(room), rate) << level;
        EXPECT_EQ(list.GetNextCurrencyPerMinuteForRoom(room), next) << level;
        EXPECT_EQ(list.GetNextLevelRequirementForRoom(room), from) << level;
    }
    CurrencyGenerationSettingsFormula formula;
    EXPECT_EQ(formula.GetNextCurrencyPerMinuteForRoom({}), 5);
    EXPECT_EQ(formula.GetNextCurrencyPerMinuteForRoom({.level = 2, .currencyPerMinute = 10}), 30);
}
