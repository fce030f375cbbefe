/*
 * Proves that the program opens no internet sockets by running it under a seccomp filter that
 * kills it for trying. EndWithoutTheNet forks, installs the filter in the child, does the work
 * there and turns the child's end into a word or an exit code. The test first tries the filter on
 * bare sockets, then plays the headless game as a person and as a bot.
 */
#include <cstddef>
#include <functional>
#include <gtest/gtest.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

// The kernel ends this process, and whatever program it becomes, as soon as it asks for a socket to the net. Those to
// the desktop are another family.
static bool ForbidTheNet()
{
    // The first argument of socket is the address family; the load takes 32 bits from here.
    static constexpr unsigned family = offsetof(seccomp_data, args);
    // The two last numbers of a jump say how many rules to skip if it matches and if not. Any call
    // but socket skips 4, to the allowing rule; AF_INET skips 1, to the killing one; AF_INET6
    // falls through to it, and other families skip it.
    sock_filter rules[] = {BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
                           BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_socket, 0, 4),
                           BPF_STMT(BPF_LD | BPF_W | BPF_ABS, family),
                           BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, AF_INET, 1, 0),
                           BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, AF_INET6, 0, 1),
                           BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_KILL_PROCESS),
                           BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW)};
    const sock_fprog filter{std::size(rules), rules};
    // Without the first call, the kernel refuses a filter from a process that has no special
    // rights.
    return prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) == 0 && prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &filter) == 0;
}

// "0" is a good end.
static std::string EndWithoutTheNet(const std::function<void()>& work)
{
    const pid_t child = fork();
    if (child == 0)
    {
        // 99 keeps a filter that could not be installed from passing for a good end.
        if (!ForbidTheNet())
            _exit(99);
        work();
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    // SIGSYS is the signal with which the filter kills; another one means a crash.
    if (WIFSIGNALED(status))
        return WTERMSIG(status) == SIGSYS ? "asked for the net" : "broke down";
    return std::to_string(WEXITSTATUS(status));
}

TEST(NetTest, TheGameAsShippedOpensNoConnection)
{
    EXPECT_EQ(EndWithoutTheNet([] { socket(AF_INET, SOCK_STREAM, 0); }), "asked for the net");
    EXPECT_EQ(EndWithoutTheNet([] { socket(AF_INET6, SOCK_DGRAM, 0); }), "asked for the net");
    EXPECT_EQ(EndWithoutTheNet([] { socket(AF_UNIX, SOCK_STREAM, 0); }), "0");

    auto play = [](const char* folder, auto... options)
    {
        const std::string data = testing::TempDir() + folder;
        return EndWithoutTheNet(
            [&]
            {
                std::freopen("/dev/null", "w", stdout);
                // exec replaces the forked test with the game while the filter stays. It returns
                // only on failure, which then shows as "98".
                execl(PROGRAM, PROGRAM, "--headless", "--log", "error", "--data", data.c_str(), options...,
                      static_cast<char*>(nullptr));
                _exit(98);
            });
    };
    EXPECT_EQ(play("person", "--run-seconds", "60"), "0");
    EXPECT_EQ(play("person", "--run-seconds", "30"), "0") << "The second start signs in again";
    // The automated player buys, hires and fights.
    EXPECT_EQ(play("bot", "--bot", "usual", "--until-city", "2", "--seed", "1"), "0");
}
