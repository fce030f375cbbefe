/*
 * Replaces the values of a settings object in place, so whoever holds the object sees the new
 * ones. A server's text is read into a copy first, and both that copy and the shipped asset come
 * in through Become, which lets OnConstruction follow the fields.
 */
#include "game/backend/remote_settings_asset.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"

DESCRIBE(RemoteSettingsAsset)
{
    FIELDS(filePath);
}

static void CopyFields(Object& to, Object& from)
{
    // The cast gives the address of the whole object, whatever base the reference names. Both have
    // to be of the same class, as from's description is used for the two.
    from.GetClass().CopyFields(dynamic_cast<void*>(&to), dynamic_cast<void*>(&from), ObjectCopies());
}

void RemoteSettingsAsset::Become(Object& other)
{
    CopyFields(*this, other);
    OnConstruction();
}

bool RemoteSettingsAsset::ConstructDataFromJSON(std::string_view text)
{
    const ClassInfo& type = GetClass();
    const Ref<Object> changed = type.Create();
    // The copy starts with the present values, so members that the text leaves out keep them. If
    // reading stops halfway, only the copy is spoilt.
    CopyFields(*changed, *this);
    try
    {
        if (!SettingsAssets::Read(*changed, Json::Parse(text, type.Name(), JsonStyle::Content)))
            return false;
    }
    catch (const Error& error)
    {
        Log::Error(Format("{0} keeps its values: {1}", type.Name(), error.what()));
        return false;
    }
    Become(*changed);
    return true;
}

void RemoteSettingsAsset::ReturnToShipped()
{
    Become(*SettingsAssets::ReadShipped(GetClass()));
}

std::string RemoteSettingsAsset::ChangesAsJSON() const
{
    const ClassInfo& type = GetClass();
    const Ref<Object> asset = SettingsAssets::ReadShipped(type);
    const Json shipped = type.WriteFields(dynamic_cast<const void*>(asset.Get()));
    const Json members = type.WriteFields(dynamic_cast<const void*>(this));
    Json changes = Json::NewObject();
    // Compares whole members: where one part of a nested value differs, all of that member is
    // written. An asset as shipped gives an empty object.
    for (const auto& [name, value] : members.All())
        if (!(value == shipped[name]))
            changes.Set(name, value);
    return changes.Dump();
}
