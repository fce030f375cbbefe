/*
 * Checks which reminders are planned when the player looks away from the game. Taking the focus
 * with AppFocus::Set(false) leads to a plan and giving it back empties it, so most tests prepare
 * the save, look away, read the plan as text and return. Others follow one reminder through a fake
 * desktop to the tap that leads back, and the device's token into the account.
 */
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "engine/outside/reminders.h"
#include "game/backend/messaging_service.h"
#include "game/backend/server_service.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/hud/push_notification_service.h"
#include "game/server/back_end_operations.h"
#include "game/state/time_service.h"
#include "tests/outside/fake_desktop.h"
#include "tests/program/game_test.h"

class RemindersInGameTest : public GameTest
{
protected:
    RemindersInGameTest()
    {
        RunUntil([&] { return IsInCity(); });
        Run(0.5);
    }
    // The focus is static and outlives the test, so a test that ends while looking away would
    // leave the next game in the background.
    ~RemindersInGameTest() override { AppFocus::Set(true); }

    static constexpr const char* freeCase = "Rewarded Ad Silver Briefcase"; // in the save
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static std::int64_t In(double minutes)
    {
        return (Service::Get<TimeService>().TimeUTC() + TimeSpan::FromMinutes(minutes)).ticks;
    }
    static double UntilMidnight() { return Service::Get<TimeService>().TimeUntilMidnight().TotalMinutes(); }

    // What he will be reminded of: "case 75, ledger 90", in minutes
    static std::string Planned()
    {
        std::string planned;
        // The id is cut at its first underscore and the time rounded to minutes:
        // "silver_briefcase_push_notif" in 4500 seconds becomes "silver 75".
        for (const Reminders::Reminder& reminder : Reminders::Planned())
            planned += Format("{0}{1} {2}", planned.empty() ? "" : ", ", reminder.id.substr(0, reminder.id.find('_')),
                              int(std::round(reminder.seconds / 60)));
        return planned;
    }
    static std::string LookAway()
    {
        AppFocus::Set(false);
        std::string planned = Planned();
        AppFocus::Set(true);
        EXPECT_EQ(Reminders::Planned().size(), 0u);
        return planned;
    }
};

