/*
 * Turns the text of a version into one number, and a range into two versions, so that comparing
 * them is comparing numbers. The text is kept for messages and output and has no part in
 * comparisons. Text that doesn't parse ends in an exception.
 */
#include "game/records/version.h"

#include "engine/core/errors.h"
#include "engine/core/number_text.h"

static void RequireText(std::string_view _versionString)
{
    if (Trim(_versionString).empty())
        throw ArgumentError("Value cannot be null. Parameter name: _versionString");
}

Version::Version(std::string_view _versionString) : versionString(_versionString)
{
    RequireText(_versionString);
    auto levels = Split(Trim(_versionString), '.');
    if (levels.size() > 3)
        throw InvalidOperationError(
            Format("Version string cannot be longer then 3 levels deep, given string: {0}", _versionString));
    // The unit goes 10000, 100, 1: "1.5.0" gives 10000 + 500 + 0 = 10500, and "1.5" the same, so
    // the two are equal.
    std::uint32_t unit = 10000;
    for (std::string_view level : levels)
    {
        std::int64_t number;
        // The second test turns down negative numbers and those beyond 32 bits, which the cast
        // would change.
        if (!TryParseWholeNumber(level, number) || number != std::uint32_t(number))
            throw ArgumentError(Format("\"{0}\" is no version", _versionString));
        versionNumber += std::uint32_t(number) * unit;
        unit /= 100;
    }
}

Version Version::FromNumber(std::uint32_t number, bool scaled)
{
    Version version;
    // A scaled 2 becomes 20000 without a text, and ToText makes "2" of it again.
    version.versionNumber = scaled ? number * 10000 : number;
    version.versionString = scaled ? "" : ToText(number);
    return version;
}

Version Version::Max()
{
    // Times 10000 this would not fit into 32 bits, so it goes in unscaled.
    return FromNumber(4294957296, false);
}

std::string ToText(const Version& version)
{
    return version.versionString.empty() ? ToText(version.versionNumber / 10000) : version.versionString;
}

VersionRange::VersionRange(std::string_view _versionString)
{
    RequireText(_versionString);
    auto ends = Split(_versionString, '-');
    minVersion = Version(ends[0]);
    maxVersion = ends.size() > 1 ? Version(ends[1]) : Version::Max();
    if (minVersion > maxVersion)
        throw InvalidOperationError(
            Format("Min version '{0}' cannot be greater then max version '{1}'", minVersion, maxVersion));
    // Checked last, so a third part is reported only if the first two are valid and in order.
    if (ends.size() > 2)
        throw ArgumentError(Format("Invalid version range format: {0}", _versionString));
}

bool VersionRange::IsSupported(const Version& version, bool maxVersionInclusive) const
{
    // "1.2.0-1.5.0" takes in 1.2.0 either way, but 1.5.0 only with maxVersionInclusive.
    return version >= minVersion && (maxVersionInclusive ? version <= maxVersion : version < maxVersion);
}
