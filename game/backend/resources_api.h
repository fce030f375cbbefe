#pragma once

#include "engine/core/class_info.h"
#include "engine/loop/task.h"

// A file that the resources server has.
struct FileLocation
{
    static void Describe(Class<FileLocation>& c);

    std::string location; // "Dunmarrow/Production/1.5.0/Capo_List.csv"
    std::int64_t size = 0;
    std::string lastModified; // another text for each version of it
    std::string url;

    std::string FileName() const { return location.substr(location.rfind('/') + 1); }
    friend bool operator==(const FileLocation&, const FileLocation&) = default;
};

// The client of the resources server, which has newer tables and settings than the program. The settings of the
// environment say where it is. Whatever it sends is refused when it would leave that server, or the folder in which
// downloads are kept. No request throws: the log says what failed.
class ResourcesAPI
{
public:
    static constexpr std::int64_t maxFileSize = 1'000'000;

    static Task<std::vector<FileLocation>> GetItemList();
    static std::vector<FileLocation> ReadList(std::string_view text);   // without those that are refused
    static Task<std::optional<std::string>> GetItem(FileLocation file); // downloads each version once

private:
    static Task<std::optional<std::string>> SendRequest(std::string url);
};
