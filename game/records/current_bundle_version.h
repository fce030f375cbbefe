#pragma once

#include <string_view>

// The version of the app: saves, remote copies and the back end go by it.
namespace CurrentBundleVersion
{
inline constexpr std::string_view Version = "1.5.0";
}
