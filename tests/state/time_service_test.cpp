/*
 * Drives a TimeService with a scripted server and a loop whose seconds each test decides, then
 * compares the clock with what the server or the device said. Say sets the answer for the next
 * poll, Start brings up the service and loop.Run lets time pass, so the order of these three
 * decides which answer counts. Polls lie a minute apart, and several runs end just before or just
 * after a full minute for that reason. Later tests cover what else hangs on the clock: new days,
 * time scales, pauses and skips.
 */
#include "engine/core/text.h"
#include "game/backend/server_service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "tests/state/clock_test.h"

class TimeServiceTest : public ClockTest
{
protected:
    // 2030 is no leap year, so the next day is 1 March, which the test that crosses midnight
    // relies on.
    TimeServiceTest() { Say(R"({"zone":"UTC","now":"2030-02-28T12:00:00Z"})"); }
    ~TimeServiceTest() override
    {
        // These flags are static and would otherwise stay set for whatever test runs next.
        BalanceBot::IsBalanceBotRunning = false;
        CitySceneState::SceneActive = CitySceneState::IsCityTransitionInProgress = false;
    }

    // Within the few frames that a start or a poll takes.
    static void ExpectTime(const TimeService& clock, DateTime expected)
    {
        EXPECT_NEAR((clock.TimeUTC() - expected).TotalSeconds(), 0, 0.3) << ToText(clock.TimeUTC());
    }
};

TEST_F(TimeServiceTest, FollowsTheServerWhateverTheDeviceSays)
{
    TimeService& clock = Start();
    ExpectTime(clock, serverTime);
    Time::SetDeviceUtc(0);
    // Scale 0 stops the game, but not the clock, the polls or the time played, which are all
    // measured below at this scale.
    clock.SetTimeScale(0);
    loop.Run(0.1);
    EXPECT_EQ(polls, 2) << "the computer may have slept, so the server is asked at once";
    Say(R"({"now":"2030-02-28T12:00:50Z"})");
    ExpectTime(clock, serverTime);
    loop.Run(50);
    ExpectTime(clock, serverTime + TimeSpan::FromSeconds(50));
    EXPECT_EQ(polls, 2);
    // A second has 1e7 ticks, so this is 50 seconds, give or take 0.3.
    EXPECT_NEAR(double(SaveGameService::SaveData().TotalPlayTimeTicks), 50e7, 0.3e7);

    Say("\"01/03/2030\"");
    // The second poll was about 50 seconds ago, so these 15 bring the third. The date has no time
    // of day, so the clock starts at midnight and has counted some 5 seconds when it is checked.
    // The day comes before the month.
    loop.Run(15);
    EXPECT_EQ(polls, 3);
    EXPECT_EQ(clock.TimeUTC().Date(), DateTime::From(2030, 3, 1));
    EXPECT_LT(clock.TimeUTC().TimeOfDay(), TimeSpan::FromSeconds(15));
    EXPECT_EQ(clock.TimeSinceEpoch_Ticks(), (clock.TimeUTC() - DateTime::From(1970, 1, 1)).ticks);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TimeServiceTest, WithoutAnAnswerTheDeviceCountsUntilTheNextPoll)
{
    struct
    {
        const char* text;
        // Three ways to fail: an error status, a text that is no JSON, and JSON whose time can't
        // be read.
        const char* error;
    } failures[] = {{"down", "The server answered with status 503"}, {"2030-02-28", ""}, {R"({"now":"soon"})", ""}};
    for (const auto& failure : failures)
    {
        const Log::Capture log;
        Say(failure.text, failure.error);
        DateTime begin{Time::DeviceUtc()};
        TimeService& clock = Start();
        ExpectTime(clock, begin);
        EXPECT_TRUE(log.Has(Severity::Error, "Failed to poll the time!\nError: ")) << failure.text;
        // One second short of the next poll, so the device's time must still hold. The 1.5 seconds
        // below carry the clock past the minute.
        loop.Run(59);
        ExpectTime(clock, begin + TimeSpan::FromSeconds(59));
        Say("\"2030-02-28T12:00:00Z\"");
        loop.Run(1.5);
        EXPECT_LT((clock.TimeUTC() - serverTime).TotalSeconds(), 2) << failure.text;
    }
}

