#include "game/state/data_profile.h"

#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"

DESCRIBE(DataProfile)
{
    c.Field("keyedData", &DataProfile::keyedData);
}

void DataProfile::KeyedData::Describe(Class<KeyedData>& c)
{
    c.Field("key", &KeyedData::key);
    c.Field("type", &KeyedData::type);
    c.Field("data", &KeyedData::data);
}

bool DataProfile::Write(std::string_view key, TypedData value)
{
    if (key.empty())
        throw ArgumentError("A value needs a key");
    keyedDataLookup[std::string(key)] = std::move(value);
    return true;
}

bool DataProfile::WriteKey(std::string_view key, int value)
{
    return Write(key, value);
}
bool DataProfile::WriteKey(std::string_view key, float value)
{
    return Write(key, value);
}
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
    auto found = keyedDataLookup.find(key);
    const T* value = found == keyedDataLookup.end() ? nullptr : std::get_if<T>(&found->second);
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
    for (const auto& callback : std::vector(OnSaveProfile))
        saved |= callback(*this);
    return saved;
}

void DataProfile::ProcessPreSerialisation()
{
    keyedData.clear();
    for (const auto& [key, value] : keyedDataLookup)
        keyedData.push_back(
            {key, KeyedDataType(value.index()), std::visit([](const auto& v) { return ToText(v); }, value)});
}

// Thousands would make a decimal comma read as another number.
static bool ParseFloat(const std::string& text, float& value)
{
    return text.find(',') == text.npos && TryParseInvariantCulture::Float(text, value);
}

void DataProfile::ProcessPostDeserialisation()
{
    keyedDataLookup.clear();
    for (const KeyedData& entry : keyedData)
    {
        if (entry.key.empty())
        {
            Log::Error(Format("{0} contains keyed data with a null key value. Skipping", name));
            continue;
        }
        if (auto known = keyedDataLookup.find(entry.key); known != keyedDataLookup.end())
        {
            Log::Error(Format("{0} contains a duplicate key value '{1}'. The following value '{2}' will be dropped in "
                              "favour of {3}",
                              name, entry.key, entry.data,
                              std::visit([](const auto& v) { return ToText(v); }, known->second)));
            continue;
        }
        auto failed = [&](std::string_view type)
        {
            Log::Error(Format("{0} failed to parse the data '{1}' stored under the key '{2}' to {3}. Skipping", name,
                              entry.data, entry.key, type));
        };
        std::int64_t integer;
        float real;
        std::string word = ToLower(Trim(entry.data));
        switch (entry.type)
        {
        case KeyedDataType::Int:
            if (TryParseWholeNumber(entry.data, integer) && std::in_range<int>(integer))
                Write(entry.key, int(integer));
            else
                failed("an integer");
            break;
        case KeyedDataType::Float:
            if (ParseFloat(entry.data, real))
                Write(entry.key, real);
            else
                failed("a float");
            break;
        case KeyedDataType::String:
            Write(entry.key, entry.data);
            break;
        case KeyedDataType::Bool:
            if (word == "true" || word == "false")
                Write(entry.key, word == "true");
            else
                failed("a bool");
            break;
        default:
            Log::Error(Format("{0} contains the keyed data '{1}' with an unknown data type {2}. Skipping", name,
                              entry.key, int(entry.type)));
        }
    }
}
