#pragma once

#include "engine/core/text.h"

class SceneObject;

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

    static inline void (*showLine)(std::string_view key, std::string value, SceneObject* owner) = nullptr;
};
