/*
 * Tests the way of a profile between memory and its file: format, killed and failed saves, damaged
 * or late files, and the choice of the profile to start from. Save writes one text under the key
 * SaveData, Saved reads it back, and Restart between them drops what is in memory so that the next
 * read comes from the disk. Errors of the disk are played by a step hook, which is shared by the
 * process and must be taken out again.
 */
#include "game/state/data_manager.h"

#include "engine/core/log.h"
#include "game/state/hashed_dict.h"
#include "game/state/multi_data_manager.h"
#include "tests/device/test_data_folder.h"

#include <cerrno>
#include <gtest/gtest.h>

class DataManagerTest : public testing::Test
{
protected:
    ~DataManagerTest() override
    {
        // Unload saves, so the hook goes first; the temporary folder is a member and still exists
        // at this point.
        Files::SetStepHook(nullptr);
        DataManager::Unload();
    }

    static DataManager& Manager() { return *DataManager::Instance(); }
    static std::string Saved() { return Manager().GetProfile()->ReadKeyedString("SaveData"); }
    static bool Save(const std::string& text)
    {
        auto profile = Manager().GetProfile();
        profile->WriteKey("SaveData", text);
        return profile->SaveProfile();
    }

    // What was not saved is gone.
    static void Restart()
    {
        // Closed without saving, because Unload would otherwise write the open profile and hide
        // what a save has failed to do.
        Manager().CloseProfile(false);
        DataManager::Unload();
    }

    TestDataFolder folder;
    // Built from folder, so it has to stay declared below it.
    std::string file = folder.path + "/SaveData/default.data";
};

// The file was made with openssl and gzip.
TEST_F(DataManagerTest, ReadsWhatOtherProgramsWrote)
{
    Files::Write(file, Files::Read(SOURCE_FOLDER "/tests/state/saves/made_elsewhere.data").value());
    EXPECT_EQ(Manager().GetProfile()->ReadKeyedInt("Runs"), -3);
    EXPECT_EQ(HashedDict::ReadState(Saved(), LoadResult::Modified | LoadResult::Error), LoadResult::Loaded);
    EXPECT_EQ(HashedDict::GetString("CoreData"), "{\"V\":\"1.4.0\",\"note\":\"Käse \\\"金\\\" 😀\"}");
}

TEST_F(DataManagerTest, WritesTheSameBytesAsOtherPrograms)
{
    Manager().processingBlock = {};
    Save("{\"a\":1}");
    // Without processors the file is plain JSON behind a UTF-8 byte order mark. Bytes are compared
    // rather than read back, since a change to both writing and reading would pass a round trip
    // and still shut out existing files.
    EXPECT_EQ(Files::Read(file),
              "\xEF\xBB\xBF{\"keyedData\":[{\"key\":\"SaveData\",\"type\":2,\"data\":\"{\\\"a\\\":1}\"}]}");

    auto encryption = New<EncryptionProcessor>();
    encryption->primaryKey = "QuartzMoon";
    encryption->secondaryKey = "RiverFox";
    // A null entry in the block is allowed and has no effect on the bytes.
    Manager().processingBlock = DataProcessingBlock({nullptr, encryption});
    Save("{\"a\":1}");
    EXPECT_EQ(
        Bytes::ToBase64(Files::Read(file).value()),
        "F9shdAiOCuIMizVf3PKq1AL/PyPj/kyQXcKgHN1Mk9J081KXeF/U177rTJmhqxHK1qggU+zSc7nqHssSwipGrz5Mxz0t5+RhFiyW4KcUMlI=");
}

