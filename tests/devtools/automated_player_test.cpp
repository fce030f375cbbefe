/*
 * Starts the game as a separate process without a window and judges it by its exit code, its
 * output and the files it leaves. Play builds the command line, PlayIn adds a profile and a data
 * folder, and GoOnFrom first puts a stored save there. ReadTable and Logs read what was recorded.
 * All of it happens below one folder named after the process id, which the fixture removes after
 * each test.
 */
#include "engine/core/text.h"
#include "engine/device/files.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace fs = std::filesystem;

// Runs of the automated player, from the command line.
class AutomatedPlayerTest : public testing::Test
{
protected:
    // The processes started later inherit these variables. The second moves the desktop's data
    // folder into the test's own, so runs without --data leave the real one alone. The folder's
    // name is ready here, as members are initialised before the constructor's body.
    AutomatedPlayerTest()
    {
        setenv("LC_ALL", "en", 1);
        setenv("XDG_DATA_HOME", (folder + "desktop").c_str(), 1);
    }
    ~AutomatedPlayerTest() override { fs::remove_all(folder); }

    struct Run
    {
        int code = 0;
        std::string output;

        // Expects output that ends in a line break and keeps that break. For "a\nb\n" the last one
        // is at 3, the search backwards from 2 finds the one at 1, and "b\n" remains. With a
        // single line nothing is found, and npos + 1 gives 0, the whole text.
        std::string LastLine() const
        {
            const size_t end = output.size() - 1;
            return output.substr(output.rfind('\n', end - 1) + 1);
        }
        bool Says(std::string_view part) const { return output.find(part) != output.npos; }
    };
    Run Play(const std::string& options) const
    {
        // Errors go into the same pipe as the output, so Says finds both.
        const std::string command = Format("\"{0}\" --headless {1} 2>&1", PROGRAM, options);
        Run run;
        FILE* pipe = popen(command.c_str(), "r");
        char buffer[4096];
        // Reads to the end before closing, so the program can't get stuck on a full pipe.
        while (size_t count = fread(buffer, 1, sizeof buffer, pipe))
            run.output.append(buffer, count);
        run.code = WEXITSTATUS(pclose(pipe));
        return run;
    }
    Run PlayIn(const std::string& name, const std::string& options, const std::string& profile = "usual") const
    {
        // The folder ends in a slash, so the name follows directly.
        return Play(Format("--bot {0} --data {1}{2} {3}", profile, folder, name, options));
    }

    // From a save that he has left behind
    Run GoOnFrom(const std::string& save, const std::string& options, const std::string& profile = "usual") const
    {
        Files::Write(folder + "a/automated-player.txt", "");
        fs::create_directories(folder + "a/SaveData");
        // Throws if a save is already there, so a test that calls this twice has to clear the
        // folder in between.
        fs::copy(Format("{0}/tests/devtools/saves/{1}.data", SOURCE_FOLDER, save), folder + "a/SaveData/default.data");
        return PlayIn("a", "--continue " + options, profile);
    }
    std::string Logs() const
    {
        // The files come in no fixed order: search this text, but don't rely on what follows what.
        std::string log;
        for (const auto& entry : fs::directory_iterator(folder + "a/Logs"))
            log += Files::Read(entry.path().string()).value_or("");
        return log;
    }

    const std::string folder = testing::TempDir() + "automated-player-" + std::to_string(getpid()) + "/";
};

// The cells of each line; commas in quotes separate none.
static std::vector<std::vector<std::string>> ReadTable(const std::string& folder)
{
    std::vector<std::vector<std::string>> lines;
    // Gathers the lines of all tables below the folder. The text is declared in the loop's head
    // because the lines are views into it and need it alive.
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".csv")
            for (std::string text = Files::Read(entry.path().string()).value_or("");
                 std::string_view line : Split(text, '\n'))
            {
                bool isQuoted = false;
                // A line starts with one empty cell, so even an empty line has one.
                lines.emplace_back(1);
                // Each quote switches the state and stays in the cell: "a,b",c becomes the two
                // cells "a,b" and c.
                for (char c : line)
                    if (isQuoted ^= c == '"'; c == ',' && !isQuoted)
                        lines.back().emplace_back();
                    else
                        lines.back().back() += c;
            }
    return lines;
}

