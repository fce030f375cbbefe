#pragma once

#include <string>
#include <string_view>

// Objects are sorted into up to 32 layers, so that cameras and picks can leave some out. A layer exists once it is
// named.
namespace Layers
{
inline constexpr int everything = -1; // as a mask

int Number(std::string_view name);
const std::string& Name(int number); // empty where there is none
inline int Mask(std::string_view name)
{
    return 1 << Number(name);
}
} // namespace Layers
