#pragma once

#include "engine/core/json.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The files that designers write, and those that scripts make of them at build time, by their path below either folder:
// "scenes/city.json".
namespace Content
{
// For tests: looks in this folder alone, until ResetFolder.
void SetFolder(std::string folder);
void ResetFolder();

// Where the file lies, for whoever opens it himself or names it in a message.
std::string Find(std::string_view path);
bool Exists(std::string_view path);
std::optional<std::string> ReadText(std::string_view path);
// Throws an error that names the file: it is missing, or the place where it stops being JSON.
Json ReadJson(std::string_view path);
// For a file that the game can do without: an empty object when it is missing, or broken, which is an error in the log.
Json ReadJsonOrEmpty(std::string_view path);
Json ReadJsonFile(const std::string& file); // of one that the player names, wherever it lies
// All files below a folder with this ending, in order of their paths.
std::vector<std::string> List(std::string_view folder, std::string_view ending);
} // namespace Content
