#pragma once

#include <string>
#include <string_view>

// The path of a name below a folder, for names that come from data: one that would lead out of the folder (path
// traversal) is an ArgumentError.
std::string SafePath(const std::string& folder, std::string_view name);
