#pragma once

#include "engine/core/class_info.h"

#include <string_view>

// What designers set for a whole subsystem: one object a class, read from content/settings/CLASS.json at first use and
// shared by all. Fields of templates refer to it by "settings:CLASS".
namespace SettingsAssets
{
Ref<Object> Get(const ClassInfo& type);
Ref<Object> Get(std::string_view className);
Ref<Object> ReadShipped(const ClassInfo& type); // one of its own
// Fills an asset out of a text in the form of those files. False when something in it is wrong; the log says what.
bool Read(Object& asset, const Json& members);
void ClearCache(); // the next Get reads again

template <class T>
Ref<T> Get()
{
    return Get(ClassOf<T>()).template As<T>();
}
} // namespace SettingsAssets
