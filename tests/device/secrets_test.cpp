/*
 * Checks that stored secrets are unreadable in their files and lost without the device's own file,
 * and that a FileLock keeps a second taker out for as long as its process lives. A replacement for
 * flock lets the tests choose the error that a drive gives.
 */
#include "engine/device/file_lock.h"
#include "engine/device/secrets.h"
#include "tests/device/test_data_folder.h"

#include <cerrno>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/syscall.h>

// Takes the place of the system's: 0, or what a drive answers that has no locks.
static int errorOfLocks = 0;
// The program's own definition comes before the C library's, so FileLock ends up here.
extern "C" int flock(int descriptor, int operation) noexcept
{
    if (errorOfLocks == 0)
        return int(syscall(SYS_flock, descriptor, operation));
    errno = errorOfLocks;
    return -1;
}

TEST(Secrets, AreReadOnlyOnTheirDevice)
{
    TestDataFolder data;
    EXPECT_EQ(Secrets::Get("password"), "");
    Secrets::Set("password", "rosebud");
    EXPECT_EQ(Secrets::Get("password"), "rosebud");
    for (const std::string& name : Files::List(data.path + "/Secrets", "secret"))
        EXPECT_EQ(Files::Read(data.path + "/Secrets/" + name)->find("rosebud"), std::string::npos);

    Files::Delete(data.path + "/Secrets/device.secret"); // as if the file had been carried to another one
    EXPECT_NE(Secrets::Get("password"), "rosebud");
    Secrets::Forget("password");
    EXPECT_EQ(Secrets::Get("password"), "");
}

TEST(FileLock, EndsWithItsProcess)
{
    TestDataFolder data;
    const std::string path = data.path + "/game.lock";
    // Through this pipe the child tells that it has the lock; before that the parent's try would
    // prove nothing.
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    pid_t other = fork();
    if (other == 0)
    {
        FileLock lock = FileLock::TryTake(path);
        char taken = lock ? 'y' : 'n';
        if (write(ready[1], &taken, 1) == 1)
            pause();
        _exit(0);
    }
    char taken = ' ';
    EXPECT_EQ(read(ready[0], &taken, 1), 1);
    EXPECT_EQ(taken, 'y');
    EXPECT_FALSE(FileLock::TryTake(path));
    // A killed process runs no destructors, so the system itself has to release the lock.
    kill(other, SIGKILL);
    // Waits until the process is gone, and its lock with it.
    waitpid(other, nullptr, 0);
    FileLock mine = FileLock::TryTake(path);
    EXPECT_TRUE(mine);
}

TEST(FileLock, KeepsNobodyOutWhereADriveHasNone)
{
    TestDataFolder data;
    const std::string path = data.path + "/game.lock";
    // These errors count as "no locks here", and both takers succeed. EIO below is a real failure
    // and throws.
    for (int error : {ENOLCK, EOPNOTSUPP, ENOSYS, EINVAL})
    {
        errorOfLocks = error;
        const FileLock one = FileLock::TryTake(path), another = FileLock::TryTake(path);
        EXPECT_TRUE(one && another) << strerror(error);
    }
    errorOfLocks = EIO;
    EXPECT_THROW(FileLock::TryTake(path), FileError);
    // The other tests share this variable and need real locks.
    errorOfLocks = 0;
}
