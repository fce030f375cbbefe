#pragma once

#include <string_view>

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
