// Several games that share one back end, and games that are killed while they write to it. Each is a process of its
// own: this program again, which plays one of the parts below.
#include "tests/server/back_end_test.h"

#include <cstdio>
#include <fstream>

// Tells a planned death from an evening played to its end, which gives 0, and from failed checks,
// for which the test framework gives 1.
static constexpr int killed = 99;

static std::string Setting(const char* name)
{
    const char* value = std::getenv(name);
    // A variable that isn't set becomes an empty text, as a string can't be made from a null
    // pointer.
    return value ? value : "";
}

// The parts are disabled tests, so an ordinary run passes over them; Begin starts one by name with
// the variables read here.
class OtherGame : public BackEndTest
{
protected:
    OtherGame() : BackEndTest(Setting("OTHER_GAME_FOLDER"))
    {
        Time::FollowSystemClock(); // games that wait for one another have the same time
        // With 2, two steps go ahead and the third kills the game before it happens. The hook is
        // in place before the part signs in, so those steps count too.
        if (const std::string step = Setting("OTHER_GAME_DIES_AT"); !step.empty())
            Files::SetStepHook(
                [this, left = std::stoi(step)](Files::Step, const std::string&) mutable
                {
                    if (left-- > 0)
                        return 0;
                    std::filesystem::remove_all(data.path); // nothing else tidies up
                    // This leaves without destructors or flushing, much like a kill. Notes survive
                    // because each one opens and closes the file by itself.
                    _exit(killed);
                });
    }

    // What the back end has said counts, whatever happens then.
    void Note(const std::string& text) { std::ofstream(Setting("OTHER_GAME_NOTES"), std::ios::app) << text << "\n"; }
};

static const Json::Members vitosLogin{{"Email", "vito@harbour.example"}, {"Password", "rosebud"}, {"Username", "Vito"}};

