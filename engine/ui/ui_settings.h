#pragma once

#include "engine/core/class_info.h"

#include <string>
#include <vector>

// content/settings/UiSettings.json
class UiSettings : public Object
{
public:
    static void Describe(Class<UiSettings>& c);

    // Of canvases, the farthest first.
    std::vector<std::string> sortingLayers{"World", "Default", "Screens", "HUD", "Popups", "Loading"};
    float dragDistance = 10; // points that a finger may tremble before it drags
};
