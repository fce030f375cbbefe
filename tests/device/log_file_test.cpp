/*
 * Opens log files in a folder of the test's own and checks how many stay, what they hold and what
 * happens when the folder can't be made.
 */
#include "engine/device/log_file.h"

#include "engine/core/date_time.h"
#include "engine/core/log.h"
#include "engine/loop/time.h"
#include "tests/device/test_data_folder.h"

#include <gtest/gtest.h>

TEST(LogFile, EachStartHasItsOwnAndTheLastFewAreKept)
{
    TestDataFolder folder;
    Log::Capture log;
    for (int start = 1; start <= 7; ++start)
    {
        // A minute between starts gives each its own time, so the list runs from oldest to newest.
        Time::SetDeviceUtc(Time::DeviceUtc() + TimeSpan::ticksPerMinute);
        LogFile::Open("Game " + std::to_string(start));
        Log::Error("The vault is empty");
    }
    const std::string logs = folder.path + "/Logs/";
    std::vector<std::string> names = Files::List(logs, "log");
    ASSERT_EQ(std::ssize(names), LogFile::keptFiles);
    // Of seven starts the files of 3 to 7 remain.
    EXPECT_NE(Files::Read(logs + names.front())->find(" Game 3\n"), std::string::npos);
    std::string last = Files::Read(logs + names.back()).value();
    EXPECT_NE(last.find(" Game 7\n"), std::string::npos);
    EXPECT_TRUE(last.ends_with(" error: The vault is empty\n")) << last;
}

TEST(LogFile, TheGameGoesOnWhereNoneCanBeWritten)
{
    TestDataFolder folder;
    Log::Capture log;
    // A plain file occupies the folder's name.
    Files::Write(folder.path + "/Logs", "no folder");
    LogFile::Open("Game");
    Log::Info("Goes on");
    EXPECT_EQ(log.Count(Severity::Warning), 1);
    EXPECT_EQ(log.Errors(), "");
}
