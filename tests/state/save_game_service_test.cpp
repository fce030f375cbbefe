/*
 * Follows saves through their life: written into a test folder, dropped from memory and read again
 * as by the next start, with a missing network, a failing disk, a changed text or another player
 * in between. SaveGameService holds the current game and DataManager the loaded file, both beyond
 * the life of a test object, so LoadAgain clears both before it reads. Save waits until the
 * writing is done, so a check after it can rely on the disk. Failures are brought about by a hook
 * that is asked at the steps of file access.
 */
#include "engine/loop/background.h"
#include "game/records/backend_keys.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/data_manager.h"
#include "game/state/save_text.h"
#include "tests/device/test_data_folder.h"
#include "tests/state/clock_test.h"

#include <future>
#include <sys/resource.h>

class SaveGameServiceTest : public ClockTest
{
protected:
    SaveGameServiceTest()
    {
        // The server's time is given before the game is loaded and started.
        Say("\"2030-02-28T12:00:00Z\"");
        SaveGameService::LoadGameFromLocalStorage();
        Start();
    }
    ~SaveGameServiceTest() override
    {
        // These settings outlive the test. A test that turned writing off would otherwise do so
        // for the next one too. The folder still exists here, since members go after this body.
        SaveGameService::SetSaveGameToDiskEnabled(true);
        DataManager::Unload();
    }

    static void Save()
    {
        SaveGameService::SaveGame();
        // SaveGame alone may return before the file is written.
        SaveGameService::FinishWriting();
    }

    // As the next start of the program finds it.
    static UserCoreData& LoadAgain()
    {
        DataManager::Unload();
        // An empty game takes the place of the old one, so that a load which finds nothing can't
        // be mistaken for one that succeeded.
        SaveGameService::ReplaceSaveData({});
        SaveGameService::LoadGameFromLocalStorage();
        return SaveGameService::SaveData();
    }

    // Stands before the service, so it is there when the service is made and goes after it.
    TestDataFolder folder;
    const Ref<SaveGameService> service = New<SaveGameService>();
};

