#pragma once

#include <string_view>

// The version of the app: saves, remote copies and the back end go by it.
namespace CurrentBundleVersion
{
inline constexpr std::string_view Version = "1.5.0";
extern const std::string_view BuildDate; // "2026-12-22 18:30", local time
} // namespace CurrentBundleVersion

// The framework's own version, and the commit that it was built from.
namespace VersionNumber
{
inline constexpr std::string_view Version_Major = "1";
inline constexpr std::string_view Version_Minor = "1";
extern const std::string_view SSH_ID; // 40 digits, or none outside of a repository
} // namespace VersionNumber

// Whether the program was built for those who work on it: it says more then.
#ifdef NDEBUG
inline constexpr bool isDeveloperBuild = false;
#else
inline constexpr bool isDeveloperBuild = true;
#endif