// The first save has nothing of what they tell about.
TEST_F(GameTest, WhoeverLooksAwayBeforeHeIsLetInIsRemindedOfNothing)
{
    // Looks away and back in every frame of the start, so no moment of loading is left out.
    while (!IsInCity())
    {
        AppFocus::Set(false);
        EXPECT_TRUE(Reminders::Planned().empty());
        AppFocus::Set(true);
        Step();
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(RemindersInGameTest, OnlyWhatWillBeSoIsPromised)
{
    EXPECT_EQ(LookAway(), "") << "somebody new has no ledger, no presents and nobody at work";
    Save().timedAdProducts = {{In(60), freeCase}};
    Save().mansionRooms[MansionRoomType::Kitchen].upgradeEndTicks = In(-5);
    // The reminder comes 15 minutes after the case is ready. The kitchen was finished five minutes
    // ago and is not announced any more.
    EXPECT_EQ(LookAway(), "silver 75");
    Save().mansionRooms[MansionRoomType::Gym].upgradeEndTicks = In(40);
    Save().mansionRooms[MansionRoomType::Office].upgradeEndTicks = In(50);
    // The mansion gets one reminder, for its earliest room, and each place in the order adds 15
    // minutes: 40 + 15 = 55 for the mansion, 60 + 30 = 90 for the case. With "offline" in front,
    // below, both move back by another 15.
    EXPECT_EQ(LookAway(), "mansion 55, silver 90");

    CityIncome::CurrencyPerMinute = 100;
    Save().CityData.CityIndex = 1;
    // The time until the offline reminder grows by 15 minutes with each hired capo; the first
    // place in the order adds its own 15.
    const int watched = 15 * CapoService::NumHiredCapos();
    EXPECT_EQ(LookAway(), Format("offline {0}, mansion 70, silver 105", watched + 15));

    // The envelope of the first week goes before all that, once today's is taken.
    Save().timedAdProducts.clear();
    Save().mansionRooms.clear();
    Save().CityData.CityIndex = 2;
    // Day 0 was taken just now, so the next envelope waits for midnight. The steps of 15 minutes
    // go on: first week, offline, daily.
    Save().loginRewards_FirstWeekClaimed = {0};
    Save().loginRewards_FirstWeekLastTimeClaimed = In(0);
    const double midnight = UntilMidnight();
    EXPECT_EQ(LookAway(), Format("firstweek {0}, offline {1}, daily {2}", int(std::round(midnight + 15)), watched + 30,
                                 int(std::round(midnight + 45))));
    EXPECT_EQ(log.Errors(), "");
}

// He starts the game, and reads something else until it is there.
TEST_F(RemindersInGameTest, WhoeverLooksAwayWhileHeIsLetInIsRemindedToo)
{
    Save().timedAdProducts = {{In(60), freeCase}};
    SaveGameService::SaveGame();
    Start();
    // The focus goes after the login but before the city, so the rest of the start happens while
    // he is away and must still end in a plan.
    RunUntil([&] { return ServerService::UserLoggedIn(); });
    AppFocus::Set(false);
    Run(15);
    EXPECT_EQ(Planned(), "silver 75");
    AppFocus::Set(true);
    EXPECT_EQ(Planned(), "");
}

TEST_F(RemindersInGameTest, WhoeverSwitchesThemOffHearsNothing)
{
    auto press = [&]
    {
        auto& settings = Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Account_Settings);
        Run(0.5);
        TapControl(*settings.GetObject().FindChild("Window/Content/Reminders/Switch"));
        Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Account_Settings);
        Run(0.5);
    };
    auto isReminded = []
    {
        // Set anew each time, so that the switch alone decides between a reminder and none.
        Save().timedAdProducts = {{In(60), freeCase}};
        return LookAway() != "";
    };
    EXPECT_TRUE(isReminded());
    press();
    EXPECT_FALSE(isReminded());
    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_FALSE(isReminded()) << "this device keeps it";
    press();
    EXPECT_TRUE(isReminded());
}

TEST_F(RemindersInGameTest, ATapLeadsBackAndIsHeard)
{
    FakeDesktop desktop;
    std::string opened;
    EventManager::Listen<PushNotificationOpenedEvent>([&](const PushNotificationOpenedEvent& event)
                                                      { opened += event.PushNotificationId; });
    // Ready in 1 minute, so the reminder is due after 16; the clock then jumps 17 minutes and
    // passes that moment at once.
    Save().timedAdProducts = {{In(1), freeCase}};
    AppFocus::Set(false);
    Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::FromMinutes(17).ticks);
    UpdateUntil([&] { return desktop.Shown().size() == 1; });
    ASSERT_EQ(desktop.Shown().size(), 1u) << "also when many minutes have passed at once";
    UpdateUntil([] { return false; }, 20); // the desktop's answer arrives
    desktop.Tap(1);
    bool hasTapped = false;
    // The condition never holds, so a true result has another cause, here the tap.
    for (int frame = 0; frame < 100 && !hasTapped; ++frame)
        hasTapped = UpdateUntil([] { return false; }, 20);
    EXPECT_TRUE(hasTapped);
    AppFocus::Set(true);
    EXPECT_EQ(opened, "silver_briefcase_push_notif");
    UpdateUntil([&] { return !desktop.Calls("CloseNotification").empty(); });
    EXPECT_EQ(desktop.Calls("CloseNotification").size(), 1u);
}

TEST_F(RemindersInGameTest, TheAccountKeepsTheTokenAndNoLogDoes)
{
    Run(0.5);
    // Taken before the new start, to show below that the same token is still in use after it.
    const std::string token = Service::Get<MessagingService>().DeviceToken();
    EXPECT_GE(token.size(), 16u);
    EXPECT_EQ(Accounts::Get(ServerService::User().UserData.UserMasterId).deviceToken, token);
    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_EQ(Service::Get<MessagingService>().DeviceToken(), token);
    EXPECT_EQ(log.Text().find(token), std::string::npos) << log.Text();
}
