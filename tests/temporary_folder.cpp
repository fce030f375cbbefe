#include <cstdlib>
#include <filesystem>
#include <unistd.h>

// Part of every test program and of the benchmarks: gives each a temporary folder of its own, so that programs which
// run side by side never meet in a file. testing::TempDir() and std::filesystem::temp_directory_path() both name it. It
// is there before all other static objects, which may ask for it.
[[gnu::init_priority(101)]] static const struct TemporaryFolder
{
    TemporaryFolder() : path((std::filesystem::temp_directory_path() / "dunmarrow-test-XXXXXX").string())
    {
        if (!mkdtemp(path.data()))
            abort();
        setenv("TMPDIR", path.c_str(), 1);
        unsetenv("TEST_TMPDIR"); // would go first
    }
    ~TemporaryFolder()
    {
        std::error_code ignored;
        if (getpid() == owner) // not in a process that a test has forked
            std::filesystem::remove_all(path, ignored);
    }

    std::string path;
    const pid_t owner = getpid();
} temporaryFolder;
