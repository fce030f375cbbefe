/*
 * Checks that a file is replaced whole or not at all, and that names, lists and deletions keep to
 * their folder. Files::Write goes through a fixed row of steps, and a hook sees each of them
 * before it is done; its result is an error number, with 0 letting the step go on. The tests kill
 * or fail the write at one step after another and then look at what lies in the folder.
 */
#include "engine/core/safe_path.h"
#include "tests/device/test_data_folder.h"

#include <cerrno>
#include <gtest/gtest.h>

using Files::Step;

TEST(Files, AKilledWriteLeavesTheOldTextOrTheNewOne)
{
    TestDataFolder folder;
    std::string path = folder.path + "/vault/ledger";
    // The new text is long enough to need several writes, so that a kill can also fall between two
    // of them.
    std::string oldText(1000, 'o'), newText(200'000, 'n');
    Files::Write(path, oldText);

    int step = 0;
    bool sawOld = false, sawNew = false;
    // Goes one step further each time until the write gets through without being killed.
    for (; KilledAtStep(step, [&] { Files::Write(path, newText); }); ++step)
    {
        std::string text = Files::Read(path).value();
        // Once the new text has been seen, the old one may not come back.
        EXPECT_TRUE(text == (sawNew ? newText : oldText) || text == newText) << "killed at step " << step;
        sawOld |= text == oldText;
        sawNew |= text == newText;
    }
    EXPECT_GT(step, 6); // several writes among them
    EXPECT_TRUE(sawOld && sawNew);
    EXPECT_EQ(Files::Read(path), newText);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path + "/vault"), {}), 1) << "leftovers";
}

// What a power cut would leave depends on the order: the new text must be safe before it takes the old one's place.
TEST(Files, TheTextIsFlushedBeforeItReplacesTheOldOneAndTheFolderAfter)
{
    TestDataFolder folder;
    std::vector<Step> steps;
    Files::SetStepHook(
        [&](Step step, const std::string&)
        {
            steps.push_back(step);
            return 0;
        });
    Files::Write(folder.path + "/ledger", "12 crates");
    // The folder is flushed last because the rename itself is an entry in it.
    EXPECT_EQ(steps, (std::vector{Step::CreateFile, Step::Write, Step::Flush, Step::Rename, Step::FlushFolder}));
}

TEST(Files, AFailedWriteSaysWhyAndLosesNothing)
{
    TestDataFolder folder;
    std::string path = folder.path + "/ledger";
    // FlushFolder is missing from the list: by then the rename is done, and the old text could no
    // longer be found.
    for (Step failing : {Step::CreateFile, Step::Write, Step::Flush, Step::Rename})
    {
        // Without this the failure of the previous pass would also hit the write that puts the old
        // text back.
        Files::SetStepHook(nullptr);
        Files::Write(path, "old");
        Files::SetStepHook([&](Step step, const std::string&) { return step == failing ? ENOSPC : 0; });
        try
        {
            Files::Write(path, "new");
            ADD_FAILURE() << "no error at step " << int(failing);
        }
        catch (const FileError& error)
        {
            EXPECT_EQ(error.errorNumber, ENOSPC);
            EXPECT_NE(std::string(error.what()).find("/ledger': No space left on device"), std::string::npos)
                << error.what();
        }
        EXPECT_EQ(Files::Read(path), "old");
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path), {}), 1) << "something is left over";
    }
    Files::SetStepHook(nullptr);
    // A file stands where a folder would be needed.
    EXPECT_THROW(Files::Write(path + "/below a file", "new"), FileError);
}

TEST(Files, NamesFromDataStayInTheirFolder)
{
    EXPECT_EQ(SafePath("/data", "SaveData/default.data"), "/data/SaveData/default.data");
    EXPECT_EQ(SafePath("/data", "a/..//b"), "/data/b");
    using namespace std::string_view_literals;
    // The sv literals keep the zero byte in the last name; as a plain C string it would end after
    // the "a".
    for (std::string_view name : {""sv, "."sv, ".."sv, "../x"sv, "a/../../x"sv, "/etc/passwd"sv, "a\0b"sv})
        EXPECT_THROW(SafePath("/data", name), ArgumentError) << name;
}

TEST(Files, ListsReadsAndDeletesWhatIsThere)
{
    TestDataFolder folder;
    for (const char* name : {"b.data", "a.data", "c.txt", "deeper/d.data"})
        Files::Write(folder.path + "/" + name, name);
    // Sorted by name, and nothing from folders further down.
    EXPECT_EQ(Files::List(folder.path, "data"), (std::vector<std::string>{"a.data", "b.data"}));
    EXPECT_TRUE(Files::List(folder.path + "/nowhere", "data").empty());

    EXPECT_TRUE(Files::Delete(folder.path + "/a.data"));
    EXPECT_FALSE(Files::Delete(folder.path + "/a.data"));
    // A missing file is an ordinary answer, while a folder in its place is an error.
    EXPECT_EQ(Files::Read(folder.path + "/a.data"), std::nullopt);
    EXPECT_THROW(Files::Read(folder.path), FileError);
}

TEST(Files, DamagedFilesAreSetAsideWithoutReplacingEarlierOnes)
{
    TestDataFolder folder;
    std::string path = folder.path + "/ledger";
    Files::Write(path, "first");
    std::string first = Files::SetAside(path);
    Files::Write(path, "second");
    // Has to pick another name than the first time, or the earlier damaged file would be lost.
    std::string second = Files::SetAside(path);
    EXPECT_FALSE(Files::Exists(path));
    EXPECT_EQ(Files::Read(first), "first");
    EXPECT_EQ(Files::Read(second), "second");
}
