#pragma once

#include "engine/core/class_info.h"

// Fills the described fields of an object from content/settings/NAME.json.
// False when the file is missing or something in it is wrong; the log says what.
bool ReadSettings(const std::string& name, const ClassInfo& type, void* object, ValueReader&& reader = {});

// The settings of a class lie in the file that has its name.
template <class T>
bool ReadSettings(T& object)
{
    return ReadSettings(ClassOf<T>().Name(), ClassOf<T>(), &object);
}
