/*
 * Plans reminders and watches what reaches a notification service on a private message bus.
 * Nothing waits in real time for a reminder: the tests shift the device's clock and call Update,
 * which does the work and tells whether the player tapped. The fixture takes the focus away from
 * the game, because reminders are shown only then, and clears the shared state after each test.
 */
#include "engine/outside/reminders.h"

#include "engine/core/date_time.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "tests/outside/fake_desktop.h"

class RemindersTest : public testing::Test
{
protected:
    RemindersTest() { AppFocus::Set(false); }
    // Reminders outlive a test, so the connection is closed and a tap that nobody fetched is
    // thrown away before the next one.
    ~RemindersTest() override
    {
        AppFocus::Set(true);
        Reminders::Close();
        Reminders::TakeTapped();
    }

    static void PassTime(double seconds)
    {
        Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::FromSeconds(seconds).ticks);
    }
    // The condition never holds, so this runs all 20 frames, about a tenth of a second: time
    // enough to show that nothing happens.
    static bool UpdateForAWhile()
    {
        return UpdateUntil([] { return false; }, 20);
    }
    Log::Capture log;
};

TEST_F(RemindersTest, ComeInTimeAndOnlyWhileThePlayerLooksElsewhere)
{
    FakeDesktop desktop;
    Reminders::Plan({"case", "Game", "A case", 60});
    Reminders::Plan({"room", "Game", "A room", 120});
    PassTime(59);
    UpdateForAWhile();
    EXPECT_EQ(desktop.Shown(), std::vector<std::string>());
    PassTime(-3600); // somebody sets the clock
    // Lets the jump be noticed by itself. Without this call, both shifts would look like a single
    // one. The 59 seconds before it still count, so 2 more make the 60.
    Reminders::Update();
    PassTime(2);
    UpdateUntil([&] { return !desktop.Shown().empty(); });
    EXPECT_EQ(desktop.Shown(), std::vector<std::string>{"A case"});

    AppFocus::Set(true);
    PassTime(3600);
    UpdateForAWhile();
    EXPECT_EQ(desktop.Shown().size(), 1u);
    EXPECT_EQ(log.Text(), "");
}

TEST_F(RemindersTest, AfterANightsSleepTheyComeOneByOne)
{
    FakeDesktop desktop;
    // Planned out of order, to show that the time decides and not the order of the calls.
    for (const int minutes : {60, 15, 90})
        Reminders::Plan({"", "Game", std::to_string(minutes), minutes * 60.0});
    PassTime(8 * 3600);
    auto shownAfter = [&](double seconds)
    {
        PassTime(seconds);
        UpdateForAWhile();
        return Join(desktop.Shown(), " ", std::identity());
    };
    UpdateUntil([&] { return !desktop.Shown().empty(); });
    // The gaps are kept after the sleep: 60 is due 45 minutes after 15, so 44 are too few and 46
    // enough. 90 follows at 75, reached with 76.
    EXPECT_EQ(shownAfter(44 * 60), "15");
    EXPECT_EQ(shownAfter(2 * 60), "15 60");
    EXPECT_EQ(shownAfter(30 * 60), "15 60 90");
}

TEST_F(RemindersTest, ATapIsToldOnceAndNothingStaysBehind)
{
    FakeDesktop desktop;
    // The count is captured by value, since the inner function is called after the outer one has
    // returned.
    auto isClosed = [&](size_t count)
    { return [&, count] { return desktop.Calls("CloseNotification").size() == count; }; };
    for (const char* id : {"case", "room"})
        Reminders::Plan({id, "Game", id, 0});
    EXPECT_FALSE(UpdateUntil([&] { return desktop.Shown().size() == 2; }));
    EXPECT_FALSE(UpdateForAWhile()) << "the desktop's answers arrive";
    desktop.Tap(77); // of another program
    EXPECT_FALSE(UpdateForAWhile());
    desktop.Tap(2);
    std::string tapped;
    // Fetching a tap also removes it, so the condition stores it for the check below.
    EXPECT_TRUE(UpdateUntil([&] { return !(tapped = Reminders::TakeTapped()).empty(); }));
    EXPECT_EQ(tapped, "room");
    EXPECT_FALSE(UpdateForAWhile());
    EXPECT_EQ(Reminders::TakeTapped(), "");

    Reminders::Clear();
    UpdateUntil(isClosed(2));
    EXPECT_TRUE(isClosed(2)());
    Reminders::Plan({"late", "Game", "Right before the end", 0});
    Reminders::Update();
    // Follows the Update at once, before the desktop's answer to the new notification can be
    // handled.
    Reminders::Close();
    UpdateUntil(isClosed(3));
    EXPECT_TRUE(isClosed(3)()) << "also one that the desktop hadn't answered yet";
}

TEST_F(RemindersTest, ADesktopWithoutThemCostsNothing)
{
    // The log lives through the whole test, so the number counts on: 1 after the first try, 2
    // after the second.
    auto remind = [this](int told)
    {
        Reminders::Plan({"case", "Game", "A case", 0});
        UpdateUntil([&] { return log.Count(Severity::Info) == told; });
        EXPECT_EQ(log.Count(Severity::Info), told);
        Reminders::Close();
    };
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
    remind(1);
    const FakeBus nobodyOnIt;
    remind(2);
    EXPECT_EQ(log.Text(Severity::Warning), "");
}

TEST_F(RemindersTest, NobodyWaitsForABusThatKeepsSilent)
{
    const FakeBus silent(false);
    // Real time, as the device's clock is the one that tests move.
    const auto start = std::chrono::steady_clock::now();
    Reminders::Plan({"case", "Game", "A case", 0});
    Reminders::Update();
    Reminders::Update();
    Reminders::Close();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5)) << "the bus would take 25";
    EXPECT_EQ(log.Text(), "");
}