TEST_F(AutomatedPlayerTest, HeStandsInTheSecondCityOnHisFirstEvening)
{
    // A share of 100 puts every player into the group, so the table's group column is certain.
    Files::Write(folder + "outside/Live/values.json", R"({ "groups": { "Beta": { "share": 100 } } })");
    const Run run = PlayIn("a", Format("--until-city 2 --outside {0}outside", folder));
    EXPECT_EQ(run.code, 0) << run.output;
    // Compares only the day and the hour, as the minute may change with the balance of the game.
    EXPECT_EQ(run.LastLine().substr(0, 10), "Day 1, 00:");
    EXPECT_TRUE(run.Says("He stands in Saint Rocco")) << run.output;

    const auto table = ReadTable(folder + "a");
    constexpr size_t columns = 39, action = 3, group = 6, firstRival = 30;
    ASSERT_GT(table.size(), 30);
    for (size_t i = 0; i + 1 < table.size(); ++i) // the last line is empty
        EXPECT_EQ(table[i].size(), columns + 1) << Join(table[i], ",", std::identity());
    EXPECT_EQ(table.front()[action], "Action");
    EXPECT_EQ(table[1][group], "Beta");
    EXPECT_EQ(table[1][firstRival], "Rival Owned | Power Level: 40");
    // The last entry is the empty line, so the last action is the one before it.
    EXPECT_EQ(table[table.size() - 2][action], "City Completed");
    EXPECT_EQ(table[table.size() - 2][firstRival].substr(0, 12), "State: Owned");
}

TEST_F(AutomatedPlayerTest, TheSameSeedGivesTheSameRun)
{
    const Run first = PlayIn("a", "--run-seconds 400");
    // Without --seed the seed is 1. The other folder shows that the output doesn't depend on where
    // he plays.
    EXPECT_EQ(PlayIn("somewhere/else", "--run-seconds 400 --seed 1").output, first.output);
    EXPECT_NE(PlayIn("b", "--run-seconds 400 --seed 4").output, first.output);
}

// Killed in the middle, he goes on from his last save; without --continue a new game begins.
TEST_F(AutomatedPlayerTest, HeGoesOnWhereHeWas)
{
    EXPECT_TRUE(PlayIn("a", "--run-seconds 200").Says("buys Mamma's Pasta"));
    const Run second = PlayIn("a", "--run-seconds 100 --continue");
    // He bought it in the first run, so buying it again would mean a new game.
    EXPECT_FALSE(second.Says("buys Dockside Cafe")) << second.output;
    // A hundred seconds after the first two hundred pass through the fourth minute, which a new
    // game of that length wouldn't reach.
    EXPECT_TRUE(second.Says("00:04")) << second.output;
    EXPECT_TRUE(PlayIn("a", "--run-seconds 100").Says("buys Dockside Cafe"));
}

// Three visits to Old Foundry, and to his house each time.
TEST_F(AutomatedPlayerTest, OnADayInTheFifthCityHeKeepsHouse)
{
    const Run run = GoOnFrom("old_foundry", "--run-seconds 1900");
    EXPECT_TRUE(run.Says("Day 11, 16:")) << run.output;
    EXPECT_FALSE(run.Says("He stopped at an error")) << run.output;
    const std::string log = Logs();
    for (const char* deed :
         {"Unlock Mansion Room", "Collect Room Income: Garden", "Upgrade Mansion Room", "Start Operation",
          "Claim Operation", "Run Debt Collector", "Debt Collector Shootout Over"})
        EXPECT_NE(log.find(deed), log.npos) << deed;
}

// In the first visit of that day: each profile takes what it says, and nothing else.
TEST_F(AutomatedPlayerTest, HeTakesAsMuchOfWhatIsGivenAwayAsHisProfileSays)
{
    // The first entry is spelled out as a tuple so that the braces after it take the same type.
    for (const auto& [profile, takesPresents, watches] :
         {std::tuple("usual", false, false), {"presents", true, false}, {"commercials", true, true}})
    {
        // Each profile starts from the same save, without the logs of the one before.
        fs::remove_all(folder);
        const Run run = GoOnFrom("old_foundry", "--run-seconds 600", profile);
        EXPECT_FALSE(run.Says("He stopped at an error")) << run.output;
        const std::string log = Logs();
        // Compares found with expected, so a deed that the profile rules out fails the test as
        // much as a missing one.
        EXPECT_EQ(log.find("Answer LoginRewards") != log.npos, takesPresents) << profile;
        EXPECT_EQ(log.find("Purchase From Timed Store") != log.npos, takesPresents) << profile;
        EXPECT_EQ(log.find("Watch For Case") != log.npos, watches) << profile;
    }
}

