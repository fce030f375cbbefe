#pragma once

#include <string>
#include <string_view>

// The path of a name below a folder. For names that come from data: one that leads out of the folder is an
// ArgumentError.
std::string InsideFolder(const std::string& folder, std::string_view name);
