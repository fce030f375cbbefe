/*
 * Runs the built program as a child process against Xvfb servers, takes its surroundings away, and
 * judges it by its exit status, the lock in its data folder and the save it leaves. Settings
 * travel through the environment of the test process, so they hold for what is started after them:
 * the server has to be up, and DISPLAY set, before the game is forked. Two tests delete the save
 * before they end the game, so a save found later must have been written since.
 */
#include "engine/device/file_lock.h"
#include "engine/device/files.h"
#include "engine/draw/window.h"

#include <cmath>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <sys/ptrace.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

// The real program in a window, on an X server that nobody sees.
class DisplayTest : public testing::Test
{
protected:
    // A sanitizer ends a crash with 1, as the game ends without a window, unless it is told otherwise.
    DisplayTest() { TellSanitizers(":exitcode=99:detect_leaks=1"); }

    static void TellSanitizers(const std::string& options) // the last word holds
    {
        // The options are appended to what is there, so a later call overrides an earlier one:
        // ":detect_leaks=0" after the constructor's ":detect_leaks=1" turns leaks off and keeps
        // exitcode=99.
        for (const char* sanitizer : {"ASAN_OPTIONS", "UBSAN_OPTIONS"})
        {
            const char* before = getenv(sanitizer);
            setenv(sanitizer, ((before ? before : "") + options).c_str(), 1);
        }
    }

    struct Game
    {
        std::string folder;
        pid_t server = 0;
        pid_t program = 0;
        // Built from the folder, which must therefore stay declared before it; Start names only
        // the folder and gets this path too.
        std::string save = folder + "/SaveData/default.data";
    };

    template <class... Arguments>
    static pid_t Run(const char* program, Arguments... arguments)
    {
        // The parent returns at once with the child's id, and the caller has to wait for that
        // child later. The arguments must be C strings, since execlp reads them as such up to the
        // null pointer.
        const pid_t child = fork();
        if (child != 0)
            return child;
        std::freopen("/dev/null", "w", stdout);
        std::freopen("/dev/null", "w", stderr);
        execlp(program, program, arguments..., static_cast<char*>(nullptr));
        // Reached only if the program could not be started. _exit keeps the forked copy from
        // running the exit handlers of the test process.
        _exit(98);
    }

