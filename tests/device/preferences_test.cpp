/*
 * Stores preferences in a temporary data folder and reads them back through Reload, which stands
 * in for a restart: it drops what is in memory and reads the file again. FinishWriting reports
 * whether the values reached the disk. Hooks into the steps of Files make the disk fail or stall.
 */
#include "engine/core/log.h"
#include "engine/loop/time.h"
#include "tests/device/test_data_folder.h"

#include <atomic>
#include <cerrno>
#include <gtest/gtest.h>

TEST(Preferences, ComeBackAfterARestartWhenFlushed)
{
    TestDataFolder folder;
    // The space at the end belongs to the key and has to survive the file.
    Preferences::SetInt("PlayerPrefKey_Haptics ", 1);
    Preferences::SetFloat("BalanceBot_TimeScale", 2);
    Preferences::SetText("CurrentLanguage", "Français");
    Preferences::SetInt("Old", 1);
    Preferences::DeleteKey("Old");
    EXPECT_TRUE(Preferences::FinishWriting());
    // Set after the writing and not flushed, so Reload brings back the 1.
    Preferences::SetInt("PlayerPrefKey_Haptics ", 5);
    Preferences::Reload();

    EXPECT_EQ(Preferences::GetInt("PlayerPrefKey_Haptics "), 1);
    EXPECT_EQ(Preferences::GetFloat("BalanceBot_TimeScale"), 2);
    EXPECT_EQ(Preferences::GetText("CurrentLanguage"), "Français");
    EXPECT_FALSE(Preferences::HasKey("Old"));
    // Another kind than was written reads as missing.
    EXPECT_EQ(Preferences::GetInt("BalanceBot_TimeScale", 7), 7);
    EXPECT_EQ(Preferences::GetFloat("CurrentLanguage", 7), 7);
    EXPECT_EQ(Preferences::GetText("Old", "none"), "none");
}

TEST(Preferences, ADamagedFileIsSetAside)
{
    // A file cut off, an empty one, and valid JSON that isn't an object.
    for (const char* broken : {"{\"a\": 1", "", "[1]"})
    {
        TestDataFolder folder;
        Files::Write(folder.path + "/preferences.json", broken);
        Log::Capture log;
        EXPECT_EQ(Preferences::GetInt("a", 3), 3);
        EXPECT_TRUE(log.Has(Severity::Error, "is kept as " + folder.path + "/preferences.json.damaged-")) << broken;
        Preferences::SetInt("a", 4);
        EXPECT_TRUE(Preferences::FinishWriting());
        Preferences::Reload();
        EXPECT_EQ(Preferences::GetInt("a"), 4);
    }
}

TEST(Preferences, AFailedFlushIsMadeUpForByTheNext)
{
    TestDataFolder folder;
    Preferences::SetInt("a", 1);
    {
        Log::Capture log;
        // Every step on the disk fails as if it were full.
        Files::SetStepHook([](Files::Step, const std::string&) { return ENOSPC; });
        EXPECT_FALSE(Preferences::FinishWriting());
        EXPECT_TRUE(log.Has(Severity::Error, "No space left on device"));
    }
    Files::SetStepHook(nullptr);
    // Nothing is set again: the failed value must still be waiting to be written.
    EXPECT_TRUE(Preferences::FinishWriting());
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("a"), 1);
}

TEST(Preferences, NobodyWaitsForASlowDisk)
{
    TestDataFolder folder;
    static std::atomic<bool> isDiskReady;
    isDiskReady = false;
    Files::SetStepHook(
        [](Files::Step step, const std::string&)
        {
            // Holds the writing thread until the test releases it further down. If Flush wrote on
            // the caller's thread, the test would hang there.
            if (step == Files::Step::Write)
                isDiskReady.wait(false);
            return 0;
        });
    Time::FollowSystemClock();
    Preferences::SetInt("a", 1);
    Preferences::Flush();
    EXPECT_FALSE(Files::Exists(folder.path + "/preferences.json"));
    // Changes the value while the first write is stuck, so FinishWriting has to bring the newer
    // one to the disk too.
    Preferences::SetInt("a", 2);
    isDiskReady = true;
    isDiskReady.notify_all();
    EXPECT_TRUE(Preferences::FinishWriting());
    Time::Reset();
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("a"), 2);
}
