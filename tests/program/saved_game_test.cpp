/*
 * Follows the save through restarts: a late game must come back word for word, an unreadable one
 * must be kept, and the clock and the play time must run properly. A restart is a call of Start,
 * which ends the old program, empties the save in memory and makes a new one. The tests then step
 * to the login before they look, since the save has been loaded by then. Writing to disk is
 * switched off around a Start when the ending program must not touch the file.
 */
#include "engine/loop/time.h"
#include "game/framework/services/service.h"
#include "game/state/data_manager.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"
#include "tests/state/late_game_model.h"

#include <algorithm>

class SavedGameTest : public GameTest
{
protected:
    void WaitForLogin()
    {
        RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
    }
};

TEST_F(SavedGameTest, ThePlayerGoesOnWhereHeWas)
{
    WaitForLogin();
    EXPECT_EQ(SaveGameService::SaveData().version, "1.0.0");
    SaveGameService::ReplaceSaveData(LateGameModel());
    Run(1);
    SaveGameService::SaveGame();
    SaveGameService::FinishWriting();
    // The time of the upload may differ between the two runs, so it is set to 0 on both sides of
    // the comparison.
    SaveGameService::SaveData().LastUploadTimeTicks = 0; // reaches the disk with the next save
    std::string saved = SaveGameService::SaveData().ToSaveText();
    std::int64_t playTime = SaveGameService::SaveData().TotalPlayTimeTicks;

    // This time the program has no chance to save when it ends.
    SaveGameService::SaveData().hiredCapos.clear();
    SaveGameService::SetSaveGameToDiskEnabled(false);
    Start();
    SaveGameService::SetSaveGameToDiskEnabled(true);
    // Right after the start nothing has been loaded yet, so the later figure must come from the
    // file.
    EXPECT_EQ(SaveGameService::SaveData().TotalPlayTimeTicks, 0);
    WaitForLogin();
    EXPECT_GE(SaveGameService::SaveData().TotalPlayTimeTicks, playTime);
    // Play time has gone on since the save and is set back, or the texts would differ.
    SaveGameService::SaveData().TotalPlayTimeTicks = playTime;
    SaveGameService::SaveData().LastUploadTimeTicks = 0;
    std::string loaded = SaveGameService::SaveData().ToSaveText();
    // Where the two texts first part, so that a failure shows 100 characters from there and not
    // the whole save.
    size_t same = size_t(std::ranges::mismatch(saved, loaded).in1 - saved.begin());
    EXPECT_TRUE(loaded == saved) << "…" << saved.substr(same, 100) << "\nis now …" << loaded.substr(same, 100);

    // Not saved by hand this time: the ordinary end of the program within Start has to write it.
    SaveGameService::SaveData().cityArea = "Harbour";
    Start();
    WaitForLogin();
    EXPECT_EQ(SaveGameService::SaveData().cityArea, "Harbour");
}

TEST_F(SavedGameTest, ASaveThatCannotBeReadIsKeptBesideTheNewGame)
{
    WaitForLogin();
    DataManager::Instance()->GetProfile()->WriteKey("SaveData", "{\"torn\":");
    DataManager::Instance()->SaveProfile();
    // Otherwise the ending program could write its good save over the torn one.
    SaveGameService::SetSaveGameToDiskEnabled(false);
    Start();
    SaveGameService::SetSaveGameToDiskEnabled(true);
    // Twice, because the second start finds a readable new game and must not drop the kept text.
    for (int start = 0; start < 2; ++start)
    {
        WaitForLogin();
        EXPECT_EQ(DataManager::Instance()->GetProfile()->ReadKeyedString("UnreadableSaveData"), "{\"torn\":");
        Start();
    }
}

TEST_F(SavedGameTest, TheClockRunsFromTheStart)
{
    RunUntil([&] { return IsInCity(); });
    const double arrival = Time::Unscaled();
    TimeService& clock = Service::Get<TimeService>();
    for (int minute = 0; minute < 3; ++minute)
    {
        EXPECT_NEAR((clock.TimeUTC() - DateTime{Time::DeviceUtc()}).TotalSeconds(), 0, 0.5);
        Run(60);
    }
    // Three minutes pass, but only the first two after the start count, less the way into the
    // city: an arrival at 20 seconds would give 100.
    EXPECT_NEAR(TimeSpan{SaveGameService::SaveData().TotalPlayTimeTicks}.TotalSeconds(), 120 - arrival, 2)
        << "for two minutes after the start he counts as playing, once he is let in";
}