    static pid_t StartServer(int dotsPerInch = 96)
    {
        // Xvfb picks a free display itself and writes its number and a newline into this pipe,
        // whose end it inherits. Reading until the newline thus also waits until the server is
        // ready.
        int number[2];
        EXPECT_EQ(pipe(number), 0);
        const pid_t server = Run("Xvfb", "-displayfd", std::to_string(number[1]).c_str(), "-screen", "0", "1280x720x24",
                                 "-dpi", std::to_string(dotsPerInch).c_str());
        // With this end still open here, a server that dies early would leave the read below
        // waiting for ever instead of meeting the end of the pipe.
        close(number[1]);
        std::string display = ":";
        for (char digit; read(number[0], &digit, 1) == 1 && digit != '\n';)
            display += digit;
        close(number[0]);
        setenv("DISPLAY", display.c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
        return server;
    }

    static Game Start(const std::string& name, const char* sound = "dummy")
    {
        Game game{testing::TempDir() + "dunmarrow-" + name + std::to_string(getpid())};
        std::filesystem::remove_all(game.folder);
        game.server = StartServer();
        setenv("SDL_AUDIODRIVER", sound, 1);
        game.program = Run(PROGRAM, "--data", game.folder.c_str(), "--size", "640x360");
        return game;
    }

    static bool WaitFor(const std::string& file)
    {
        // Two minutes at most: 1200 waits of a tenth of a second. The last look after the loop
        // decides.
        for (int tenth = 0; tenth < 1200 && !Files::Exists(file); ++tenth)
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        return Files::Exists(file);
    }

    // One that doesn't end is killed after a minute.
    static int WaitForEnd(pid_t process)
    {
        int status = 0;
        // waitpid also returns for a traced process that has merely stopped, which HasLeftFolder
        // relies on. After the kill at 600 tenths the loop goes on until the process has been
        // collected.
        for (int tenth = 0; waitpid(process, &status, WNOHANG) == 0; ++tenth)
        {
            if (tenth == 600)
                kill(process, SIGKILL);
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        return status;
    }

    static int StatusOf(pid_t process)
    {
        const int status = WaitForEnd(process);
        // Signals become negative, so they can't be mistaken for exit codes: exit 1 gives 1,
        // SIGKILL gives -9.
        return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
    }

    // A thread that waits for a drive may hold its process for long, with all that this has. So does a debugger, which
    // stops it at its very end.
    static void StopAtItsEnd(const Game& game)
    {
        // Seizing attaches without stopping the game, which runs on until it exits. It then stays
        // stopped until HasLeftFolder lets it go.
        EXPECT_EQ(ptrace(PTRACE_SEIZE, game.program, nullptr, PTRACE_O_TRACEEXIT), 0);
    }
    static bool HasLeftFolder(const Game& game)
    {
        int status = WaitForEnd(game.program);
        // A traced process also stops for each signal it gets. That signal is handed on, or the
        // SIGTERM of the test would never reach the game. The event number above the lowest 16
        // bits tells the stop at the exit from these.
        for (; WIFSTOPPED(status) && status >> 16 != PTRACE_EVENT_EXIT; status = WaitForEnd(game.program))
            ptrace(PTRACE_CONT, game.program, nullptr, WSTOPSIG(status));
        // The process still exists here, so getting the lock shows that the game let go of it
        // before it was gone. The attempt must come before the next line, which lets the process
        // finish.
        const FileLock mine = FileLock::TryTake(game.folder + "/running.lock");
        ptrace(PTRACE_CONT, game.program, nullptr, nullptr);
        return WIFSTOPPED(status) && mine;
    }
};

TEST_F(DisplayTest, WhoeverTakesItAwayDoesntTakeTheGame)
{
    Game terminal = Start("terminal"), desktop = Start("desktop");
    for (const Game& game : {terminal, desktop})
        ASSERT_TRUE(WaitFor(game.save)) << game.folder;
    std::this_thread::sleep_for(std::chrono::seconds(1));
    for (const Game& game : {terminal, desktop})
        Files::Delete(game.save);

    // Tracing has to begin while the game still runs, so before its server is killed. The other
    // game loses only its terminal: its server lives until its status is known, and it must end
    // with 0 instead of 1.
    StopAtItsEnd(desktop);
    kill(terminal.program, SIGHUP);
    kill(desktop.server, SIGKILL);
    EXPECT_TRUE(HasLeftFolder(desktop));
    EXPECT_EQ(StatusOf(terminal.program), 0);
    EXPECT_EQ(StatusOf(desktop.program), 1);
    kill(terminal.server, SIGTERM);
    for (const Game& game : {terminal, desktop})
    {
        waitpid(game.server, nullptr, 0);
        EXPECT_TRUE(Files::Exists(game.save)) << game.folder;
        std::filesystem::remove_all(game.folder);
    }
}

// Headphones ring, and the server of the accounts' drive is gone: whoever writes there now waits for ever.
TEST_F(DisplayTest, WhateverHangsTheGameSavesAndEnds)
{
    const std::string headphones = testing::TempDir() + "headphones-" + std::to_string(getpid());
    ASSERT_EQ(mkfifo(headphones.c_str(), 0600), 0);
    // Opened for both directions, the pipe has a reader, so the game can open it for writing
    // without waiting. Nothing is ever read from it, so writes block once it is full. O_CLOEXEC
    // keeps this end out of the children.
    const int ringing = open(headphones.c_str(), O_RDWR | O_CLOEXEC);
    setenv("SDL_DISKAUDIOFILE", headphones.c_str(), 1);
    const Game game = Start("hanging", "disk");
    auto findUpload = [accounts = game.folder + "/Outside/Accounts"]
    {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(accounts))
            if (entry.path().extension() == ".file")
                return entry.path().string();
        return std::string();
    };
    ASSERT_TRUE(WaitFor(game.save));
    std::string upload;
    for (int tenth = 0; tenth < 600 && (upload = findUpload()).empty(); ++tenth)
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    // Opening a pipe for writing waits until somebody reads from it, and nobody does. The name
    // holds the game's process id, so it can be made only after the start.
    ASSERT_EQ(mkfifo((upload + "." + std::to_string(game.program) + ".new").c_str(), 0600), 0);
    Files::Delete(game.save);

    kill(game.program, SIGTERM);
    EXPECT_TRUE(WaitFor(game.save));
    // Only now that one save has come through is the way blocked for the next: a pipe laid earlier
    // would have stood in the way of the save awaited above.
    ASSERT_EQ(mkfifo((game.save + "." + std::to_string(game.program) + ".new").c_str(), 0600), 0);
    StopAtItsEnd(game);
    EXPECT_TRUE(HasLeftFolder(game));
    EXPECT_EQ(StatusOf(game.program), 0);
    kill(game.server, SIGTERM);
    waitpid(game.server, nullptr, 0);
    close(ringing);
    std::filesystem::remove(headphones);
    std::filesystem::remove_all(game.folder);
}

// Some televisions tell their shape in place of their size: 160 × 90 mm, or 16 × 9.
TEST_F(DisplayTest, OnlyAScreenWhoseSizeIsKnownHasFinePixels)
{
    setenv("SDL_VIDEO_X11_XRANDR", "0", 1); // else this server knows no sizes
    // On 1280x720 pixels, 203 dots per inch make about 160 × 90 mm and 2032 make 16 × 9 mm, so
    // both count as unknown and give 1 pixel per point. 192 make about 169 × 95 mm, a believable
    // size, and give 2.
    for (const auto& [dotsPerInch, pixelsPerTenPoints] : {std::pair(192, 20), {203, 10}, {2032, 10}})
    {
        const pid_t server = StartServer(dotsPerInch), child = fork();
        // The window is opened in a child of its own, which meets the server just started. An exit
        // status carries only a small whole number, hence ten times the ratio: 2.0 comes back as
        // 20.
        if (child == 0)
            _exit(int(std::lround(10 * Window({}).PixelsPerPoint())));
        EXPECT_EQ(StatusOf(child), pixelsPerTenPoints) << dotsPerInch;
        kill(server, SIGTERM);
        waitpid(server, nullptr, 0);
    }
    // The environment outlives the test, and later ones in this process would inherit the setting.
    unsetenv("SDL_VIDEO_X11_XRANDR");
}

// Drivers crash when that happens while they open a window.
TEST_F(DisplayTest, AStartWithoutItEndsInGoodOrder)
{
    TellSanitizers(":detect_leaks=0"); // of the desktop's libraries, which are left in the middle of their start
    // Grows by a third each time: 40, 53, 70, 93 and so on up to 924, twelve starts that lie
    // closest together early on.
    for (int milliseconds = 40; milliseconds < 1000; milliseconds += milliseconds / 3)
    {
        const Game game = Start("start");
        // The lock file is the sign that the game has begun, so the delay is counted from there
        // and not from the fork.
        ASSERT_TRUE(WaitFor(game.folder + "/running.lock"));
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
        kill(game.server, SIGKILL);
        waitpid(game.server, nullptr, 0);
        const int status = StatusOf(game.program);
        // A crash fails here in each form: a signal is negative, and a sanitizer ends with 99.
        EXPECT_TRUE(status == 1 || status == 2) << status << " after " << milliseconds << " milliseconds";
        std::filesystem::remove_all(game.folder);
    }
}
