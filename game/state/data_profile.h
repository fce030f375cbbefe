#pragma once

#include "engine/core/callback.h"
#include "engine/core/ordered_map.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Where a small setting is kept: in a profile or in the device's preferences.
class IKeyedData
{
public:
    virtual ~IKeyedData() = default;
    virtual int ReadKeyedInt(std::string_view key, int defaultValue) const = 0;
    virtual bool WriteKey(std::string_view key, int value) = 0;
};

// The device's preferences.
class KeyedPlayerPrefs : public IKeyedData
{
public:
    static KeyedPlayerPrefs Instance;
    int ReadKeyedInt(std::string_view key, int defaultValue) const override;
    bool WriteKey(std::string_view key, int value) override;
};

template <class T>
class Class;

// Typed values by key, kept in a file by the manager that the profile belongs to. A value is read as the type it was
// written as; everything else reads as the default.
class DataProfile : public Object, public IKeyedData
{
public:
    static void Describe(Class<DataProfile>& c);

    bool ContainsKey(std::string_view key) const { return keyedData.contains(key); }
    bool DeleteKey(std::string_view key) { return keyedData.erase(key) > 0; }
    void ClearKeys() { keyedData.clear(); }
    void AddMissing(const DataProfile& other); // the values whose keys it doesn't have

    bool WriteKey(std::string_view key, int value) override;
    bool WriteKey(std::string_view key, float value);
    bool WriteKey(std::string_view key, bool value);
    bool WriteKey(std::string_view key, std::string value);
    bool WriteKey(std::string_view key, const char* value) { return WriteKey(key, std::string(value)); }

    int ReadKeyedInt(std::string_view key, int defaultValue = 0) const override;
    float ReadKeyedFloat(std::string_view key, float defaultValue = 0) const;
    std::string ReadKeyedString(std::string_view key, std::string_view defaultValue = "") const;
    bool ReadKeyedBool(std::string_view key, bool defaultValue = false) const;

    // Asks the owner to write the profile. False when nobody owns it or nobody wrote it.
    bool SaveProfile();

    std::string name;
    bool IsManaged = false;
    bool ownsFile = false; // it was read from its file or written there, and may replace it
    std::vector<Callback<bool(DataProfile&)>> OnSaveProfile;

private:
    // In the file a value is a text with the number of its type, which is its place here.
    using TypedData = std::variant<int, float, std::string, bool>;
    using KeyedData = OrderedMap<std::string, TypedData>;
    class KeyedDataInFile;

    bool Write(std::string_view key, TypedData value);
    template <class T, class Default>
    T Read(std::string_view key, Default defaultValue) const;

    KeyedData keyedData;
};
