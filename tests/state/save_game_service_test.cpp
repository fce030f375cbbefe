#include "game/records/game_events.h"
#include "game/state/data_manager.h"
#include "tests/device/test_data_folder.h"
#include "tests/state/clock_test.h"

#include <sys/resource.h>

class SaveGameServiceTest : public ClockTest
{
protected:
    SaveGameServiceTest()
    {
        Say("\"2030-02-28T12:00:00Z\"");
        SaveGameService::LoadGameFromLocalStorage();
        Start();
    }
    ~SaveGameServiceTest() override
    {
        SaveGameService::SetSaveGameToDiskEnabled(true);
        DataManager::Unload();
    }

    static void Save()
    {
        SaveGameService::SaveGame();
        SaveGameService::FinishWriting();
    }

    // As the next start of the program finds it.
    static UserCoreData& LoadAgain()
    {
        DataManager::Unload();
        SaveGameService::ReplaceSaveData({});
        SaveGameService::LoadGameFromLocalStorage();
        return SaveGameService::SaveData();
    }

    TestDataFolder folder;
};

TEST_F(SaveGameServiceTest, TheFirstStartIsNoErrorAndTheNextOneGoesOn)
{
    EXPECT_EQ(log.Count(Severity::Error), 0);
    SaveGameService::SaveData().cityArea = "Käse";
    Save();
    SaveGameService::SaveData().cityArea = "later";
    SaveGameService::LoadGameFromLocalStorage(); // is not further than the live one
    EXPECT_EQ(SaveGameService::SaveData().cityArea, "later");

    UserCoreData& loaded = LoadAgain();
    EXPECT_EQ(loaded.cityArea, "Käse");
    EXPECT_EQ(loaded.version, "1.5.0");
    EXPECT_GT(loaded.TotalPlayTimeTicks, 0);
    EXPECT_EQ(loaded.LastSavePlayTimeTicks, loaded.TotalPlayTimeTicks);
    EXPECT_EQ(DateTime{loaded.AppCloseTime_Ticks}.Date(), serverTime.Date());
    EXPECT_FALSE(loaded.CityData.CityLeaveTime_Ticks);
    EXPECT_EQ(log.Count(Severity::Error), 0);
}

TEST_F(SaveGameServiceTest, WithoutANetworkNothingIsSavedAndSomebodyHearsOfIt)
{
    Heard<ConnectionInteruptEvent> interrupted;
    Http::SetNetworkReachable(false);
    Save();
    EXPECT_EQ(interrupted.count, 1);
    EXPECT_EQ(SaveGameService::SaveData().LastSavePlayTimeTicks, 0);
    Http::SetNetworkReachable(true);

    SaveGameService::SetSaveGameToDiskEnabled(false);
    Save();
    EXPECT_GT(SaveGameService::SaveData().LastSavePlayTimeTicks, 0);
    EXPECT_EQ(LoadAgain().LastSavePlayTimeTicks, 0);
}

// Too many open files, a disk that answers late, a file of another user: nothing of it may cost the player his game.
TEST_F(SaveGameServiceTest, ASaveThatCannotBeReadAtTheStartIsNeverOverwritten)
{
    const std::string file = folder.path + "/SaveData/default.data", away = file + ".away";
    SaveGameService::SaveData().cityArea = "Harbour";
    Save();
    DataManager::Unload();
    auto startBlind = [&]
    {
        std::filesystem::rename(file, away);
        std::filesystem::create_directory(file); // can't be read
        EXPECT_EQ(LoadAgain().cityArea, "");
    };

    startBlind();
    std::filesystem::remove(file);
    std::filesystem::rename(away, file);
    Save();
    EXPECT_EQ(SaveGameService::SaveData().cityArea, "Harbour");
    DataManager::Unload();

    startBlind();
    SaveGameService::SaveData().cityArea = "Docks";
    loop.Run(1);
    Save();
    EXPECT_EQ(SaveGameService::SaveData().cityArea, "Docks");
    EXPECT_TRUE(log.Has(Severity::Error, "The file that can't be read is kept as " + file + ".damaged-"));
    EXPECT_EQ(LoadAgain().cityArea, "Docks");
}

// With no file left to open, the save can't be read nor written: it stays where it is.
TEST_F(SaveGameServiceTest, AShortageOfOpenFilesSetsNothingAside)
{
    SaveGameService::SaveData().cityArea = "Harbour";
    Save();
    DataManager::Unload();
    rlimit before;
    getrlimit(RLIMIT_NOFILE, &before);
    const rlimit none{3, before.rlim_max};
    DataManager::Instance(); // has read its settings
    setrlimit(RLIMIT_NOFILE, &none);
    SaveGameService::ReplaceSaveData({});
    SaveGameService::LoadGameFromLocalStorage();
    Save();
    setrlimit(RLIMIT_NOFILE, &before);
    EXPECT_TRUE(log.Has(Severity::Error, "Too many open files"));
    Save();
    EXPECT_EQ(SaveGameService::SaveData().cityArea, "Harbour");
}

TEST_F(SaveGameServiceTest, AForgedSaveMeansANewGameThatCanBeSaved)
{
    Save();
    auto profile = DataManager::Instance()->GetProfile();
    std::string text = profile->ReadKeyedString("SaveData");
    text[60] = text[60] == 'A' ? 'B' : 'A';
    profile->WriteKey("SaveData", text);
    EXPECT_EQ(LoadAgain().version, "1.0.0");
    EXPECT_TRUE(log.Has(Severity::Error, "Local data load resulted in [Empty] state!"));
    loop.Run(1);
    Save();
    EXPECT_EQ(LoadAgain().version, "1.5.0");
}
