#include "game/backend/remote_settings_asset.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"

DESCRIBE(RemoteSettingsAsset)
{
    FIELDS(filePath);
}

bool RemoteSettingsAsset::ConstructDataFromJSON(std::string_view text)
{
    const ClassInfo& type = GetClass();
    Ref<Object> changed = type.Create();
    void* target = dynamic_cast<void*>(changed.Get());
    type.CopyFields(target, dynamic_cast<void*>(this), ObjectCopies());
    try
    {
        LenientReader reader;
        type.ReadFields(target, Json::Parse(text, type.Name()), reader);
        if (reader.Problems() > 0)
            return false;
    }
    catch (const JsonError& error)
    {
        Log::Error(Format("{0} keeps its values: {1}", type.Name(), error.what()));
        return false;
    }
    type.CopyFields(dynamic_cast<void*>(this), target, ObjectCopies());
    OnConstruction();
    return true;
}
