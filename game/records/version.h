#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

// A version such as "1.5.0", compared by its number: major × 10000 + minor × 100 + patch.
struct Version
{
    std::uint32_t versionNumber = 0;
    std::string versionString; // as it was written

    Version() = default;
    explicit Version(std::string_view _versionString);            // up to three numbers; throws on anything else
    static Version FromNumber(std::uint32_t number, bool scaled); // scaled: the number is a major version
    static Version Max();

    std::strong_ordering operator<=>(const Version& other) const { return versionNumber <=> other.versionNumber; }
    bool operator==(const Version& other) const { return versionNumber == other.versionNumber; }
};

std::string ToText(const Version& version); // as it was written, else its major version

// The versions from "1.2.0-1.5.0", or all from "1.2.0" on.
struct VersionRange
{
    Version minVersion;
    Version maxVersion;

    explicit VersionRange(std::string_view _versionString);
    bool IsSupported(const Version& version, bool maxVersionInclusive) const;
};
