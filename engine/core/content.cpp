/*
 * Resolves relative content paths against an ordered list of folders and reads what lies there, as
 * text or as parsed JSON. Lookups by content path go through Find, so the first folder in the list
 * that holds the file wins, while ReadJsonFile takes its file name as it is. SetFolder and
 * ResetFolder swap the list that the lookups share.
 */
#include "engine/core/content.h"

#include "engine/core/log.h"
#include "engine/core/safe_path.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace Content
{
static const std::vector<std::string> ownFolders{WRITTEN_CONTENT, MADE_CONTENT};
// Copied from ownFolders, so it must stay below it: statics of one file are set up in order.
static std::vector<std::string> folders = ownFolders;

void SetFolder(std::string folder)
{
    folders = {std::move(folder)};
}
void ResetFolder()
{
    folders = ownFolders;
}

// A name may come from anywhere: one that no disk can hold is missing like any other.
static bool IsFile(const std::filesystem::path& path)
{
    std::error_code problem;
    return std::filesystem::is_regular_file(path, problem);
}

std::string Find(std::string_view path)
{
    for (const std::string& folder : folders)
        if (std::string file = SafePath(folder, path); IsFile(file))
            return file;
    // No folder has it. The path in the first one still gives a later read or message a name to
    // report.
    return SafePath(folders.front(), path);
}

bool Exists(std::string_view path)
{
    return IsFile(Find(path));
}

static std::optional<std::string> ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    // On some platforms a directory opens as a stream too, so an open stream alone proves no file.
    if (!file || !IsFile(path))
        return std::nullopt;
    std::ostringstream text;
    text << file.rdbuf();
    return std::move(text).str();
}

std::optional<std::string> ReadText(std::string_view path)
{
    return ReadFile(Find(path));
}

Json ReadJson(std::string_view path)
{
    return ReadJsonFile(Find(path));
}

Json ReadJsonOrEmpty(std::string_view path)
{
    try
    {
        return Exists(path) ? ReadJson(path) : Json::NewObject();
    }
    catch (const JsonError& error)
    {
        Log::Error(error.what());
        return Json::NewObject();
    }
}

Json ReadJsonFile(const std::string& file)
{
    std::optional<std::string> text = ReadFile(file);
    if (!text)
        throw KeyNotFoundError(file + ": there is no such file");
    return Json::Parse(*text, file, JsonStyle::Content);
}

std::vector<std::string> List(std::string_view below, std::string_view ending)
{
    std::vector<std::string> paths;
    for (const std::string& folder : folders)
    {
        const std::filesystem::path root = SafePath(folder, below);
        // The iterator below would throw on a folder that lacks this subfolder.
        if (!std::filesystem::is_directory(root))
            continue;
        // Paths are taken relative to the content folder, not to root, so that a result can go
        // straight back into Find.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root))
            if (entry.is_regular_file() && entry.path().string().ends_with(ending))
                paths.push_back(entry.path().lexically_relative(folder).string());
    }
    // Directories are walked in no defined order.
    std::sort(paths.begin(), paths.end());
    return paths;
}
} // namespace Content
