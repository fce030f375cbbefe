/*
 * Finds files whose owner would get in the way, either before root writes into somebody's folder
 * or when this user can't read what others left. Both searches go by stat and answer with the path
 * and its owner, or with nothing. The second one stops at the first hit.
 */
#include "engine/device/file_owners.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <pwd.h>
#include <sys/stat.h>

namespace fs = std::filesystem;

static std::string NameOfUser(uid_t user)
{
    const passwd* entry = getpwuid(user);
    // A user without an entry, as in some containers, is named by number.
    return entry ? entry->pw_name : std::to_string(user);
}

std::optional<FileOwners::OwnedFile> FileOwners::FindOwnerWhomRootWouldLockOut(const std::string& folder, uid_t user)
{
    if (user != 0)
        return {};
    // An absolute path makes the climb end at "/", which is its own parent. For
    // "/home/ann/new/data" with only "/home/ann" there, that folder's owner decides.
    fs::path nearest = fs::absolute(folder);
    struct stat status;
    while (stat(nearest.c_str(), &status) != 0)
    {
        if (nearest == nearest.parent_path())
            return {};
        nearest = nearest.parent_path();
    }
    if (status.st_uid == 0)
        return {};
    return OwnedFile{nearest, NameOfUser(status.st_uid)};
}

static std::optional<FileOwners::OwnedFile> CheckOne(const fs::path& path)
{
    struct stat status;
    // EACCES means that a folder above can't be entered, so the blame moves up to the nearest one
    // that can be looked at.
    if (stat(path.c_str(), &status) != 0)
        return errno == EACCES ? CheckOne(path.parent_path()) : std::nullopt;
    const int reading = S_ISDIR(status.st_mode) ? R_OK | X_OK : R_OK;
    // AT_EACCESS asks for the effective user, the same one that geteuid names; otherwise the two
    // halves could speak of different users.
    if (status.st_uid == geteuid() || faccessat(AT_FDCWD, path.c_str(), reading, AT_EACCESS) == 0)
        return {}; // what is wrong with his own is found where it is needed
    return FileOwners::OwnedFile{path, NameOfUser(status.st_uid)};
}

static std::optional<FileOwners::OwnedFile> CheckAll(const fs::path& path)
{
    std::optional<FileOwners::OwnedFile> closed = CheckOne(path);
    std::error_code noFolder;
    // A plain file, or a folder that can't be opened, only sets the error code and gives an empty
    // loop, so CheckAll can be called on anything.
    if (!closed)
        for (const fs::directory_entry& entry : fs::directory_iterator(path, noFolder))
            if ((closed = CheckAll(entry.path())))
                break;
    return closed;
}

std::optional<FileOwners::OwnedFile> FileOwners::FindClosed(const std::string& folder,
                                                            std::initializer_list<const char*> names)
{
    std::optional<OwnedFile> closed = CheckOne(folder);
    for (const char* name : names)
        if (!closed)
            closed = CheckAll(fs::path(folder) / name);
    return closed;
}
