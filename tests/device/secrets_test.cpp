#include "engine/device/file_lock.h"
#include "engine/device/secrets.h"
#include "tests/device/test_data_folder.h"

#include <csignal>
#include <gtest/gtest.h>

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
    kill(other, SIGKILL);
    waitpid(other, nullptr, 0);
    FileLock mine = FileLock::TryTake(path);
    EXPECT_TRUE(mine);
}
