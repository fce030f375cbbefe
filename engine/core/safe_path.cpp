/*
 * Joins a relative name to a folder once its dots are resolved, and throws for names that do not
 * lead below it.
 */
#include "engine/core/safe_path.h"

#include "engine/core/errors.h"

#include <filesystem>

std::string SafePath(const std::string& folder, std::string_view name)
{
    std::filesystem::path inner = std::filesystem::path(name).lexically_normal();
    // Normalising a relative path leaves ".." only in front: "a/../../b" becomes "../b".
    if (inner.empty() || inner == "." || inner.is_absolute() || *inner.begin() == ".." || name.find('\0') != name.npos)
        throw ArgumentError("'" + std::string(name) + "' is no name inside of '" + folder + "'");
    return std::filesystem::path(folder) / inner;
}