// In a new city he has no business that they could work at. Without them he would lose every fight.
TEST_F(AutomatedPlayerTest, HePicksUpWhoeverHasServedHisTime)
{
    const Run run = GoOnFrom("northgate", "--run-seconds 60");
    EXPECT_FALSE(run.Says("He stopped at an error")) << run.output;
    const std::string log = Logs();
    for (const char* prisoner : {"Percy Vane", "Sal Brandt", "Nick Tallow", "Lena Voss"})
        EXPECT_NE(log.find(Format("Pick Up Capo: {0}", prisoner)), log.npos) << prisoner;
}

TEST_F(AutomatedPlayerTest, WithTheLastMissionsHeHasFinishedTheGame)
{
    // No time limit is given: the run has to end because the game does.
    const Run run = GoOnFrom("last_evening", "");
    EXPECT_EQ(run.code, 0) << run.output;
    EXPECT_TRUE(run.Says("He has played Dunmarrow to its end")) << run.output;
}

// Path and content form one string, so comparing two lists shows files that were added, removed or
// changed. They are sorted because the folder is walked in no fixed order.
static std::vector<std::string> FilesIn(const std::string& folder)
{
    std::vector<std::string> files;
    if (fs::exists(folder))
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            files.push_back(entry.path().string() + " " +
                            (entry.is_regular_file() ? Files::Read(entry.path().string()).value_or("") : ""));
    std::ranges::sort(files);
    return files;
}

TEST_F(AutomatedPlayerTest, WhereAPersonPlaysHeChangesNothing)
{
    EXPECT_EQ(Play(Format("--run-seconds 5 --data {0}person", folder)).code, 0);
    EXPECT_EQ(Play("--run-seconds 5").code, 0); // the desktop's own folder
    // Taken after a person has played in both folders; the refused runs below must leave exactly
    // this.
    const std::vector<std::string> before = FilesIn(folder);
    const std::string desktop = folder + "desktop/dunmarrow";
    // The person's folder, the desktop's by its full path, the same by a detour, and the desktop's
    // by default. The detour gets past a mere comparison of texts.
    for (const std::string& where : {"--data " + folder + "person", "--data " + desktop,
                                     "--data " + folder + "desktop/../desktop/dunmarrow/", std::string()})
    {
        const Run run = Play("--bot usual --run-seconds 5 " + where);
        EXPECT_EQ(run.code, 1) << where;
        EXPECT_TRUE(run.Says("The automated player")) << run.output;
    }
    EXPECT_EQ(FilesIn(folder), before);

    // Nor does he in one that was his, once a person has played there.
    PlayIn("his", "--run-seconds 5");
    // A person's run without --tools makes the folder the person's, and he is refused from then
    // on.
    EXPECT_EQ(Play(Format("--run-seconds 5 --data {0}his", folder)).code, 0);
    EXPECT_EQ(PlayIn("his", "--run-seconds 5").code, 1);
}

// Developers go on in his city, and he in his own game.
TEST_F(AutomatedPlayerTest, WithTheToolsAPersonGoesOnWhereHeWas)
{
    EXPECT_EQ(PlayIn("a", "--until-city 2").code, 0);
    const Run tools = Play(Format("--tools --run-seconds 20 --data {0}a", folder));
    EXPECT_EQ(tools.code, 0) << tools.output;
    // The story of the second city shows that the tools opened his save and not a new game.
    EXPECT_TRUE(tools.Says("[Story] 02_")) << tools.output;
    // Unlike an ordinary run, the one with tools leaves the folder his.
    EXPECT_TRUE(PlayIn("a", "--until-city 2 --continue").Says("He stands in Saint Rocco"));
    // The tools refuse the desktop's folder, whether by default or by name, and don't even create
    // it.
    for (const std::string& where : {std::string(), Format("--data {0}desktop/dunmarrow/", folder)})
        EXPECT_EQ(Play("--tools --run-seconds 5 " + where).code, 1) << where;
    EXPECT_FALSE(fs::exists(folder + "desktop/dunmarrow"));
}

TEST_F(AutomatedPlayerTest, AnUnknownPlayerListsThoseThatThereAre)
{
    const Run run = Play(Format("--bot nobody --data {0}a", folder));
    EXPECT_NE(run.code, 0);
    EXPECT_TRUE(run.Says("usual")) << run.output;
    // The profile is checked before anything is written.
    EXPECT_FALSE(fs::exists(folder + "a"));
}