TEST_F(SaveGameServiceTest, TheFirstStartIsNoErrorAndTheNextOneGoesOn)
{
    EXPECT_EQ(log.Errors(), "");
    SaveGameService::SaveData().cityArea = "Käse";
    EventManager::Fire("OnCityChanged", std::string("test"));
    Save();
    UserCoreData& loaded = LoadAgain();
    EXPECT_EQ(loaded.cityArea, "Käse");
    EXPECT_EQ(loaded.version, CurrentBundleVersion::Version);
    EXPECT_GT(loaded.TotalPlayTimeTicks, 0);
    // A save notes the play time it was made at, so right after loading the two are equal.
    EXPECT_EQ(loaded.LastSavePlayTimeTicks, loaded.TotalPlayTimeTicks);
    // Only the days are compared, because some time has passed since the server spoke.
    EXPECT_EQ(DateTime{loaded.AppCloseTime_Ticks}.Date(), serverTime.Date());
    EXPECT_FALSE(loaded.CityData.CityLeaveTime_Ticks);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(SaveGameServiceTest, WhatHeBuysIsSavedWithinFiveSeconds)
{
    auto money = New<CurrencyService>();
    // Asked anew each time, so that it follows the game that LoadAgain brings in.
    auto balance = [&] { return money->GetCurrency(CurrencyTypes::Capo); };
    money->SetCurrency(CurrencyTypes::Capo, 10);
    Save();
    for (bool hasNetwork : {true, false})
    {
        const double before = balance();
        Http::SetNetworkReachable(hasNetwork);
        EXPECT_TRUE(money->Spend(CurrencyTypes::Capo, 1, "first"));
        // The first payment is made at 0 seconds, the second at 4, and the file is read at 5.1. If
        // the second one started the five seconds again, neither would be in the file yet. Nobody
        // calls Save here.
        loop.Run(4);
        EXPECT_TRUE(money->Spend(CurrencyTypes::Capo, 1, "this one doesn't put it off"));
        loop.Run(1.1);
        LoadAgain();
        EXPECT_EQ(balance(), before - 2) << hasNetwork;
    }
}

// A plain Save is refused without a network, unlike the one that follows a purchase in the test
// above. LastSavePlayTimeTicks serves as the mark: it stays 0 until a save is made.
TEST_F(SaveGameServiceTest, WithoutANetworkNothingIsSavedAndSomebodyHearsOfIt)
{
    Heard<ConnectionInteruptEvent> interrupted;
    Http::SetNetworkReachable(false);
    Save();
    EXPECT_EQ(interrupted.count, 1);
    EXPECT_EQ(SaveGameService::SaveData().LastSavePlayTimeTicks, 0);
    Http::SetNetworkReachable(true);

    // With writing turned off the save is still made in memory, so the mark moves, but the next
    // start finds none of it.
    SaveGameService::SetSaveGameToDiskEnabled(false);
    Save();
    EXPECT_GT(SaveGameService::SaveData().LastSavePlayTimeTicks, 0);
    EXPECT_EQ(LoadAgain().LastSavePlayTimeTicks, 0);
}

// A start with sudo, a bad sector, a disk that answers late: nothing of it may cost the player his game.
TEST_F(SaveGameServiceTest, ASaveThatCannotBeReadComesBackWhenItCan)
{
    // The second place lies outside SaveData, so the file is neither found there nor removed with
    // the folder.
    const std::string file = folder.path + "/SaveData/default.data", away = folder.path + "/away";
    // The hook answers with an error number, or 0 to let the step happen. Only reading below
    // SaveData is refused, writing still works.
    auto refuseToRead = [](Files::Step step, const std::string& path)
    { return step == Files::Step::Read && path.find("/SaveData/") != path.npos ? EACCES : 0; };
    for (bool isLate : {false, true})
    {
        SCOPED_TRACE(isLate);
        SaveGameService::SaveData().cityArea = "Harbour";
        // Tells this game from the new one, which is in city 0.
        SaveGameService::SaveData().CityData.CityIndex = 3;
        Save();
        DataManager::Unload();
        // Either the file is missing for a while, or it is there and can't be read.
        if (isLate)
            std::filesystem::rename(file, away);
        else
            Files::SetStepHook(refuseToRead);
        EXPECT_EQ(LoadAgain().cityArea, "");
        if (isLate)
        {
            std::filesystem::rename(away, file); // before anything was written
            Heard<BootBackToLoginEvent> newBeginning;
            // The file is back before the first save. SaveGame must not write over it, so the
            // number stays the same, and the player is sent to the login to begin again with his
            // own game.
            const int number = SaveGameService::number;
            SaveGameService::SaveGame();
            EXPECT_EQ(SaveGameService::number, number) << "whoever saves goes on with what he has";
            // The event doesn't come from within SaveGame but from a later frame.
            loop.Run(0.1);
            EXPECT_EQ(newBeginning.count, 1);
        }
        else
        {
            loop.Run(1);
            Save(); // a new game, and nothing stands in its way
            // The new game may be saved, but the file that nobody could read is moved aside first
            // and not overwritten.
            EXPECT_TRUE(log.Has(Severity::Error, "The unread file is kept as " + file + ".unread-"));
            EXPECT_EQ(LoadAgain().CityData.CityIndex, 0);
            // From here on reading works again, and the next load finds the file that was put
            // aside.
            Files::SetStepHook(nullptr);
            LoadAgain();
        }
        EXPECT_EQ(SaveGameService::SaveData().cityArea, "Harbour");
        // The second load shows that the game is back in its usual file and not just in memory.
        // The copy has to be gone by then, or it would turn up again at each start.
        EXPECT_EQ(LoadAgain().cityArea, "Harbour");
        EXPECT_TRUE(Files::FindAside(file, "unread").empty()) << "it is found once";
        // The next round starts with an empty folder and a new game.
        std::filesystem::remove_all(folder.path + "/SaveData");
        LoadAgain();
    }
}

// He has played two games, and the disk is full from any moment on until he has made some room.
class TwoGamesOnAFullDiskTest : public SaveGameServiceTest
{
protected:
    // Goes through HashedDict as a real save does, and so replaces whatever that held before.
    static std::string TextOf(const std::string& area, int hours)
    {
        UserCoreData save;
        save.cityArea = area;
        save.TotalPlayTimeTicks = save.LastSavePlayTimeTicks = hours * TimeSpan::ticksPerHour;
        // The area is also the one visit, so neither game contains the other and neither may be
        // dropped as an older copy.
        save.NoteVisit(area, 1);
        HashedDict::ReadState("", LoadResult::Error);
        HashedDict::SetString(SaveText::coreDataKey, save.ToSaveText());
        return HashedDict::GetState();
    }
    static Ref<DataProfile> ProfileOf(const std::string& text)
    {
        auto profile = New<DataProfile>();
        profile->WriteKey(SaveText::saveDataKey, text);
        return profile;
    }
    // The second argument goes behind the file name, which is how a file that was set aside is
    // made.
    void WriteFile(const DataProfile& profile, const std::string& why = "") const
    {
        Files::Write(file + why, DataIOUtility::WriteProfile(profile, DataManager::Instance()->processingBlock));
    }

    // He signs in, plays, and leaves. The back end has his last save then.
    void PlayAWhile()
    {
        LoadAgain();
        service->SwitchTo({.account = "A1", .deviceAccount = "A1"});
        Task<std::string> reading = service->ReceiveCopies(copies);
        // The copies are read over several frames, so the loop has to run until the answer is
        // there.
        while (!reading.IsDone())
            loop.Run(0.02);
        Save();
        loop.Run(0.1); // it may have failed
        // The task's result is the key under which the back end keeps this player's save. The next
        // call gets the copy from there, as on another day.
        copies[reading.Result()] = SaveText::Profile()->ReadKeyedString(SaveText::saveDataKey);
    }
    // The game that is being played and those set aside as "other", each by its area. None may be
    // missing, and since repeats aren't removed, none may be kept twice.
    std::string AllAreas() const
    {
        std::vector<std::string> areas{SaveGameService::SaveData().cityArea};
        for (const std::string& path : Files::FindAside(file, "other"))
        {
            Ref<DataProfile> kept = DataIOUtility::ReadProfile(*Files::Read(path), ClassOf<DataProfile>(),
                                                               DataManager::Instance()->processingBlock);
            areas.push_back(SaveText::ModelOf(SaveText::Parse(kept->ReadKeyedString(SaveText::saveDataKey))).cityArea);
        }
        // Which of the two goes on differs from case to case, so the order mustn't matter.
        std::ranges::sort(areas);
        return Join(areas, " ", std::identity());
    }

    const std::string file = folder.path + "/SaveData/default.data";
    OrderedMap<std::string, std::string> copies; // at the back end
};

TEST_F(TwoGamesOnAFullDiskTest, BothAreKept)
{
    // Two hours there against one or three here, so each of the games is once the longer one and
    // once the shorter.
    const std::string there = TextOf("There", 2), newer = "of a version that this one can't read";
    for (const char* place : {"at the back end", "left here when somebody else signed in", "in a file that was unread",
                              "in such a file, before the first login"})
        for (const int hoursHere : {1, 3})
        {
            SCOPED_TRACE(Format("{0}, {1}", place, hoursHere));
            // The number of steps that still find room. It starts with a disk that is full at once
            // and grows by one until a round gets through without a failure, so each point of the
            // way is hit once.
            int fullAt = 0;
            for (bool wasFull = true; wasFull; ++fullAt)
            {
                SCOPED_TRACE(fullAt);
                // Each round starts from nothing, or the rescue of an earlier one could hide a
                // loss in this one.
                DataManager::Unload();
                std::filesystem::remove_all(folder.path + "/SaveData");
                copies.clear();
                Ref<DataProfile> here = ProfileOf(TextOf("Here", hoursHere));
                // Before the first login the file doesn't say yet whose game it holds.
                if (place != std::string_view("in such a file, before the first login"))
                    here->WriteKey(SaveText::ownerKey, "A1");
                if (place == std::string_view("at the back end"))
                    copies[UserDataKeys::CoreDataVersioned] = there;
                else if (place == std::string_view("left here when somebody else signed in"))
                {
                    here->WriteKey("SaveData_A1", there);
                    here->WriteKey("SaveData_A1.1", newer);
                }
                else
                    WriteFile(*ProfileOf(there), ".unread-2030-01-01-120000");
                WriteFile(*here);

                wasFull = false;
                // Only creating and writing need room, other steps go on as usual. With fullAt at
                // 2, two such steps pass and the third fails, and so do those after it, as wasFull
                // stays set. The same flag tells the loop whether to go on.
                Files::SetStepHook(
                    [&, left = fullAt](Files::Step step, const std::string&) mutable
                    {
                        const bool needsRoom = step == Files::Step::CreateFile || step == Files::Step::Write;
                        wasFull |= needsRoom && left-- <= 0;
                        return wasFull && needsRoom ? ENOSPC : 0;
                    });
                PlayAWhile();
                // The hook refers to variables of this round, and AllAreas has to read its files
                // without it.
                Files::SetStepHook(nullptr);
                Save(); // he has made some room
                PlayAWhile();
                EXPECT_EQ(AllAreas(), "Here There");
                if (place == std::string_view("left here when somebody else signed in"))
                {
                    // What can't be read can't be compared either, so it must be carried along
                    // unchanged.
                    EXPECT_EQ(SaveText::Profile()->ReadKeyedString("SaveData_device"), newer) << "it waits";
                }
            }
            // Guards the test itself: at least three rounds have to have met a full disk.
            EXPECT_GT(fullAt, 3) << "the disk was never full";
        }
}

// With no file left to open, the save can't be read nor written: it stays where it is.
TEST_F(SaveGameServiceTest, AShortageOfOpenFilesSetsNothingAside)
{
    SaveGameService::SaveData().cityArea = "Harbour";
    Save();
    DataManager::Unload();
    rlimit before;
    getrlimit(RLIMIT_NOFILE, &before);
    // Input, output and errors take the numbers 0 to 2, so with a limit of 3 no further file can
    // be opened. The upper limit stays, which allows the old one to be restored.
    const rlimit none{3, before.rlim_max};
    DataManager::Instance(); // has read its settings
    setrlimit(RLIMIT_NOFILE, &none);
    // LoadAgain would unload the DataManager that has just been made, so its other two steps are
    // done by hand.
    SaveGameService::ReplaceSaveData({});
    SaveGameService::LoadGameFromLocalStorage();
    Save();
    setrlimit(RLIMIT_NOFILE, &before);
    EXPECT_TRUE(log.Has(Severity::Error, "Too many open files"));
    // The file can be read again, so saving goes back to it instead of replacing it with the empty
    // game.
    SaveGameService::SaveGame();
    loop.Run(0.1);
    EXPECT_EQ(SaveGameService::SaveData().cityArea, "Harbour");
}

TEST_F(SaveGameServiceTest, AForgedSaveMeansANewGameThatCanBeSaved)
{
    Save();
    auto profile = DataManager::Instance()->GetProfile();
    std::string text = profile->ReadKeyedString("SaveData");
    // The first 41 characters are the key of the values and its punctuation, so this one lies
    // within their Base64 text. A and B are both valid there, and only the digest gives the change
    // away.
    text[60] = text[60] == 'A' ? 'B' : 'A';
    profile->WriteKey("SaveData", text);
    // The version that a new game has until its first save, so nothing of the changed text was
    // taken over.
    EXPECT_EQ(LoadAgain().version, "1.0.0");
    EXPECT_TRUE(log.Has(Severity::Error, "Local data load resulted in [Empty] state!"));
    loop.Run(1);
    Save();
    EXPECT_EQ(LoadAgain().version, CurrentBundleVersion::Version);
}

// A device has a game for itself, and one for each address. Before, it knew players by their accounts.
TEST_F(SaveGameServiceTest, EachPlayerGoesOnWithHisOwnGame)
{
    const SignedInPlayer ben{.account = "B1", .deviceAccount = "B1"};
    const SignedInPlayer ann{.account = "A1", .email = "ann@family.example", .deviceAccount = "B1"};
    // Starts the program anew, signs the player in, leaves his mark and saves. It returns the mark
    // that he found, so each call checks what the calls before it have kept.
    auto play = [&](const SignedInPlayer& player, const std::string& area)
    {
        LoadAgain();
        service->SwitchTo(player);
        const std::string before = SaveGameService::SaveData().cityArea;
        SaveGameService::SaveData().cityArea = area;
        Save();
        return before;
    };
    play(ben, "Ben's");
    EXPECT_EQ(play(ann, "Ann's"), "");
    EXPECT_EQ(play(ben, "Ben's"), "Ben's");
    // Another account on another device with the same address: the game follows the address.
    EXPECT_EQ(play({.account = "A2", .email = ann.email, .deviceAccount = "B2"}, "Ann's"), "Ann's") << "elsewhere";
    // The device's own game waits under this key while somebody with an address is playing.
    const std::string benHere = SaveText::Profile()->ReadKeyedString("SaveData_device");

    // Rebuilds the file as it was when games were kept by account: the owner is named, and the
    // other game lies under its account instead of the device.
    for (const char* owner : {"A1", "Z1"}) // the second one lies elsewhere
    {
        SCOPED_TRACE(owner);
        SaveText::Profile()->WriteKey(SaveText::ownerKey, owner);
        SaveText::Profile()->DeleteKey("SaveData_device");
        SaveText::Profile()->WriteKey("SaveData_B1", benHere);
        SaveText::Profile()->SaveProfile();
        // Back and forth, since the first switch rewrites the old keys and the later ones have to
        // find the new ones.
        EXPECT_EQ(play(ann, "Ann's"), "Ann's");
        EXPECT_EQ(play(ben, "Ben's"), "Ben's");
        EXPECT_EQ(play(ann, "Ann's"), "Ann's");
    }

    // The device now has the same address as the other player, so both lead to one game.
    const SignedInPlayer benWithHerAddress{.account = "B1", .deviceAccount = "B1", .deviceEmail = ann.email};
    EXPECT_EQ(play(benWithHerAddress, "Ann's"), "Ann's") << "they are one";
    EXPECT_EQ(play({.account = "A1", .email = ann.email, .deviceAccount = "B2"}, "Ann's"), "Ann's");
    EXPECT_TRUE(SaveText::Profile()->ContainsKey("SaveData_device")) << "his is one of the copies";
    service->KeepInFile();
    EXPECT_TRUE(Files::FindAside(folder.path + "/SaveData/default.data", "other").empty()) << "the device goes on";
}

TEST_F(SaveGameServiceTest, HeMayLeaveWhileCopiesAreRead)
{
    Time::FollowSystemClock();
    std::promise<void> left;
    // Holds up the background work until the promise is kept, so the reading can't be done before
    // it is stopped. The future is shared because that kind can be copied along with the function.
    Background::Add([until = left.get_future().share()] { until.wait(); });
    // The text is a temporary that is gone after this line, so the reading has to hold it itself.
    Task<std::string> reading = service->ReceiveCopies({{"CoreData", std::string(100'000, '{')}});
    EXPECT_FALSE(reading.IsDone());
    // Stopped while its work is still waiting. Only then is the work let go, and it must still
    // find its text although nobody wants the result.
    reading.Stop();
    left.set_value();
    Background::Finish(); // the text is still there
}
