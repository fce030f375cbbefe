/*
 * Locks a file with flock, creating it and its folder where they are missing. The lock hangs on
 * the open descriptor, so closing that in the destructor lets go of it, and the file itself is
 * left behind.
 */
#include "engine/device/file_lock.h"

#include "engine/device/files.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <unistd.h>

// Some drives of other computers have no locks. There everybody gets in.
static bool IsUnsupported(int errorNumber)
{
    return errorNumber == ENOLCK || errorNumber == EOPNOTSUPP || errorNumber == ENOSYS || errorNumber == EINVAL;
}

FileLock FileLock::Open(const std::string& path, int operation)
{
    Files::CreateFolder(std::filesystem::path(path).parent_path());
    FileLock lock;
    // The object owns the descriptor from here on, so each way out below closes it or hands it
    // over. O_CLOEXEC keeps started programs from inheriting the lock.
    lock.descriptor = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (lock.descriptor < 0)
        throw FileError("Can't open", path, errno);
    int result = flock(lock.descriptor, operation);
    while (result < 0 && errno == EINTR)
        result = flock(lock.descriptor, operation);
    if (result == 0 || IsUnsupported(errno))
        return lock;
    if (errno != EWOULDBLOCK)
        throw FileError("Can't lock", path, errno);
    // Only LOCK_NB leads here: another holder has it, and the caller gets a lock that tests false.
    return {};
}

FileLock FileLock::TryTake(const std::string& path)
{
    return Open(path, LOCK_EX | LOCK_NB);
}

FileLock FileLock::Take(const std::string& path)
{
    return Open(path, LOCK_EX);
}

FileLock::~FileLock()
{
    if (descriptor >= 0)
        close(descriptor);
}
