#include "engine/device/settings.h"

#include "engine/core/log.h"
#include "engine/device/files.h"

bool ReadSettings(const std::string& name, const ClassInfo& type, void* object)
{
    std::string path = Files::Inside(Files::ContentFolder() + "/settings", name + ".json");
    try
    {
        std::optional<std::string> text = Files::Read(path);
        if (!text)
            throw FileError("Can't read", path, ENOENT);
        ValueReader reader;
        type.ReadFields(object, Json::Parse(*text, path, JsonStyle::Content), reader);
        return reader.Problems() == 0;
    }
    catch (const Error& error)
    {
        Log::Error(error.what());
        return false;
    }
}
