/*
 * Reads, replaces, renames and lists files so that a crash leaves either the old content or the
 * new. Write fills a new file beside the target, flushes it, renames it over the target and
 * flushes the folder; this order must stay. Changes run through Change, which asks the step hook
 * first, repeats interrupted calls and turns failures into a FileError, while Read asks the hook
 * itself. Only the clearing away of unfinished files goes past it.
 */
#include "engine/device/files.h"

#include "engine/core/date_time.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace fs = std::filesystem;

FileError::FileError(std::string_view what, const std::string& path, int errorNumber)
    : Error(std::string(what) + " '" + path + "': " + std::strerror(errorNumber)), errorNumber(errorNumber)
{
}

bool FileError::IsShortage() const
{
    return errorNumber == EMFILE || errorNumber == ENFILE || errorNumber == ENOMEM;
}

bool FileError::IsFullDisk() const
{
    return errorNumber == ENOSPC || errorNumber == EDQUOT;
}

namespace Files
{
static std::string dataFolder;
static std::function<int(Step, const std::string&)> stepHook;

// Small enough that a large file is written in several steps.
static constexpr size_t blockSize = 64 * 1024;

// Closes its descriptor at the end of the scope, also when an exception passes. It can't be
// copied, as the second copy would close a number that may belong to another file by then. A
// negative one is allowed and left alone.
class OpenFile
{
public:
    explicit OpenFile(int descriptor) : descriptor(descriptor) {}
    ~OpenFile()
    {
        if (descriptor >= 0)
            close(descriptor);
    }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;
    const int descriptor;
};

static bool IsMissing(int errorNumber)
{
    // ENOTDIR comes when a part of the path is a plain file; then nothing can lie below it either.
    return errorNumber == ENOENT || errorNumber == ENOTDIR;
}

static int AskHook(Step step, const std::string& path)
{
    // 0 lets the step go on; any other number is taken for an errno, and the step fails with it
    // without touching the disk.
    return stepHook ? stepHook(step, path) : 0;
}

// Every change of the disk goes through here. The call returns a negative number and sets errno when it fails.
template <class Call>
static auto Change(Step step, std::string_view what, const std::string& path, Call call)
{
    if (int refused = AskHook(step, path))
        throw FileError(what, path, refused);
    auto result = call();
    // A signal may interrupt a call before it has done anything, so it is simply made again.
    while (result < 0 && errno == EINTR)
        result = call();
    if (result < 0)
        throw FileError(what, path, errno);
    return result;
}

static std::string FolderOf(const std::string& path)
{
    std::string folder = fs::path(path).parent_path();
    return folder.empty() ? "." : folder;
}

static void FlushFolder(const std::string& folder)
{
    Change(Step::FlushFolder, "Can't flush the folder", folder,
           [&]
           {
               OpenFile file(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
               int result = file.descriptor < 0 ? -1 : fsync(file.descriptor);
               return result < 0 && errno == EINVAL ? 0 : result; // some file systems flush no folders
           });
}

void CreateFolder(const std::string& folder)
{
    // "a/b/" has no last name and goes on as "a/b". "/" has no relative part and isn't shortened,
    // or this would never end.
    if (fs::path(folder).filename().empty() && fs::path(folder).has_relative_path())
        return CreateFolder(FolderOf(folder)); // a slash at the end
    struct stat status;
    if (stat(folder.c_str(), &status) == 0 && S_ISDIR(status.st_mode))
        return;
    // The folders above come first, up to one that exists.
    CreateFolder(FolderOf(folder));
    Change(Step::CreateFolder, "Can't create the folder", folder,
           [&]
           {
               int result = mkdir(folder.c_str(), 0700);
               // Another process may have made the folder since the look above, which is just as
               // good.
               return result < 0 && errno == EEXIST && fs::is_directory(folder) ? 0 : result;
           });
    // The name of a new folder is an entry in the one above, so that one has to reach the disk.
    FlushFolder(FolderOf(folder));
}

std::string DesktopDataFolder(const std::string& program)
{
    const char* data = std::getenv("XDG_DATA_HOME");
    // A relative path doesn't count and falls through to HOME; "/data" and "game" give
    // "/data/game".
    if (data && *data == '/')
        return std::string(data) + "/" + program;
    const char* home = std::getenv("HOME");
    return std::string(home && *home ? home : ".") + "/.local/share/" + program;
}

void SetDataFolder(std::string folder)
{
    dataFolder = std::move(folder);
}

const std::string& DataFolder()
{
    if (dataFolder.empty())
        throw InvalidOperationError("No data folder is set");
    return dataFolder;
}

std::optional<std::string> Read(const std::string& path)
{
    if (int refused = AskHook(Step::Read, path))
        throw FileError("Can't read", path, refused);
    OpenFile file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    // Only a missing file gives nullopt; an empty one gives an empty text, and callers can tell
    // the two apart.
    if (file.descriptor < 0 && IsMissing(errno))
        return std::nullopt;
    struct stat status;
    if (file.descriptor < 0 || fstat(file.descriptor, &status) < 0)
        throw FileError("Can't read", path, errno);

    // The size is what the file had when opened. A read may bring less than asked for, so the loop
    // goes on until the text is full, or until 0 says that the file has become shorter.
    std::string text(size_t(status.st_size), '\0');
    size_t length = 0;
    while (length < text.size())
    {
        ssize_t count = read(file.descriptor, text.data() + length, text.size() - length);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0)
            throw FileError("Can't read", path, errno);
        if (count == 0)
            break;
        length += size_t(count);
    }
    text.resize(length);
    return text;
}

// Deletes the new files of games that were killed while they wrote.
static void DeleteLeftovers(const std::string& path)
{
    // For "save.json" the start is "save.json.", so "save.json.1234.new" leaves "1234.new", from
    // which atoi takes the process 1234. Names without a number give 0 and stay.
    std::string folder = FolderOf(path), start = fs::path(path).filename().string() + ".";
    for (const std::string& name : List(folder, "new"))
    {
        pid_t writer = name.starts_with(start) ? std::atoi(name.c_str() + start.size()) : 0;
        // Signal 0 only asks whether the process exists. ESRCH alone proves that it is gone; a
        // running game of another user gives EPERM, and its file stays.
        if (writer > 0 && kill(writer, 0) < 0 && errno == ESRCH)
            unlink((folder + "/" + name).c_str());
    }
}

void Write(const std::string& path, std::string_view text)
{
    std::string folder = FolderOf(path);
    CreateFolder(folder);
    DeleteLeftovers(path);

    // Two running games must not write into the same new file.
    std::string aside = path + "." + std::to_string(getpid()) + ".new";
    try
    {
        OpenFile file(Change(Step::CreateFile, "Can't create", path,
                             [&] { return open(aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600); }));
        while (!text.empty())
        {
            // The rest starts after what was really written, which may be less than a block.
            // 150000 bytes take at least three steps: 65536, 65536 and 18928.
            auto written =
                Change(Step::Write, "Can't write", path,
                       [&] { return write(file.descriptor, text.data(), std::min(text.size(), blockSize)); });
            text.remove_prefix(size_t(written));
        }
        // Before the rename, or a power cut could leave the new name on a file whose content never
        // arrived.
        Change(Step::Flush, "Can't flush", path, [&] { return fsync(file.descriptor); });
        Change(Step::Rename, "Can't replace", path, [&] { return rename(aside.c_str(), path.c_str()); });
    }
    catch (const FileError&)
    {
        // DeleteLeftovers spares the files of running processes, so this one has to clear up after
        // itself.
        unlink(aside.c_str());
        throw;
    }
    // This makes the rename itself last. The target is already replaced here, so an error now
    // doesn't mean that the old content is still there.
    FlushFolder(folder);
}

std::string NameAside(const std::string& path, std::string_view why)
{
    const std::string dated =
        path + "." + std::string(why) + "-" + ToText(DateTime{Time::DeviceUtc()}, "yyyy-MM-dd-HHmmss");
    std::string aside = dated;
    // Two within the same second get different names: "save.json.bad-2030-01-02-030405", then the
    // same with "-2" behind it.
    for (int number = 2; Exists(aside); ++number)
        aside = dated + "-" + std::to_string(number);
    return aside;
}

std::string SetAside(const std::string& path, std::string_view why)
{
    std::string aside = NameAside(path, why);
    // rename would replace an existing file without a word, hence the search for a free name
    // before it.
    Change(Step::Rename, "Can't set aside", path, [&] { return rename(path.c_str(), aside.c_str()); });
    return aside;
}

bool Exists(const std::string& path)
{
    return access(path.c_str(), F_OK) == 0;
}

bool Delete(const std::string& path)
{
    if (!Exists(path))
        return false;
    Change(Step::Delete, "Can't delete", path, [&] { return unlink(path.c_str()); });
    return true;
}

static std::vector<std::string> ListIf(const std::string& folder, const std::function<bool(const fs::path&)>& isWanted)
{
    std::vector<std::string> names;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error))
        if (entry.is_regular_file(error) && isWanted(entry.path()))
            names.push_back(entry.path().filename());
    // A folder that doesn't exist gives an empty list, so callers needn't create it first.
    if (error && !IsMissing(error.value()))
        throw FileError("Can't list", folder, error.value());
    std::sort(names.begin(), names.end());
    return names;
}

std::vector<std::string> List(const std::string& folder, std::string_view extension)
{
    // The extension comes without its dot, as in "new", while the path's own has one.
    return ListIf(folder, [&](const fs::path& path) { return path.extension() == "." + std::string(extension); });
}

std::vector<std::string> FindAside(const std::string& path, std::string_view why)
{
    const fs::path file = path;
    const std::string mark = "." + std::string(why) + "-";
    // Takes apart what NameAside built: the last dot splits "save.json.bad-2030-01-02-030405" into
    // the stem "save.json" and an extension that starts with ".bad-". This works only while the
    // reason has no dot in it.
    std::vector<std::string> paths =
        ListIf(FolderOf(path), [&](const fs::path& aside)
               { return aside.stem() == file.filename() && aside.extension().string().starts_with(mark); });
    for (std::string& name : paths)
        name = FolderOf(path) + "/" + name;
    return paths;
}

void SetStepHook(std::function<int(Step, const std::string&)> hook)
{
    stepHook = std::move(hook);
}
} // namespace Files
