/*
 * Describes the device from environment variables, ICU and the system's figures for this process.
 * The locale is read anew at each call, while the id is drawn once and from then on comes from the
 * preferences.
 */
#include "engine/device/device_info.h"

#include "engine/core/number_text.h"
#include "engine/core/text.h"
#include "engine/device/preferences.h"

#include <cstdlib>
#include <fstream>
#include <random>
#include <unicode/locid.h>
#include <unistd.h>

std::string DeviceId()
{
    static constexpr std::string_view key = "DeviceId";
    std::string id = Preferences::GetText(key);
    if (id.empty())
    {
        std::random_device random;
        // Each draw adds eight hexadecimal digits, with leading zeros kept, so four draws make
        // exactly 32 characters.
        while (id.size() < 32)
            id += ToLower(ToText(random(), "X8"));
        Preferences::SetText(key, id);
    }
    Preferences::KeepTwice(key);
    return id;
}

static std::string FirstOf(std::initializer_list<const char*> variables)
{
    for (const char* name : variables)
        if (const char* value = std::getenv(name); value && *value)
            return value;
    return "";
}

std::string DeviceLocale()
{
    return FirstOf({"LC_ALL", "LC_MESSAGES", "LANG"});
}

std::string DeviceLanguages()
{
    // The encoding is cut off first, so "C.UTF-8" counts as "C". With such a LANG the list in
    // LANGUAGE is passed over.
    const std::string usual = FirstOf({"LANG"}), name = usual.substr(0, usual.find('.'));
    const bool wantsNone = name == "C" || name == "POSIX";
    return wantsNone ? DeviceLocale() : FirstOf({"LC_ALL", "LC_MESSAGES", "LANGUAGE", "LANG"});
}

std::string DeviceLanguage()
{
    const icu::Locale locale(DeviceLocale().c_str());
    icu::UnicodeString name;
    std::string text;
    locale.getDisplayLanguage(icu::Locale::getEnglish(), name).toUTF8String(text);
    // ICU gives back the bare code when it has no name for a language.
    return text == locale.getLanguage() ? "Unknown" : text; // the locale "C" speaks none
}

std::string DeviceRegion()
{
    return icu::Locale(DeviceLocale().c_str()).getCountry();
}

MemoryUse MemoryOfProcess()
{
    static const std::int64_t page = sysconf(_SC_PAGESIZE);
    std::int64_t size = 0, resident = 0, shared = 0, code = 0, unused = 0, data = 0;
    std::ifstream("/proc/self/statm") >> size >> resident >> shared >> code >> unused >> data;
    // The file counts in pages: with pages of 4096 bytes, 1000 resident and 300 shared make 700 *
    // 4096 = 2867200 of its own. If it can't be read, all stay 0.
    return {resident * page, (resident - shared) * page, data * page};
}
