/*
 * Turns each reported call into a line of JSON and appends it to the current file. Write stamps
 * the call with the time and hands it to the background, where the Folder made by Open picks the
 * file, writes the line and deletes old files when room runs out.
 */
#include "engine/outside/reports.h"

#include "engine/core/date_time.h"
#include "engine/device/files.h"
#include "engine/loop/background.h"
#include "engine/loop/time.h"

#include <filesystem>
#include <fstream>

namespace Reports
{
// Whole files are deleted, so a start that never ends has several.
static constexpr std::int64_t maxFileSize = maxSize / 5;

struct Line
{
    DateTime time;
    ReportServices services;
    std::string name;
    Json::Members parameters;
};

static std::string ToText(Line line)
{
    Json services = Json::NewArray();
    // None is 0 and so never gets into the list; a value of 33 lists EventReports and
    // ErrorReports.
    for (const EnumTable::Member& service : EnumTableOf(ReportServices()).Members())
        if ((line.services & ReportServices(service.value)) != ReportServices::None)
            services.Add(service.name);
    Json call = Json::NewObject();
    call.Set("time", ::ToText(line.time, "yyyy-MM-ddTHH:mm:ss.fffZ"));
    call.Set("services", std::move(services));
    call.Set("name", std::move(line.name));
    call.Set("parameters", std::move(line.parameters));
    return call.Dump() + "\n";
}

// The files of one start. Only the thread beside the frames touches them.
class Folder
{
public:
    Folder(std::string path, std::string build) : path(std::move(path)), build(std::move(build)) {}

    void Add(Line line)
    {
        // Checked before the line is added, so a file ends with the line that takes it past
        // 4,000,000 bytes. A deleted file is followed by a new one.
        if (fileSize > maxFileSize || !Files::Exists(file))
            Begin(line.time);
        Append(std::move(line));
    }

private:
    void Begin(DateTime time)
    {
        file = path + "/" + ::ToText(time, "yyyy-MM-dd-HHmmss") + ".jsonl";
        fileSize = 0;
        // Listing a missing folder throws, so it has to exist before DeleteOldest runs.
        Files::CreateFolder(path);
        DeleteOldest();
        // Add would find no file yet and call Begin again without end.
        Append({time, ReportServices::None, "build", {{"build", build}}});
    }

    void Append(Line line)
    {
        const std::string text = ToText(std::move(line));
        std::ofstream(file, std::ios::app) << text;
        fileSize += std::int64_t(text.size());
        room -= std::int64_t(text.size());
        if (room < 0)
            DeleteOldest();
    }

    void DeleteOldest()
    {
        // Counted anew from the disk. With 21,000,000 bytes there, room is -1,000,000, and
        // deleting a file of 4,000,000 brings it to 3,000,000.
        room = maxSize;
        for (const auto& entry : std::filesystem::directory_iterator(path))
            room -= std::int64_t(entry.file_size());
        for (const std::string& name : Files::List(path, "jsonl"))
        {
            if (room >= 0)
                return;
            room += std::int64_t(std::filesystem::file_size(path + "/" + name));
            Files::Delete(path + "/" + name);
        }
    }

    const std::string path;
    const std::string build;
    std::string file;
    std::int64_t fileSize = 0;
    std::int64_t room = 0; // for all files together
};

static std::shared_ptr<Folder> folder; // none when nothing is kept

void Open(std::string build)
{
    folder = std::make_shared<Folder>(Files::DataFolder() + "/Reports", std::move(build));
}

void Close()
{
    folder = nullptr;
}

void Write(ReportServices services, std::string name, Json::Members parameters)
{
    if (!folder)
        return;
    Line line{{Time::DeviceUtc()}, services, std::move(name), std::move(parameters)};
    // The copied pointer keeps the folder alive for lines still waiting when Close lets go of it.
    Background::Add([to = folder, line = std::move(line)]() mutable { to->Add(std::move(line)); });
}
} // namespace Reports
