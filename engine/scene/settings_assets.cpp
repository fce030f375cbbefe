/*
 * Keeps one settings object for each class in a map that fills on first request, whether asked by
 * type or by name. ReadShipped makes a separate one outside the map, and Read fills an object from
 * JSON that the caller has.
 */
#include "engine/scene/settings_assets.h"

#include "engine/core/text.h"
#include "engine/device/settings.h"
#include "engine/scene/templates.h"

#include <map>

class SettingsReader : public ValueReader
{
    // Resolved at once, since there is no tree to search: a plain path finds nothing and is a
    // Problem.
    void Reference(const Json& where, std::function<bool(Object*)> assign, std::string_view wanted) override
    {
        Ref<Object> asset = Templates::FindAsset(where.AsText());
        if (!asset || !Templates::Assign(assign, *asset))
            Problem(where, Format("'{0}' is no {1}", where.AsText(), wanted));
    }
};

namespace SettingsAssets
{
static std::map<const ClassInfo*, Ref<Object>> loaded;

Ref<Object> Get(const ClassInfo& type)
{
    // A std::map keeps this reference valid even when reading adds entries for other classes.
    Ref<Object>& asset = loaded[&type];
    if (!asset)
        asset = ReadShipped(type);
    return asset;
}

Ref<Object> ReadShipped(const ClassInfo& type)
{
    Ref<Object> asset = type.Create();
    ReadSettings(type.Name(), type, dynamic_cast<void*>(asset.Get()), SettingsReader());
    return asset;
}

bool Read(Object& asset, const Json& members)
{
    SettingsReader reader;
    asset.GetClass().ReadFields(dynamic_cast<void*>(&asset), members, reader);
    return reader.Problems() == 0;
}

Ref<Object> Get(std::string_view className)
{
    const ClassInfo* type = ClassRegistry::Find(className);
    if (!type)
        throw KeyNotFoundError(Format("There is no class '{0}'", className));
    return Get(*type);
}

void ClearCache()
{
    loaded.clear();
}
} // namespace SettingsAssets