TEST_F(OtherGame, DISABLED_PlaysAnEvening)
{
    const Json signedIn = SignIn("desk");
    const std::string ticket = signedIn["Ticket"].AsText();
    Note(signedIn["AccountId"].AsText());
    for (int crates = 1; crates <= 2; ++crates)
    {
        // One digit repeated 100,000 times shows both which round wrote the file and whether it is
        // whole.
        ASSERT_EQ(Upload(ticket, "save", std::string(100'000, char('0' + crates))), "OK");
        // The note follows the answer, so the back end may be one change ahead of the notes but
        // never behind.
        Note("save");
        Call("SetValues", {{"crates", crates}}, ticket);
        Note("values");
    }
    Call("AddEmail", vitosLogin, ticket);
    Note("email");
}

TEST_F(OtherGame, DISABLED_CountsCrates)
{
    const Json signedIn = SignIn("desk");
    Note(signedIn["AccountId"].AsText());
    // The process id keeps the keys of the games apart, so each call adds a value and none
    // replaces another's.
    for (int crate = 0; crate < 20; ++crate)
        Call("SetValues", {{Format("{0} {1}", getpid(), crate), crate}}, signedIn["Ticket"].AsText());
    // Each game takes an account of its own here but asks for the same address, which only one of
    // them can get.
    Note(CodeOf("AddEmail", vitosLogin, TicketOf(std::to_string(getpid()))));
}

TEST_F(OtherGame, DISABLED_LeavesAnUploadOpen)
{
    Call("StartUpload", {{"FileName", "save"}}, TicketOf("desk"));
    Note("open");
    // The input is the pipe from Begin, so a line, or the closing of the pipe, ends the wait.
    getchar(); // until it is killed
}

class TwoGamesTest : public BackEndTest
{
protected:
    // The path is put together again because the member folder doesn't exist yet when the base is
    // constructed.
    TwoGamesTest() : BackEndTest("/tmp/dunmarrow-shared-" + std::to_string(getpid())) { Time::FollowSystemClock(); }
    ~TwoGamesTest() override { std::filesystem::remove_all(folder); }

    FILE* Begin(const std::string& part, int diesAt = -1)
    {
        // The link is resolved here, since within the command it would name whichever program
        // reads it.
        const std::string program = std::filesystem::read_symlink("/proc/self/exe");
        std::string command = Format("OTHER_GAME_FOLDER={0} OTHER_GAME_NOTES={1} ", folder, notes);
        if (diesAt >= 0)
            command += Format("OTHER_GAME_DIES_AT={0} ", diesAt);
        // Sharding variables are removed, or the game might find its one test assigned to another
        // shard and run nothing. The star in the filter covers the "DISABLED_" before the part's
        // name.
        command += Format("exec env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX \"{0}\" --gtest_also_run_disabled_tests "
                          "--gtest_filter='OtherGame.*{1}' >>{2}.log 2>&1",
                          program, part, notes);
        return popen(command.c_str(), "w");
    }
    // pclose closes the pipe first and then waits for the game to end.
    static int ExitCode(FILE* game) { return WEXITSTATUS(pclose(game)); }

    std::vector<std::string> Notes()
    {
        std::vector<std::string> lines;
        std::ifstream file(notes);
        for (std::string line; std::getline(file, line);)
            lines.push_back(line);
        return lines;
    }
    void Clean()
    {
        std::filesystem::remove_all(folder);
        std::filesystem::remove(notes);
        // The back end of this process uses the same folder, which has just been removed under it.
        BackEnd::MakeFolder();
    }

    const std::string folder = "/tmp/dunmarrow-shared-" + std::to_string(getpid());
    const std::string notes = data.path + "/notes";
};

TEST_F(TwoGamesTest, AKilledGameLeavesTheOldStateOrTheNewOne)
{
    int step = 0;
    // Each round starts from nothing and lets the game live one step longer, until it gets through
    // the evening and returns 0.
    for (int code = killed; code == killed; ++step)
    {
        Clean();
        code = ExitCode(Begin("PlaysAnEvening", step));
        ASSERT_TRUE(code == killed || code == 0) << Files::Read(notes + ".log").value_or("");

        const std::vector<std::string> said = Notes();
        auto times = [&](const char* what) { return std::count(said.begin(), said.end(), what); };
        // With one "values" noted, crates may be 1, or 2 if the game died between the change and
        // its note. 0 would be a loss.
        auto isOldOrNew = [](std::int64_t found, std::int64_t known) { return found == known || found == known + 1; };
        const Json signedIn = SignIn("desk");
        const std::string ticket = signedIn["Ticket"].AsText();
        EXPECT_TRUE(said.empty() || signedIn["AccountId"] == said[0]) << "killed at step " << step;
        EXPECT_TRUE(isOldOrNew(Call("GetValues", {}, ticket)["crates"].AsInt(), times("values"))) << "step " << step;
        const std::string save = FilesOf(ticket)["save"];
        EXPECT_TRUE(isOldOrNew(save.empty() ? 0 : save[0] - '0', times("save"))) << "killed at step " << step;
        // A mixture of both rounds or a text cut short would differ from its first digit repeated.
        EXPECT_TRUE(save.empty() || save == std::string(100'000, save[0])) << "killed at step " << step;
        // Checked one way only: without the note the address may or may not have been added.
        EXPECT_TRUE(!times("email") || Call("SignInWithEmail", vitosLogin)["AccountId"] == said[0]);
        // An upload that the dead game left open must not block the name.
        EXPECT_EQ(Upload(ticket, "save", "next"), "OK") << "killed at step " << step;
    }
    // Makes sure that the hook was reached often enough for the rounds to mean something.
    EXPECT_GT(step, 30);
}

TEST_F(TwoGamesTest, ChangesOfOneAccountAreNeverLost)
{
    Clean();
    std::vector<FILE*> games;
    // All four are started before the first is waited for, so that they write at the same time.
    for (int i = 0; i < 4; ++i)
        games.push_back(Begin("CountsCrates"));
    for (FILE* game : games)
        EXPECT_EQ(ExitCode(game), 0) << Files::Read(notes + ".log").value_or("");

    const Json signedIn = SignIn("desk");
    std::map<std::string, int> said;
    for (const std::string& line : Notes())
        ++said[line];
    // All four got the same account for "desk", though they may have tried to create it at once,
    // and one of them got the address.
    EXPECT_EQ(said, (std::map<std::string, int>{
                        {signedIn["AccountId"].AsText(), 4}, {"OK", 1}, {"EmailAddressNotAvailable", 3}}));
    // 4 games with 20 keys each; fewer would mean that one wrote back values it had read before
    // another's change.
    EXPECT_EQ(Call("GetValues", {}, signedIn["Ticket"].AsText()).All().size(), 80u);
}

TEST_F(TwoGamesTest, AnOpenUploadEndsWithItsGame)
{
    Clean();
    const std::string ticket = TicketOf("desk");
    FILE* game = Begin("LeavesAnUploadOpen");
    // The note comes after StartUpload was answered, so from here on the upload is surely open.
    while (Notes().empty())
        usleep(10'000);
    EXPECT_EQ(Upload(ticket, "save", "mine"), "FileOperationPending");
    // The call isn't refused, but it leaves the other game's upload as it is.
    Call("AbortUpload", {{"FileName", "save"}}, ticket);
    EXPECT_EQ(Upload(ticket, "save", "mine"), "FileOperationPending") << "only who began it may end it";
    // The line ends the game's wait. It leaves without finishing the upload, and its end alone has
    // to free the name.
    fputs("\n", game);
    EXPECT_EQ(ExitCode(game), 0);
    EXPECT_EQ(Upload(ticket, "save", "mine"), "OK");
}
