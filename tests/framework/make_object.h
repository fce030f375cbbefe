#pragma once

#include "engine/scene/templates.h"

// A live object as a template would describe it.
inline SceneObject& MakeObject(const char* json)
{
    Ref<SceneObject> source = Templates::Build(Json::Parse(json), "Object");
    SceneObject& made = Instantiate(*source);
    source->DestroyNow();
    return made;
}
