#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <unistd.h>

// Whose files are whose on this machine.
namespace FileOwners
{
struct OwnedFile
{
    std::string path; // of a file or folder
    std::string owner;
};

// What root writes is closed to everybody else. So he keeps out of a folder that isn't his; of one that doesn't exist
// yet, the nearest above it counts. None for other users, and where he is at home.
std::optional<OwnedFile> FindOwnerWhomRootWouldLockOut(const std::string& folder, uid_t user = geteuid());

// The first file that belongs to somebody else and can't be read for that: the folder, or what lies in it under one of
// these names, with all that is below.
std::optional<OwnedFile> FindClosed(const std::string& folder, std::initializer_list<const char*> names);
} // namespace FileOwners
