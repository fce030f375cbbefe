/*
 * Prints log lines with their time into a file named after the moment it was opened, and keeps the
 * last 100 in memory. Open makes WriteLine the listener of the log, clears out old files and opens
 * the new one. Without a file, or with a full one, lines still reach LastLines and the error
 * listener.
 */
#include "engine/device/log_file.h"

#include "engine/core/date_time.h"
#include "engine/core/log.h"
#include "engine/device/files.h"
#include "engine/loop/time.h"

#include <cerrno>
#include <cstdio>

namespace LogFile
{
static constexpr size_t maxSize = 10'000'000; // an error in every frame must not fill the disk

static FILE* file = nullptr; // until the program ends: what goes wrong last matters most
static size_t size = 0;
static std::deque<std::string> lastLines;
static void (*errorListener)(std::string_view text) = nullptr;

void TellErrors(void (*listener)(std::string_view text))
{
    errorListener = listener;
}

const std::deque<std::string>& LastLines()
{
    return lastLines;
}

static void WriteLine(std::string_view line)
{
    static constexpr size_t keptLines = 100;
    lastLines.emplace_back(line);
    if (lastLines.size() > keptLines)
        lastLines.pop_front();
    static constexpr std::string_view errorMark = "error: ";
    if (errorListener && line.starts_with(errorMark))
        errorListener(line.substr(errorMark.size()));
    if (!file || size > maxSize)
        return;
    std::string time = ToText(DateTime{Time::DeviceUtc()}, "HH:mm:ss");
    std::fprintf(file, "%s %.*s\n", time.c_str(), int(line.size()), line.data());
    // The 2 stands for the space and the line break: "Loaded" adds 8 + 6 + 2 = 16. The limit is
    // checked before writing, so the last line may go past it.
    size += time.size() + line.size() + 2;
}

static void DeleteOldFiles(const std::string& folder)
{
    std::vector<std::string> names = Files::List(folder, "log"); // the oldest first
    // Leaves one fewer than keptFiles, to make room for the file that Open is about to create: of
    // 7 names the first 3 go and 4 stay.
    for (int i = 0; i <= std::ssize(names) - keptFiles; ++i)
        Files::Delete(folder + "/" + names[size_t(i)]);
}

void Open(std::string_view heading)
{
    if (file)
        std::fclose(file);
    file = nullptr;
    size = 0;
    // Set before anything can fail, so that a warning from below can still get into LastLines.
    Log::SetListener(&WriteLine);
    try
    {
        const std::string folder = Files::DataFolder() + "/Logs";
        const std::string path = folder + "/" + ToText(DateTime{Time::DeviceUtc()}, "yyyy-MM-dd-HHmmss") + ".log";
        Files::CreateFolder(folder);
        DeleteOldFiles(folder);
        file = std::fopen(path.c_str(), "ae");
        if (!file)
            throw FileError("Can't create", path, errno);
        std::setvbuf(file, nullptr, _IOLBF, BUFSIZ); // a killed program loses no line
        WriteLine(heading);
    }
    catch (const FileError& error)
    {
        Log::Warning(error.what());
    }
}
} // namespace LogFile
