#include "engine/outside/reminders.h"

#include "engine/core/date_time.h"
#include "engine/core/log.h"
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "tests/outside/fake_desktop.h"

class RemindersTest : public testing::Test
{
protected:
    RemindersTest() { AppFocus::Set(false); }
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
    // Frames, until the bus has had time for everything
    static bool Update()
    {
        bool hasTapped = false;
        for (int frame = 0; frame < 20; ++frame)
        {
            hasTapped |= Reminders::Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return hasTapped;
    }
    Log::Capture log;
};

TEST_F(RemindersTest, ComeInTimeAndOnlyWhileThePlayerLooksElsewhere)
{
    FakeDesktop desktop;
    Reminders::Plan({"case", "Game", "A case", 60});
    Reminders::Plan({"room", "Game", "A room", 120});
    PassTime(59);
    Update();
    EXPECT_EQ(desktop.Shown(), std::vector<std::string>());
    PassTime(-3600); // somebody sets the clock
    Update();
    PassTime(2);
    Update();
    EXPECT_EQ(desktop.Shown(), std::vector<std::string>{"A case"});

    AppFocus::Set(true);
    PassTime(3600);
    Update();
    EXPECT_EQ(desktop.Shown().size(), 1u);
    EXPECT_EQ(log.Lines().size(), 0u);
}

TEST_F(RemindersTest, ATapIsToldOnceAndNothingStaysBehind)
{
    FakeDesktop desktop;
    for (const char* id : {"case", "room"})
        Reminders::Plan({id, "Game", id, 0});
    EXPECT_FALSE(Update());
    desktop.Tap(77); // of another program
    EXPECT_FALSE(Update());
    desktop.Tap(2);
    EXPECT_TRUE(Update());
    EXPECT_FALSE(Update());
    EXPECT_EQ(Reminders::TakeTapped(), "room");
    EXPECT_EQ(Reminders::TakeTapped(), "");

    Reminders::Clear();
    Update();
    EXPECT_EQ(desktop.Calls("CloseNotification").size(), 2u);
    Reminders::Plan({"late", "Game", "Right before the end", 0});
    Reminders::Update();
    Reminders::Close();
    EXPECT_EQ(desktop.Shown().size(), 3u);
    EXPECT_EQ(desktop.Calls("CloseNotification").size(), 3u) << "also one that the desktop hadn't answered yet";
}

TEST_F(RemindersTest, ADesktopWithoutThemCostsNothing)
{
    auto remind = []
    {
        Reminders::Plan({"case", "Game", "A case", 0});
        Update();
        Reminders::Close();
    };
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
    remind();
    FakeBus nobodyOnIt;
    remind();
    EXPECT_EQ(log.Count(Severity::Warning) + log.Count(Severity::Error), 0);
    EXPECT_EQ(log.Count(Severity::Info), 2);
}
