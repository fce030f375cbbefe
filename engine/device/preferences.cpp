#include "engine/device/preferences.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/safe_path.h"
#include "engine/core/text.h"
#include "engine/device/files.h"

#include <optional>

namespace Preferences
{
static std::optional<Json> values; // none until they are used
static bool changed = false;

static std::string Path()
{
    return SafePath(Files::DataFolder(), "preferences.json");
}

static Json ReadFile()
{
    try
    {
        std::optional<std::string> text = Files::Read(Path());
        if (!text)
            return Json::NewObject();
        try
        {
            Json read = Json::Parse(*text, Path());
            if (read.IsObject())
                return read;
            Log::Error(Format("{0}: expected an object, found {1}", Path(), read.KindName()));
        }
        catch (const JsonError& error)
        {
            Log::Error(error.what());
        }
        Log::Error("The preferences start empty. The damaged file is kept as " + Files::SetAside(Path()));
    }
    catch (const FileError& error)
    {
        Log::Error(error.what());
    }
    return Json::NewObject();
}

static Json& Values()
{
    if (!values)
        values = ReadFile();
    return *values;
}

static void Set(std::string_view key, Json value)
{
    Values().Set(key, std::move(value));
    changed = true;
}

int GetInt(std::string_view key, int otherwise)
{
    const Json& value = Values()[key];
    return value.IsInteger() ? int(value.AsInt(otherwise)) : otherwise;
}

float GetFloat(std::string_view key, float otherwise)
{
    const Json& value = Values()[key];
    return value.IsNumber() && !value.IsInteger() ? float(value.AsDouble()) : otherwise;
}

std::string GetText(std::string_view key, std::string_view otherwise)
{
    const Json& value = Values()[key];
    return value.IsText() ? value.AsText() : std::string(otherwise);
}

void SetInt(std::string_view key, int value)
{
    Set(key, value);
}
void SetFloat(std::string_view key, float value)
{
    Set(key, value);
}
void SetText(std::string_view key, std::string_view value)
{
    Set(key, value);
}

bool HasKey(std::string_view key)
{
    return Values().Find(key);
}

void DeleteKey(std::string_view key)
{
    Values().Remove(key);
    changed = true;
}

bool Flush()
{
    if (!changed)
        return true;
    try
    {
        Files::Write(Path(), Values().DumpPretty());
        changed = false;
    }
    catch (const FileError& error)
    {
        Log::Error(error.what());
    }
    return !changed;
}

void Reload()
{
    values.reset();
    changed = false;
}
} // namespace Preferences