TEST_F(DataManagerTest, AKilledSaveLeavesTheOldStateOrTheNewOne)
{
    std::string oldState = "old", newState;
    for (unsigned i = 0, noise = 1; i < 200'000; ++i)
        newState += char('0' + (noise = noise * 1664525 + 1013904223) / 0x4000000);
    // The first round saves where no file exists, the second over an older one.
    for (bool first : {true, false})
    {
        bool sawNew = false;
        // The save is killed one step later each time, until it gets through with no kill and the
        // loop ends.
        for (int step = 0; KilledAtStep(step, [&] { Save(newState); }); ++step)
        {
            Restart();
            Log::Capture log;
            std::string saved = Saved();
            // Either state will do until the new one has been seen; from then on a later kill must
            // not bring the old one back.
            EXPECT_TRUE(saved == newState || (!sawNew && saved == (first ? "" : oldState)))
                << "killed at step " << step;
            // A half-written file that is found and set aside would show up here as an error.
            EXPECT_EQ(log.Errors(), "");
            sawNew |= saved == newState;
            Restart();
        }
        EXPECT_TRUE(sawNew);
        EXPECT_EQ(Saved(), newState);
        EXPECT_TRUE(Save(oldState));
        Restart();
    }
}

TEST_F(DataManagerTest, ADamagedFileIsSetAsideAndTheGameStartsEmpty)
{
    Save("state");
    std::string good = Files::Read(file).value();
    Restart();
    std::string flipped = good;
    flipped[20] ^= 1;
    // An empty file, one without its last 16 bytes, one cut to 17 bytes, and one of full length
    // with a single bit changed.
    for (const std::string& damaged : {std::string(), good.substr(0, good.size() - 16), good.substr(0, 17), flipped})
    {
        Files::Write(file, damaged);
        Log::Capture log;
        EXPECT_EQ(Saved(), "");
        EXPECT_TRUE(log.Has(Severity::Error, "DataManager is unable to load a profile of type 'DataProfile'. ERROR: "));
        EXPECT_TRUE(log.Has(Severity::Error, "The damaged file is kept as " + file + ".damaged-"));
        EXPECT_TRUE(Save("new"));
        Restart();
        EXPECT_EQ(Saved(), "new");
        Restart();
    }
    // The good file and four damaged ones, so a damaged file must not take the name of an earlier
    // one.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path + "/SaveData"), {}), 5);
}

TEST_F(DataManagerTest, AFileThatWasNotReadIsNeverWrittenOver)
{
    Save("old");
    Restart();
    const std::string old = Files::Read(file).value();
    std::filesystem::remove(file);
    // This loads an empty profile for a file that seems not to exist. Saving it over the file that
    // turns up later would destroy the old state.
    EXPECT_EQ(Saved(), "");
    Files::Write(file, old); // the disk has answered late
    EXPECT_TRUE(Save("new"));
    EXPECT_TRUE(Save("newer"));
    // One file for two saves: the second finds the manager's own file and has nothing to set
    // aside.
    ASSERT_EQ(Files::FindAside(file, "unread").size(), 1u);
    EXPECT_EQ(Files::Read(Files::FindAside(file, "unread").front()), old);
    Restart();
    EXPECT_EQ(Saved(), "newer");

    const auto found = Manager().FindUnread();
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found.front().profile->ReadKeyedString("SaveData"), "old");
    // Once its content is taken over, the file must be marked, or it would be found again.
    Manager().MarkStored(found.front());
    EXPECT_TRUE(Manager().FindUnread().empty());
}

TEST_F(DataManagerTest, AFullDiskIsReportedAndTheNextSaveMakesUpForIt)
{
    Save("old");
    // A hook returns the errno that a step shall fail with, or 0 to let it pass.
    Files::SetStepHook([](Files::Step step, const std::string&) { return step == Files::Step::Write ? ENOSPC : 0; });
    {
        Log::Capture log;
        EXPECT_FALSE(Save("new"));
        EXPECT_TRUE(
            log.Has(Severity::Error, "DataManager is unable to save the profile 'default' as an error occurred. "
                                     "ERROR: Can't write '" +
                                         file + "': No space left on device"));
        // A profile that can't be saved stays loaded, as it holds the only copy of the new state.
        EXPECT_FALSE(Manager().CloseProfile());
        EXPECT_TRUE(Manager().HasLoadedProfile());
    }
    Files::SetStepHook(nullptr);
    DataManager::Unload(); // saves
    EXPECT_EQ(Saved(), "new");
}

