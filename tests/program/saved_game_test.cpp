#include "engine/loop/time.h"
#include "game/framework/service.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"
#include "tests/state/late_game_model.h"

class SavedGameTest : public GameTest
{
protected:
    void WaitForLogin()
    {
        RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    }
};

TEST_F(SavedGameTest, ThePlayerGoesOnWhereHeSavedLast)
{
    WaitForLogin();
    EXPECT_EQ(SaveGameService::SaveData().version, "1.0.0");
    SaveGameService::ReplaceSaveData(LateGameModel());
    Run(1);
    SaveGameService::SaveGame();
    std::string saved = SaveGameService::SaveData().ToSaveText();
    std::int64_t playTime = SaveGameService::SaveData().TotalPlayTimeTicks;
    SaveGameService::SaveData().hiredCapos.clear();

    Start();
    EXPECT_TRUE(SaveGameService::SaveData().hiredCapos.empty());
    WaitForLogin();
    EXPECT_GE(SaveGameService::SaveData().TotalPlayTimeTicks, playTime);
    SaveGameService::SaveData().TotalPlayTimeTicks = playTime;
    EXPECT_EQ(SaveGameService::SaveData().ToSaveText(), saved);
}

TEST_F(SavedGameTest, TheClockRunsFromTheStart)
{
    WaitForLogin();
    TimeService& clock = Service::Get<TimeService>();
    for (int minute = 0; minute < 3; ++minute)
    {
        EXPECT_NEAR((clock.TimeUTC() - DateTime{Time::DeviceUtc()}).TotalSeconds(), 0, 0.5);
        Run(60);
    }
    EXPECT_GT(SaveGameService::SaveData().TotalPlayTimeTicks, 179 * TimeSpan::ticksPerSecond);
}
