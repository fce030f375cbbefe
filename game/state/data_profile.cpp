/*
 * Keeps typed values by key and translates them to and from a list of texts with type numbers. The
 * number is the index in the TypedData variant, so the order there, the names in ReadEntry and the
 * cases in Parse belong together. Every WriteKey ends in Write and every typed read in Read, which
 * gives the default when the key is missing or holds another type. The profile touches no file
 * itself: SaveProfile leaves that to its callbacks. KeyedPlayerPrefs offers the integer part of
 * the same interface over the device's preferences.
 */
#include "game/state/data_profile.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/device/preferences.h"

// A list of entries: {"key":"SaveData","type":2,"data":"…"}. Bad ones are logged and left out.
class DataProfile::KeyedDataInFile : public PlainType<KeyedData>
{
    Json WriteValue(const KeyedData& values) const override
    {
        Json::Array entries;
        for (const auto& [key, value] : values)
        {
            Json entry = Json::NewObject();
            entry.Set("key", key);
            // 0 is int, 1 float, 2 string and 3 bool, so the int 7 is written as type 0 with the
            // data "7". Another order in the variant would change what existing files mean.
            entry.Set("type", value.index());
            entry.Set("data", std::visit([](const auto& v) { return ToText(v); }, value));
            entries.push_back(std::move(entry));
        }
        return entries;
    }

    bool ReadValue(KeyedData& values, const Json& entries, ValueReader&) const override
    {
        // Reading replaces what was there. It also means that a duplicate is always one within the
        // same list.
        values.clear();
        for (const Json& entry : entries.Elements())
            ReadEntry(values, entry["key"].AsText(), entry["type"].AsInt(), entry["data"].AsText());
        return entries.IsArray();
    }

    // Adds one entry or logs why not. A bad entry costs only itself, and of two with the same key
    // the first one stays.
    static void ReadEntry(KeyedData& values, const std::string& key, std::int64_t type, const std::string& data)
    {
        if (key.empty())
            return Log::Error(Format("{0} contains keyed data with a null key value. Skipping", "DataProfile"));
        if (auto known = values.find(key); known != values.end())
            return Log::Error(Format("{0} contains a duplicate key value '{1}'. The following value '{2}' will be "
                                     "dropped in favour of {3}",
                                     "DataProfile", key, data,
                                     std::visit([](const auto& v) { return ToText(v); }, known->second)));
        static constexpr const char* typeNames[] = {"an integer", "a float", "a string", "a bool"};
        // Checked before Parse, as the message about a failed parse takes typeNames[type].
        if (type < 0 || type >= std::ssize(typeNames))
            return Log::Error(Format("{0} contains the keyed data '{1}' with an unknown data type {2}. Skipping",
                                     "DataProfile", key, type));
        if (auto value = Parse(type, data))
            values[key] = std::move(*value);
        else
            Log::Error(Format("{0} failed to parse the data '{1}' stored under the key '{2}' to {3}. Skipping",
                              "DataProfile", data, key, typeNames[type]));
    }

    // Gives nothing when the text doesn't fit the type. No type falls back on another: "2.5" as
    // type 0 is refused, not rounded.
    static std::optional<TypedData> Parse(std::int64_t type, const std::string& data)
    {
        std::int64_t integer;
        float real;
        std::string word = type == 3 ? ToLower(Trim(data)) : "";
        // The parser reads 64 bits, the profile keeps an int: 3000000000 is a whole number but
        // doesn't fit, and is refused instead of being cut off.
        if (type == 0 && TryParseWholeNumber(data, integer) && std::in_range<int>(integer))
            return int(integer);
        // A decimal comma would read as one between thousands.
        if (type == 1 && data.find(',') == data.npos && TryParseInvariantCulture::Float(data, real))
            return real;
        // A string is taken as it stands, also when it is empty.
        if (type == 2)
            return data;
        // word is filled for type 3 alone, so "true" under a number's type doesn't become a bool.
        if (word == "true" || word == "false")
            return word == "true";
        return std::nullopt;
    }
};

DESCRIBE(DataProfile)
{
    static const KeyedDataInFile inFile;
    c.Field("keyedData", &DataProfile::keyedData, inFile);
}

// Replaces an earlier value together with its type. Since an empty key throws here and is skipped
// in ReadEntry, no entry has one. The result is true whenever it returns at all.
bool DataProfile::Write(std::string_view key, TypedData value)
{
    if (key.empty())
        throw ArgumentError("A value needs a key");
    keyedData[std::string(key)] = std::move(value);
    return true;
}

void DataProfile::AddMissing(const DataProfile& other)
{
    // try_emplace leaves a known key alone, even if the other profile has another type under it.
    for (const auto& [key, value] : other.keyedData)
        keyedData.try_emplace(key, value);
}

bool DataProfile::WriteKey(std::string_view key, int value)
{
    return Write(key, value);
}
bool DataProfile::WriteKey(std::string_view key, float value)
{
    return Write(key, value);
}
// A literal would prefer this overload to the one with std::string, because a pointer converts to
// bool by itself. The const char* overload in the class keeps it away from here.
bool DataProfile::WriteKey(std::string_view key, bool value)
{
    return Write(key, value);
}
bool DataProfile::WriteKey(std::string_view key, std::string value)
{
    return Write(key, std::move(value));
}

template <class T, class Default>
T DataProfile::Read(std::string_view key, Default defaultValue) const
{
    auto found = keyedData.find(key);
    const T* value = found == keyedData.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : T(defaultValue);
}

int DataProfile::ReadKeyedInt(std::string_view key, int defaultValue) const
{
    return Read<int>(key, defaultValue);
}

float DataProfile::ReadKeyedFloat(std::string_view key, float defaultValue) const
{
    return Read<float>(key, defaultValue);
}

std::string DataProfile::ReadKeyedString(std::string_view key, std::string_view defaultValue) const
{
    return Read<std::string>(key, defaultValue);
}

bool DataProfile::ReadKeyedBool(std::string_view key, bool defaultValue) const
{
    return Read<bool>(key, defaultValue);
}

bool DataProfile::SaveProfile()
{
    bool saved = false;
    // Goes over a copy, so a callback may add or remove callbacks meanwhile. |= doesn't stop at
    // the first success: each one is asked, and a single true is enough.
    for (const auto& callback : std::vector(OnSaveProfile))
        saved |= callback(*this);
    return saved;
}

KeyedPlayerPrefs KeyedPlayerPrefs::Instance;

int KeyedPlayerPrefs::ReadKeyedInt(std::string_view key, int defaultValue) const
{
    return Preferences::GetInt(key, defaultValue);
}

bool KeyedPlayerPrefs::WriteKey(std::string_view key, int value)
{
    Preferences::SetInt(key, value);
    return true;
}