TEST_F(DataManagerTest, StartsFromTheDefaultProfileUntilThereIsAFile)
{
    auto base = New<DataProfile>();
    base->WriteKey("SaveData", "default");
    Manager().defaultDataProfile = base;
    EXPECT_FALSE(Manager().HasProfileData());
    EXPECT_EQ(Saved(), "default");
    // Reading the default must not create a file.
    EXPECT_FALSE(Files::Exists(file));
    Save("mine");
    // The manager works on a clone, so the default stays as it was.
    EXPECT_EQ(base->ReadKeyedString("SaveData"), "default");

    Manager().CloseProfile();
    EXPECT_EQ(Saved(), "mine");
    Manager().CloseProfile();
    // The override comes before the file, but only when a profile is loaded, hence the close
    // above.
    Manager().debugOverrideDataProfile = base;
    EXPECT_EQ(Saved(), "default");

    Manager().processProfileSaves = false;
    // With saving switched off the call still reports success, and nothing reaches the disk.
    EXPECT_TRUE(Save("lost"));
    Restart();
    // The restart has also dropped the override and the switch, which belonged to the old manager.
    EXPECT_EQ(Saved(), "mine");
    EXPECT_TRUE(Manager().DeleteProfileData());
    EXPECT_FALSE(Manager().DeleteProfileData());
}

// Adds nothing to DataProfile; it is there to be asked for where a plain DataProfile is loaded.
class GangProfile : public DataProfile
{
public:
    static void Describe(Class<GangProfile>& c);
};
DESCRIBE(GangProfile)
{
    c.Extends<DataProfile>();
}

TEST_F(DataManagerTest, AProfileIsHandedOutAsItsClassOrABase)
{
    EXPECT_TRUE(Manager().GetProfile<GangProfile>());
    EXPECT_TRUE(Manager().GetProfile<DataProfile>());
    Restart();
    Manager().GetProfile();
    // A loaded profile is not converted to a derived class, since its data would have to be
    // replaced; the wrong request throws.
    EXPECT_THROW(Manager().GetProfile<GangProfile>(), InvalidOperationError);
    Restart();
    Log::Capture log;
    Manager().defaultDataProfile = New<DataProfile>();
    // Here nothing is loaded yet, so the request fails with an error in the log and a null result
    // instead of an exception.
    EXPECT_FALSE(Manager().GetProfile<GangProfile>());
    EXPECT_TRUE(log.Has(Severity::Error, "unable to clone the base profile '' for use as type 'GangProfile'"));

    Save("state");
    Restart();
    EXPECT_FALSE(Manager().GetProfile(ClassOf<DataManager>()));
    EXPECT_EQ(Saved(), "state");
}

TEST(MultiDataManager, KeepsEachProfileInItsOwnFile)
{
    TestDataFolder folder;
    auto manager = New<MultiDataManager>();
    for (const char* name : {"north", "south"})
        manager->GetProfile<DataProfile>(name)->WriteKey("boss", name);
    EXPECT_TRUE(manager->GetProfile<DataProfile>("north")->SaveProfile());
    EXPECT_TRUE(Files::Exists(folder.path + "/SaveData/north.data"));
    // Without a name the question is about the default profile, which nobody has opened.
    EXPECT_FALSE(manager->HasLoadedProfile());

    Files::SetStepHook([](Files::Step, const std::string& path) { return path.ends_with("south.data") ? EIO : 0; });
    Log::Capture log;
    // One failure makes the result false but does not stop the others: north is closed, and south
    // stays loaded for another try.
    EXPECT_FALSE(manager->CloseAllProfiles());
    EXPECT_FALSE(manager->HasLoadedProfile("north"));
    EXPECT_TRUE(manager->HasLoadedProfile("south"));
    Files::SetStepHook(nullptr);
    EXPECT_TRUE(manager->CloseAllProfiles());

    EXPECT_EQ(manager->GetProfile<DataProfile>("south")->ReadKeyedString("boss"), "south");
    // A name that leads out of the folder gives no profile.
    EXPECT_FALSE(manager->GetProfile<DataProfile>("../../outside"));
    // Without a name this deletes the files of all profiles, north included.
    EXPECT_TRUE(manager->DeleteProfileData());
    EXPECT_FALSE(manager->DeleteProfileData());
    EXPECT_FALSE(manager->HasProfileData("north"));
}
