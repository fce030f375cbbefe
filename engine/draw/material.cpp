/*
 * Finds a material's values by name and gives pointers into it, so writing through them changes
 * the material, and they last no longer than it does.
 */
#include "engine/draw/material.h"

#include <glm/gtc/type_ptr.hpp>

float* Material::FindNumber(std::string_view name)
{
    if (name == "_Transparency")
        return &opacity;
    if (name == "_OverallColorIntensity")
        return &intensity;
    if (name == "_GP1EmissiveStrength01")
        return &glow;
    if (name == "_Gameplay1Value")
        return &highlight;
    return nullptr;
}

float* Material::FindColor(std::string_view name)
{
    if (name == "_Color")
        return glm::value_ptr(color);
    // In the order of paints, with one name for each: "_TINTG" is paints[0].
    constexpr std::string_view names[] = {"_TINTG", "_TINTB", "_TINTA", "_TINTSKIN", "_TINTHAIR", "_TINTACC"};
    for (std::size_t i = 0; i < paints.size(); i++)
    {
        if (name == names[i])
            return glm::value_ptr(paints[i]);
    }
    return nullptr;
}
