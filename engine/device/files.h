#pragma once

#include "engine/core/errors.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A file or folder that could not be read or changed. The text names it and says why.
class FileError : public Error
{
public:
    FileError(std::string_view what, const std::string& path, int errorNumber);
    int errorNumber;

    bool IsShortage() const; // of memory or open files: nothing is wrong with the file
    bool IsFullDisk() const; // or his share of it is used up
};

// Files on this machine, read and written whole.
namespace Files
{
// Where a program of this name keeps its data on a desktop: $XDG_DATA_HOME/NAME, or ~/.local/share/NAME.
std::string DesktopDataFolder(const std::string& program);

// The one folder that everything the program writes lies in. It need not exist yet.
void SetDataFolder(std::string folder);
const std::string& DataFolder();

// None when there is no such file.
std::optional<std::string> Read(const std::string& path);

// Makes the missing folders and replaces the file. Whenever the process ends, the file holds its old text or the new
// one.
void Write(const std::string& path, std::string_view text);

// Moves a file out of the way, to a name that tells why and when: "default.data.damaged-2031-05-06-070809". Returns its
// new path.
std::string SetAside(const std::string& path, std::string_view why = "damaged");
std::string NameAside(const std::string& path, std::string_view why); // such a name, where no file lies yet
std::vector<std::string> FindAside(const std::string& path, std::string_view why); // all of them, the oldest first

void CreateFolder(const std::string& folder); // with all above it; nobody but this user may enter them
bool Exists(const std::string& path);
bool Delete(const std::string& path); // false when there is no such file

// The names of a folder's files with this extension, in order.
std::vector<std::string> List(const std::string& folder, std::string_view extension);

enum class Step
{
    Read,
    CreateFolder,
    CreateFile,
    Write,
    Flush,
    Rename,
    FlushFolder,
    Delete
};

// Asked before a file is read, and before each step that changes the disk. An error number (ENOSPC…) makes that step
// fail, 0 lets it happen.
void SetStepHook(std::function<int(Step step, const std::string& path)> hook);
} // namespace Files
