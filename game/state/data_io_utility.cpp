/*
 * Turns profiles into the bytes of their files and back, and makes working copies of them. Saving
 * goes from the object through its class description to JSON text, and then through the
 * processors. Loading takes the same steps backwards, so both need the same processing block.
 * Nothing is kept between calls, and callers read and write the files themselves.
 */
#include "game/state/data_io_utility.h"

#include "engine/core/log.h"
#include "engine/core/safe_path.h"
#include "engine/device/files.h"

#include <algorithm>

namespace DataIOUtility
{
static constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";

std::string GetStoragePath(const std::string& name, const std::string& extension, const std::string& subDirectory)
{
    std::string path = subDirectory + "/" + name + "." + extension;
    // Done before SafePath, so that it checks a path with one kind of separator.
    std::ranges::replace(path, '\\', '/');
    return SafePath(Files::DataFolder(), path);
}

Ref<DataProfile> CloneProfileFromBase(const Ref<DataProfile>& base, const ClassInfo& profileType)
{
    const ClassInfo& baseType = base->GetClass();
    if (!baseType.Is(profileType))
    {
        Log::Error(Format("DataIOUtility is unable to clone the base profile '{0}' for use as type '{1}' as they are "
                          "non-compatible",
                          base->name, profileType.Name()));
        return nullptr;
    }
    auto clone = baseType.Create().As<DataProfile>();
    baseType.CopyFields(dynamic_cast<void*>(clone.Get()), dynamic_cast<const void*>(base.Get()), ObjectCopies());
    return clone;
}

std::string WriteProfile(const DataProfile& profile, const DataProcessingBlock& processingBlock)
{
    std::string text(byteOrderMark);
    profile.GetClass().WriteFields(dynamic_cast<const void*>(&profile)).DumpTo(text);
    return processingBlock.SaveData(std::move(text));
}

Ref<DataProfile> ReadProfile(std::string bytes, const ClassInfo& profileType,
                             const DataProcessingBlock& processingBlock)
{
    std::string text = processingBlock.LoadData(std::move(bytes));
    // When nothing but zeros is left, npos + 1 wraps to 0 and the text becomes empty. With "{}"
    // and two zeros the last other character is at 1, so 2 characters stay.
    text.resize(text.find_last_not_of('\0') + 1); // what zero padding leaves behind
    Json json = Json::Parse(text);
    auto profile = profileType.Create().As<DataProfile>();
    LenientReader reader;
    profileType.ReadFields(dynamic_cast<void*>(profile.Get()), json, reader);
    if (reader.Problems() > 0)
        throw Error(Format("Unable to deserialise data for profile of type '{0}' via the serialiser interface '{1}'",
                           profileType.Name(), "JSON"));
    return profile;
}
} // namespace DataIOUtility
