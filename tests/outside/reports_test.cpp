/*
 * Writes reports into a temporary data folder and reads the files back. Start sets the device's
 * clock and opens the reports of one build, and both show up in the lines that follow. Writing
 * happens in the background, so Background::Finish has to come before each look at the files; Size
 * and ReportLines see to that themselves.
 */
#include "tests/outside/report_lines.h"

#include "engine/core/date_time.h"
#include "engine/loop/time.h"
#include "engine/outside/reports.h"
#include "tests/device/test_data_folder.h"

#include <gtest/gtest.h>

class ReportsTest : public testing::Test
{
protected:
    // Runs before the member with the data folder is destroyed, so nothing is still open when the
    // folder goes.
    ~ReportsTest() override { Reports::Close(); }

    std::string Folder() const { return data.path + "/Reports"; }
    std::int64_t Size() const
    {
        Background::Finish();
        std::int64_t size = 0;
        for (const auto& file : std::filesystem::directory_iterator(Folder()))
            size += std::int64_t(file.file_size());
        return size;
    }
    static void Start(int hour)
    {
        Time::SetDeviceUtc(DateTime::From(2031, 5, 6, hour).ticks);
        Reports::Open("Build " + std::to_string(hour));
    }

    TestDataFolder data;
};

TEST_F(ReportsTest, EachStartWritesItsCallsBelowItsBuild)
{
    Reports::Write(ReportServices::AppReports, "Before anything was opened");
    EXPECT_FALSE(Files::Exists(Folder()));
    for (int hour : {7, 8})
    {
        Start(hour);
        // The line break within "b" has to be escaped in the file, or one call would take up two
        // lines.
        Reports::Write(ReportServices::EventReports | ReportServices::ErrorReports, "first", {{"a", 1}, {"b", "x\ny"}});
        Reports::Write(ReportServices::Attribution, "second");
    }
    std::string all;
    for (const Json& line : ReportLines())
        all += line.Dump() + "\n";
    // What one start should leave: a line for the build, then its two calls, all with the same
    // time because the clock stands still.
    auto start = [](const std::string& hour, const std::string& build)
    {
        const std::string time = R"({"time":"2031-05-06T)" + hour + R"(:00:00.000Z","services":)";
        return time + R"([],"name":"build","parameters":{"build":")" + build + "\"}}\n" + time +
               R"(["EventReports","ErrorReports"],"name":"first","parameters":{"a":1,"b":"x\ny"}})" + "\n" + time +
               R"(["Attribution"],"name":"second","parameters":{}})" + "\n";
    };
    EXPECT_EQ(all, start("07", "Build 7") + start("08", "Build 8"));
    EXPECT_EQ(Files::List(Folder(), "jsonl").size(), 2u);
}

TEST_F(ReportsTest, TheNewestTwentyMegabytesStay)
{
    // Five files of 4.5 million bytes make 22.5 million. Without the oldest, 18 million are left,
    // and the new file brings the number back to five.
    for (int hour = 0; hour < 5; ++hour)
        Files::Write(Folder() + "/2031-05-05-0" + std::to_string(hour) + "0000.jsonl", std::string(4'500'000, ' '));
    Start(7);
    Reports::Write(ReportServices::AppReports, "small");
    Background::Finish();
    EXPECT_EQ(Files::List(Folder(), "jsonl").size(), 5u) << "The oldest goes, and no more";
    // Thirty reports of a million bytes are more than may stay, so this start has to drop some of
    // its own. The size must hold after each one, not just at the end.
    for (int minute = 0; minute < 30; ++minute)
    {
        Time::SetDeviceUtc(DateTime::From(2031, 5, 6, 7, minute).ticks);
        Reports::Write(ReportServices::AppReports, std::to_string(minute), {{"long", std::string(1'000'000, 'x')}});
        EXPECT_LE(Size(), Reports::maxSize);
    }
    // The other side of the limit: making room mustn't throw away much more than it has to.
    EXPECT_GT(Size(), Reports::maxSize * 3 / 4);
    const std::vector<Json> lines = ReportLines();
    // Even after older reports have gone, what is left begins with a build, so each line can still
    // be matched to one.
    EXPECT_EQ(lines.front()["name"].AsText(), "build");
    EXPECT_EQ(lines.back()["name"].AsText(), "29");
}

TEST_F(ReportsTest, TheyMayBeDeletedAtAnyTime)
{
    Start(7);
    Reports::Write(ReportServices::AppReports, "before");
    // Brings "before" to the disk first. Otherwise it could be written after the folder is deleted
    // and be counted below.
    Background::Finish();
    std::filesystem::remove_all(Folder());
    // The reports are still open, yet the folder and the line of the build have to be made anew.
    Reports::Write(ReportServices::AppReports, "after");
    EXPECT_EQ(ReportLines().size(), 2u); // below the build
    EXPECT_EQ(ReportLines("after").size(), 1u);
}
