#pragma once

#include "engine/core/class_info.h"

#include <string>
#include <string_view>
#include <vector>

// Objects are sorted into up to 32 layers, so that cameras and raycasts can leave some out. The settings name them.
namespace Layers
{
inline constexpr int everything = -1; // as a mask

int Number(std::string_view name);   // an error where there is none
const std::string& Name(int number); // empty where there is none
inline int Mask(std::string_view name)
{
    return 1 << Number(name);
}

int SeenByDefault(); // by cameras that don't name theirs

// What content names. An unknown layer is a problem of that content, and reads as the first one.
int Read(const Json& name, ValueReader& reader);
} // namespace Layers

// content/settings/LayerSettings.json
class LayerSettings : public Object
{
public:
    static void Describe(Class<LayerSettings>& c);

    std::vector<std::string> layers{"Default", "UI", "WorldSpaceUI"};
    std::vector<std::string> hidden{"UI"}; // from all cameras that don't name them
};
