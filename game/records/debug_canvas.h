#pragma once

#include "engine/core/text.h"
#include "engine/scene/component.h"

// Lines that developers read over the game: about everything, or beside the object that they belong to. Only the
// overlay shows them; while it is off, writing one costs nothing.
class DebugCanvas
{
public:
    static bool IsActive() { return showLine; } // for whoever would have to work something out first

    template <class T>
    static void DebugOnScreen(std::string_view key, const T& value, SceneObject* owner = nullptr)
    {
        if (showLine)
            showLine(key, ToText(value), owner);
    }

    // What content may set on a component is read beside its object from now on: all of it, or the named fields.
    static void RegisterComponent(Component& component, std::vector<std::string> fields = {})
    {
        debugClasses.push_back({Ref<Component>(&component), std::move(fields)});
    }

    struct DebugClass
    {
        Ref<Component> TargetClass;
        std::vector<std::string> fields;
    };
    static inline std::vector<DebugClass> debugClasses;
    static inline void (*showLine)(std::string_view key, std::string value, SceneObject* owner) = nullptr;
};
