#pragma once

#include "engine/device/files.h"
#include "engine/device/preferences.h"

#include <cstdlib>
#include <filesystem>
#include <functional>
#include <sys/wait.h>
#include <unistd.h>

// A data folder of the test's own, which goes when the test ends.
class TestDataFolder
{
public:
    TestDataFolder()
    {
        char name[] = "/tmp/dunmarrow-test-XXXXXX";
        path = mkdtemp(name);
        Files::SetDataFolder(path);
        Preferences::Reload();
    }
    ~TestDataFolder()
    {
        Files::SetStepHook(nullptr);
        std::filesystem::remove_all(path);
    }

    std::string path;
};

// An ordinary user does what follows, also where the tests run as root.
class OrdinaryUser
{
public:
    static constexpr uid_t id = 65534;
    OrdinaryUser()
    {
        if (seteuid(before == 0 ? id : before) != 0)
            throw Error("Nobody else can take over");
    }
    ~OrdinaryUser()
    {
        if (seteuid(before) != 0)
            std::abort();
    }

private:
    const uid_t before = geteuid();
};

// Runs the work in a process of its own, which is killed just before it changes the disk for the n-th time.
// False when the work was done before that.
inline bool KilledAtStep(int n, const std::function<void()>& work)
{
    constexpr int killed = 99;
    pid_t child = fork();
    if (child == 0)
    {
        Files::SetStepHook(
            [n](Files::Step, const std::string&) mutable
            {
                if (n-- == 0)
                    _exit(killed);
                return 0;
            });
        work();
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    if (!WIFEXITED(status) || (WEXITSTATUS(status) != 0 && WEXITSTATUS(status) != killed))
        throw Error("The process of the test broke down");
    return WEXITSTATUS(status) == killed;
}