TEST_F(TimeServiceTest, ALostNetworkInterruptsOnlyWhoIsLoggedIn)
{
    Heard<ConnectionInteruptEvent> interrupted;
    TimeService& clock = Start();
    Http::SetNetworkReachable(false);
    // One poll falls due here with nobody logged in. The next run ends at 121 seconds and takes in
    // a second one, now with a user.
    loop.Run(61);
    EXPECT_EQ(interrupted.count, 0);
    auto& server = World::Current().NewObject("Server").Add<ServerService>();
    server.InitEssentials().Forget();
    server.SetUser({});
    loop.Run(60);
    EXPECT_EQ(interrupted.count, 1);
    ExpectTime(clock, serverTime + TimeSpan::FromSeconds(121));
    EXPECT_EQ(polls, 1);

    // Whatever a listener does, the next poll is a minute away.
    EventManager::Listen<ConnectionInteruptEvent>([] { throw Error("no popup"); });
    // Two more polls fall due, at 180 and 240 seconds. The later event shows that the exception
    // thrown at the earlier one didn't stop the polling.
    loop.Run(120);
    EXPECT_EQ(interrupted.count, 3);
}

TEST_F(TimeServiceTest, ANewDayIsGreetedOnceFromTheThirdCityOn)
{
    Say("\"2030-02-28T23:59:50Z\"");
    Heard<OnNewDayEvent> newDay;
    TimeService& clock = Start();
    EventManager::Fire(UserLoggedInEvent{}, std::string("test"));
    loop.Run(9);
    EXPECT_NEAR(clock.TimeUntilMidnight().TotalSeconds(), 1, 0.3);
    loop.Run(3);
    EXPECT_EQ(clock.TimeUTC().Month(), 3);
    EXPECT_EQ(newDay.count, 0);
    // Cities count from 0, so 2 is the third. Midnight passed about two seconds ago, yet the event
    // still comes: the day stays ungreeted until the city is reached.
    SaveGameService::SaveData().CityData.CityIndex = 2;
    loop.Run(1);
    EXPECT_EQ(newDay.count, 1);

    // No frame runs between the skip and the checks, so they can be exact. At midnight itself a
    // whole day is left, not zero.
    clock.SkipTime(clock.TimeUntilMidnight(), false);
    EXPECT_EQ(clock.TimeUTC().TimeOfDay(), TimeSpan());
    EXPECT_EQ(clock.TimeUntilMidnight(), TimeSpan::FromHours(24));
    loop.Run(1);
    EXPECT_EQ(newDay.count, 2);
}

TEST_F(TimeServiceTest, SlowMotionGoesBackToTheSpeedOfTheFight)
{
    TimeService& clock = Start();
    clock.SetShootoutTimeScale(2);
    EXPECT_EQ(Time::Scale(), 2);
    // The curve multiplies the speed of the fight, so its first value gives 0.5 * 2 = 1.
    clock.StartSloMoEffect(Curve({{0, 0.5f}, {1, 0.5f}, {2, 1}}), 2);
    loop.Run(0.5);
    EXPECT_FLOAT_EQ(Time::Scale(), 1);

    // It waits while the game is paused.
    EventManager::Fire(TimeService::PauseRequest{true}, "test");
    loop.Run(5);
    EXPECT_EQ(Time::Scale(), 0);
    EventManager::Fire(TimeService::PauseRequest{false}, "test");
    // Right after the pause the scale is the curve's 0.5 alone. A second later the effect is 1.5
    // seconds old, the curve stands at 0.75, and 0.75 * 2 = 1.5 shows that the fight's speed
    // counts again.
    EXPECT_FLOAT_EQ(Time::Scale(), 0.5f);
    loop.Run(1);
    EXPECT_NEAR(Time::Scale(), 1.5f, 0.05f);
    EXPECT_TRUE(clock.slowMoActive());
    loop.Run(1);
    EXPECT_FALSE(clock.slowMoActive());
    EXPECT_EQ(Time::Scale(), 2);

    EventManager::Fire(TimeService::PauseRequest{true}, "test");
    EventManager::Fire(TimeService::PauseRequest{false}, "test");
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(TimeServiceTest, DevelopersMultiplyEveryTimeScale)
{
    TimeService& clock = Start();
    clock.SetDebugTimeMultiplier(0.25f, false);
    EXPECT_EQ(Time::Scale(), 1);
    clock.ToggleDebugTime();
    EXPECT_EQ(Time::Scale(), 0.25f);
    clock.SetTimeScale(2);
    EXPECT_EQ(Time::Scale(), 0.5f);
    // Writing the field alone changes nothing yet; the scale in force stays 2 * 0.25.
    clock.DebugTimeMultiplier = 3;
    EXPECT_EQ(Time::Scale(), 0.5f);
    clock.ToggleDebugTime();
    EXPECT_EQ(Time::Scale(), 2);
    clock.SetDebugTimeMultiplier(4, true);
    EXPECT_EQ(Time::Scale(), 8);
}

TEST_F(TimeServiceTest, ASkipWaitsForTheCameraBetweenTwoCities)
{
    TimeService& clock = Start();
    Heard<TimeSkipEvent> skipped;
    Heard<OfflineTimeEvent> offline;
    clock.SkipTime(TimeSpan::FromHours(1), true);
    ExpectTime(clock, serverTime + TimeSpan::FromHours(1));
    EXPECT_EQ(skipped.last.TimeSkipped, TimeSpan::FromHours(1));
    EXPECT_EQ(offline.last.OfflineTime, TimeSpan::FromHours(1));

    CitySceneState::SceneActive = CitySceneState::IsCityTransitionInProgress = true;
    // Both skips have to wait, the empty one too. Once the transition is over each has run exactly
    // once: 1 + 2 + 0 hours, and three events in all.
    clock.SkipTime(TimeSpan::FromHours(2), true);
    clock.SkipTime(TimeSpan(), true);
    EXPECT_EQ(skipped.count, 1);
    CitySceneState::IsCityTransitionInProgress = false;
    EventManager::Fire("CityTransitionCompleteEvent");
    EventManager::Fire("CityTransitionCompleteEvent");
    ExpectTime(clock, serverTime + TimeSpan::FromHours(3));
    EXPECT_EQ(skipped.count, 3);
    EXPECT_EQ(offline.count, 1);
}

TEST_F(TimeServiceTest, AGameWithAClockOfItsOwnTakesTheDeviceAlong)
{
    TimeService& clock = Start();
    BalanceBot::IsBalanceBotRunning = true;
    // The device's clock now starts at tick 0 and moves with the game. The server's answer is
    // ignored: the hour skipped and the second run give 3601 seconds, not a date in 2030.
    Time::FollowGame(0);
    clock.SkipTime(TimeSpan::FromHours(1), false);
    Say("\"2030-02-28T12:00:00Z\"");
    loop.Run(1);
    EXPECT_NEAR(TimeSpan{clock.TimeUTC().ticks}.TotalSeconds(), 3601, 0.3);
    for (float scale : {20.0f, 0.5f, 0.0f, 3.0f})
    {
        DateTime before = clock.TimeUTC();
        clock.SetTimeScale(scale);
        EXPECT_EQ(clock.TimeUTC(), before);
        loop.Run(10);
        EXPECT_NEAR((clock.TimeUTC() - before).TotalSeconds(), 10 * scale, 0.01) << scale;
        EXPECT_EQ(clock.TimeUTC().ticks, Time::DeviceUtc()) << "the back end goes by it";
    }
    // Slow motion is refused in this mode, so the scale stays at the 3 that the loop set last.
    clock.StartSloMoEffect(Curve({{0, 0.1f}}), 5);
    loop.Run(1);
    EXPECT_EQ(Time::Scale(), 3);
}
